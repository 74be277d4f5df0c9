#include "screens/hud/DashChargedSwitch.h"

#include "content/scoring/Dashing.h"
#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(DashChargedSwitch, Component, m_target)

void DashChargedSwitch::OnFrame() {
    const Character* runner = Team::RunningCharacter();
    m_target->SetActive(runner && Dashing::IsCharged() && !Dashing::Instance()->IsForcedStopNeeded() &&
                        !runner->MainTrackMovementController().IsJumpingToGrapplex());
}

} // namespace Zephrun
