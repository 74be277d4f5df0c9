#include "presentation/camera/movers/CameraFollow.h"

#include "core/geometry/Vector3Extensions.h"
#include "runner/character/Team.h"
#include "track/builder/TracksManager.h"

namespace Zephrun {
namespace {

// Returns the part of a movement that is done in this frame. The smooth times apply along the given axes.
glm::vec3 SmoothMovement(const glm::vec3& movement, const glm::quat& axes, glm::vec3& velocity,
                         const glm::vec3& smoothTimes) {
    return axes * Vector3Extensions::SmoothDampIndependentAxis(glm::vec3(0), glm::inverse(axes) * movement,
                                                               velocity, smoothTimes);
}

} // namespace

DESCRIBE(CameraFollow, CameraMover, m_followTarget, m_movementSmoothing, m_rotationSmoothing,
         m_followGrapplex, m_grapplexOffset, m_grapplexLookAhead, m_grapplexMovementSmoothing)

void CameraFollow::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (!m_followTarget && !character) return;
    LightweightTransform target(m_followTarget ? *m_followTarget : character->Owner());
    glm::vec3 lookAhead = m_lookAheadOffset;
    const bool followsBeam = !m_followTarget && m_followGrapplex && character->isOnGrapplex();
    if (followsBeam) {
        target = character->GetGrapplexTransform();
        target.m_location += m_grapplexOffset;
        lookAhead += m_grapplexLookAhead;
    }

    const glm::vec3 start = Owner().Position();
    const glm::vec3 goal = target.m_location + OrbitOffset(target.m_orientation);
    glm::vec3 movement =
        SmoothMovement(goal - start, Owner().Rotation(), m_positionSmoothingVec, m_movementSmoothing);
    if (followsBeam) {
        const glm::quat trackAxes = TracksManager::Instance()->GetTrackRotation(Track::Type::Grapplex);
        movement = SmoothMovement(movement, trackAxes, m_globalSmoothingVec, m_grapplexMovementSmoothing);
    }

    const glm::vec3 position = start + movement;
    const glm::quat view =
        LookAlong(target.m_location + target.m_orientation * lookAhead - position, target.Up());
    Owner().SetPose(position, SmoothRotation(view, m_rotationSmoothingVec, m_rotationSmoothing));
}

} // namespace Zephrun
