/*
 * Asks PauseSystem for a pause when pressed. The press itself does not block the button: the
 * OnGamePause event does, and OnGameUnpause frees it again. The component listens only while it is
 * enabled.
 */
#include "ui/pause/PauseButton.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Button.h"
#include "shell/flow/PauseSystem.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(PauseButton, Component, Press, Event_OnGamePause, Event_OnGameUnpause)

void PauseButton::OnEnable() {
    PQEventDispatch::RegisterInterest(EventNames::OnGamePause, this);
    PQEventDispatch::RegisterInterest(EventNames::OnGameUnpause, this);
    // The pause may have started or ended while the button was hidden.
    SetInteractable(!PauseSystem::IsGamePaused());
}

// Matches the registrations in OnEnable, which runs again when the button returns.
void PauseButton::OnDisable() { PQEventDispatch::UnregisterAllInterests(this); }

void PauseButton::Press() {
    if (DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::revive)) return;
    // Without a PauseSystem the press has no effect.
    if (PauseSystem* pause = PauseSystem::Instance()) pause->RequestPause(true);
}

void PauseButton::SetInteractable(bool interactable) {
    if (auto* button = Get<Button>()) button->interactable = interactable;
}

} // namespace Zephrun
