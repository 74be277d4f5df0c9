/*
 * Connects a dialog's event to the event page and to a time label. The button and the timer both
 * ask the content controller for the event, the button at each click and the timer once in
 * OnStart(). The timer then shows either a fixed duration, written once, or a countdown that
 * OnFrame() keeps current.
 */
#include "screens/events/EventDialogWidgets.h"

#include "platform/interface/Button.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "screens/events/EventInfo.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/EventsController.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/popups/DialogContentController.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(EventButton, Component, Index, SetIndex, OnClick, m_index)
DESCRIBE(EventDialogUIButton, Component, ShowEventInfo, m_contentController)
DESCRIBE(EventDialogUITimer, Component, m_isLabelDuration, m_contentController)

void EventButton::OnClick() {
    // Only a negative index acts: it clears the event held by EventInfo.
    if (m_index < 0) EventInfo::SetEvent(nullptr);
}

void EventDialogUIButton::OnStart() {
    Component::OnStart();
    m_button = Owner().GetInSubtree<Button>(Object::Include::Inactive);
    if (m_button) m_button->onClick.Add(this, &EventDialogUIButton::ShowEventInfo);
}

void EventDialogUIButton::ShowEventInfo() {
    const std::shared_ptr<Event> event = m_contentController ? m_contentController->CurrentEvent() : nullptr;
    // The connection is tested first, so that test runs even when there is no event.
    if (!ServerDispatch::EnsureConnectionNotifyUser() || !event) return;
    EventInfo::SetEvent(event);
    EventsController::DelayedRefreshEventData(event->EventId(), 0, false);
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::Events_Info);
}

void EventDialogUITimer::OnStart() {
    Component::OnStart();
    m_timeLeftLabelText = Owner().GetInSubtree<Text>(Object::Include::Inactive);
    m_event = m_contentController ? m_contentController->CurrentEvent() : nullptr;
    // A dialog without an event of its own falls back on the one with an interstitial.
    if (!m_event) m_event = EventsController::GetEventWithInterstitial();
    if (m_isLabelDuration) ShowDuration();
}

void EventDialogUITimer::OnFrame() {
    if (m_isLabelDuration || !m_event || !m_timeLeftLabelText) return;
    const int64_t seconds = m_event->CountdownSeconds();
    if (std::exchange(m_shownSeconds, seconds) == seconds) return;
    // Before the start TimeStatus() supplies the text, afterwards the time remaining does.
    m_timeLeftLabelText->text =
        m_event->HasStarted() ? m_event->TimeRemainingSimple() : m_event->TimeStatus();
}

void EventDialogUITimer::ShowDuration() const {
    if (!m_event || !m_timeLeftLabelText) return;
    using enum LanguageStringIdentifier;
    // Counts whole days, rounded down: 60 hours give 2.
    const int64_t days = std::chrono::floor<std::chrono::days>(m_event->Duration()).count();
    m_timeLeftLabelText->text =
        Format(PQLanguage::GetText(LABEL_SPECIAL_EVENT_DURATION), days, PQLanguage::GetText(DURATION_DAYS));
}

} // namespace Zephrun
