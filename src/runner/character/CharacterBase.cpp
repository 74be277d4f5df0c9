/*
 * Holds the switches for input and hibernation that a team swap flips on a member.
 */
#include "runner/character/CharacterBase.h"

#include "runner/swap/CharacterSwapController.h"
#include "shell/flow/PauseSystem.h"

namespace Zephrun {

DESCRIBE(CharacterBase, Component, m_animationController)

void CharacterBase::OnCreate() { m_characterSwapController = Get<CharacterSwapController>(); }

CharacterSwapController* CharacterBase::SwapController() const { return m_characterSwapController.Get(); }

bool CharacterBase::EnableInput() const { return m_characterInputEnabled && !PauseSystem::IsGamePaused(); }

void CharacterBase::SetActive(bool active) {
    m_characterInputEnabled = active;
    m_hibernate = !active;
}

// Ends hibernation but keeps input off, so the member is shown and updated during the swap while
// gestures don't steer it. The lane is not used.
void CharacterBase::StartTeamSwap(TrackPiece::Lane /*lane*/) {
    m_characterInputEnabled = false;
    m_hibernate = false;
    if (m_characterSwapController) m_characterSwapController->StartSwap();
}

} // namespace Zephrun
