#include "screens/hud/DashChargedSwitch.h"

#include "content/scoring/Dashing.h"
#include "platform/interface/CanvasGroup.h"
#include "runner/character/Team.h"
#include "shell/time/TimeDelta.h"

namespace Zephrun {

DESCRIBE(DashChargedSwitch, Component, m_target)

void DashChargedSwitch::OnFrame() {
    const Character* runner = Team::RunningCharacter();
    const bool isShown = runner && Dashing::IsCharged() && !Dashing::Instance()->IsForcedStopNeeded() &&
                         !runner->MainTrackMovementController().IsJumpingToGrapplex() &&
                         !runner->MainTrackMovementController().IsDeadState();
    constexpr float fadeSeconds = 0.12f;
    const float change = TimeDelta::Independent() / fadeSeconds;
    m_target->alpha = std::clamp(m_target->alpha + (isShown ? change : -change), 0.0f, 1.0f);
    m_target->Owner().SetActive(m_target->alpha > 0);
}

} // namespace Zephrun
