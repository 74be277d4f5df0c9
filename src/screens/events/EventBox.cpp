/*
 * Each time it is enabled, it restarts its animation and then reads the last active event for the
 * icons and the text. The steps do not depend on each other: a missing animator, event or text
 * skips just the steps that need it.
 */
#include "screens/events/EventBox.h"

#include "platform/animation/Animator.h"
#include "platform/interface/Text.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/EventsController.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(EventBox, Component, m_resetAnimationName, m_iconDaily, m_iconProgress, m_iconGlobal, m_iconRanking,
         m_textDesc)

void EventBox::OnEnable() {
    Component::OnEnable();
    ResetAnimation();
    UpdateIcons();
    UpdateText();
}

void EventBox::ResetAnimation() {
    Animator* const animator = Get<Animator>();
    if (animator && !m_resetAnimationName.empty()) animator->Play(m_resetAnimationName);
}

void EventBox::UpdateIcons() {
    const std::shared_ptr<Event> event = EventsController::LastActiveEvent();
    if (!event) return;
    using enum Event::Classification;
    // The matching icon is shown and the others are hidden, including one left from an earlier
    // event.
    for (const auto& [icon, kind] : {std::pair(m_iconDaily, Daily),
                                     {m_iconProgress, Progress},
                                     {m_iconGlobal, Global},
                                     {m_iconRanking, Ranking}})
        ShowPart(icon, event->EventClassification() == kind);
}

void EventBox::UpdateText() {
    const std::shared_ptr<Event> event = EventsController::LastActiveEvent();
    if (!event || !m_textDesc) return;
    // Once all progress rewards are completed, the completion text replaces the objective.
    m_textDesc->text = event->AllProgressRewardsCompleted()
                           ? PQLanguage::GetText(LanguageStringIdentifier::EVENT_COMPLETE_HUD)
                           : event->Info();
}

} // namespace Zephrun
