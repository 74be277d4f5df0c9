/*
 * Takes a group from Hidden through Opening, Showing and Closing back to Hidden. Show and Hide set
 * the state and raise their event, then hand over to a transition or, without one, to a routine
 * that waits for the duration and calls ShowComplete or HideComplete. Input returns at the latest
 * in ShowComplete and ends as soon as Hide begins.
 */
#include "ui/pages/GuiGroup.h"

#include "core/objects/Utilities.h"
#include "platform/interface/CanvasGroup.h"
#include "ui/transitions/GuiPageTransition.h"
#include "ui/transitions/MenuBloomTransition.h"

namespace Zephrun {

DESCRIBE(GuiGroup, CanvasModifier, Hide, Close, SetInteractable, m_onShow, m_onShowComplete, m_onHide,
         m_onHideComplete, m_objectsToActivate, m_showDuration, m_hideDuration, m_immediatelyInteractable)

void GuiGroup::OnCreate() { m_canvasGroup = Get<CanvasGroup>(); }

void GuiGroup::Show(const Value&) {
    m_state = State::Opening;
    // Stops a CompleteHide that is still waiting, which would otherwise deactivate the objects of
    // the reopened group.
    StopRoutines();
    // This can only grant input, not take it away. A group that was hidden before has none until
    // ShowComplete, unless the flag is set.
    m_takesInput |= m_immediatelyInteractable;
    SetObjectsActive(true);
    m_onShow.Raise();
    if (MenuBloomTransition* bloom = MenuBloomTransition::Instance()) bloom->FinishTransition();
    if (GuiPageTransition* transition = GetTransition())
        transition->StartTransitionIn(*this);
    else
        StartRoutine(CompleteShow());
}

void GuiGroup::ShowComplete() {
    m_state = State::Showing;
    m_takesInput = true;
    m_onShowComplete.Raise();
}

void GuiGroup::Hide() {
    m_state = State::Closing;
    m_takesInput = false;
    StopRoutines();
    m_onHide.Raise();
    if (GuiPageTransition* transition = GetTransition())
        transition->StartTransitionOut(*this);
    else
        StartRoutine(CompleteHide());
}

void GuiGroup::HideComplete() {
    SetInteractable(true);
    SetObjectsActive(false);
    m_onHideComplete.Raise();
    // Set last, so handlers of m_onHideComplete still see the group as closing.
    m_state = State::Hidden;
}

Routine GuiGroup::CompleteShow() {
    Routine wait = Utilities::WaitForRealSeconds(m_showDuration);
    co_await wait;
    ShowComplete();
}

Routine GuiGroup::CompleteHide() {
    Routine wait = Utilities::WaitForRealSeconds(m_hideDuration);
    co_await wait;
    HideComplete();
}

CanvasGroup* GuiGroup::PageCanvasGroup() const { return m_canvasGroup.Get(); }

void GuiGroup::SetInteractable(bool interactable) {
    if (m_canvasGroup) m_canvasGroup->interactable = interactable;
}

void GuiGroup::SetObjectsActive(bool active) {
    // Uses an index and reads the size each time, so the loop still works if activating an object
    // adds to the list.
    for (std::size_t i = 0; i < m_objectsToActivate.size(); ++i) {
        if (Object* object = m_objectsToActivate[i].Get()) object->SetActive(active);
    }
}

} // namespace Zephrun
