// The throw of the tether. GrapplexController then takes over, and this state lasts until the ride ends.

#include "runner/motion/MainTrackMovementController.h"

#include "presentation/camera/CameraStateMachine.h"
#include "presentation/world/LightingManager.h"
#include "runner/character/Character.h"

namespace Zephrun {

void MainTrackMovementController::TriggerJumpToGrapplex() { SetState(State::JumpingToGrapplex); }

void MainTrackMovementController::Enter_JumpingToGrapplex() {
    m_hasBoardedBeam = false;
    // The pick-up can be touched in the air.
    m_offset.y = CharacterBody().Position().y - m_trackRunner->Position().y;
    Animation().JumpOnGrapplex();
    if (LightingManager* lighting = LightingManager::Instance()) lighting->SetCloudsActive(true);
}

void MainTrackMovementController::Update_JumpingToGrapplex() {
    if (TimeInState() > m_character->GrapplexLaunchTime()) {
        m_character->MoveToBeam();
        m_hasBoardedBeam = m_character->isOnGrapplex();
        if (m_hasBoardedBeam) return CameraStateMachine::FollowRunner();
    }
    Body& body = CharacterBody();
    const LightweightTransform pose = CalculateVirtualTrackPosition();
    glm::vec3 position = pose.m_location;
    FollowFloor(position); // stays in the air where a raised lane ends
    body.MovePosition(position);
    body.MoveRotation(pose.m_orientation);
}

// A spring, a dash pad, a death or a missing beam can cancel the throw.
void MainTrackMovementController::Exit_JumpingToGrapplex() {
    if (m_hasBoardedBeam) return;
    Animation().LeaveGrapplex();
    if (LightingManager* lighting = LightingManager::Instance()) lighting->SetCloudsActive(false);
}

} // namespace Zephrun
