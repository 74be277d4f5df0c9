/*
 * Swings the camera from its old place to the new proxy along an arc around the running character.
 * Prepare measures how far the old view and the old arm from the character are turned from the
 * proxy's, and Swing puts the remaining share of both onto the proxy's current pose in each late
 * frame. One progress value drives all channels. Only the transform step advances it, so the field
 * of view step has to come after it.
 */
#include "presentation/camera/transitions/RotateAroundPlayerCameraTransition.h"

#include "platform/maths/Rotations.h"
#include "presentation/camera/CameraProxy.h"
#include "runner/character/Team.h"

namespace Zephrun {
namespace {

// The angle above the horizontal plane in radians. The vector need not be normalised.
float Elevation(const glm::vec3& direction) {
    return std::atan2(direction.y, std::hypot(direction.x, direction.z));
}

// Returns the yaw and pitch in degrees that turn `target` into `start`.
glm::vec2 YawAndPitchOffset(const glm::vec3& start, const glm::vec3& target) {
    // The sign tells to which side `start` lies. For target (0, 0, 1) and start (1, 0, 0) it is
    // -1, and the yaw becomes +90 degrees.
    const float cross = target.x * start.z - target.z * start.x;
    const float yaw = std::atan2(std::abs(cross), start.x * target.x + start.z * target.z);
    return glm::degrees(glm::vec2(cross > 0 ? -yaw : yaw, Elevation(start) - Elevation(target)));
}

// Pitch turns about the rotation's own side axis and yaw then turns about the world's up axis, so
// a level view gains no roll.
glm::quat ApplyYawAndPitch(const glm::quat& rotation, const glm::vec2& offset) {
    return FromAngleAxis(offset.x, {0, 1, 0}) * FromAngleAxis(offset.y, rotation * glm::vec3(-1, 0, 0)) *
           rotation;
}

} // namespace

DESCRIBE(RotateAroundPlayerCameraTransition, CameraTransition, m_smoothingRotation, m_smoothingDistance,
         m_smoothingFOV, m_duration)

void RotateAroundPlayerCameraTransition::Prepare(const Camera& camera, const CameraProxy& newProxy) {
    const Character* character = Team::RunningCharacter();
    m_transitionInProgress = character != nullptr;
    // Without a character the progress starts at 1, so both process methods return the proxy's
    // values unchanged.
    m_lerpProgress = character ? 0 : 1;
    if (!character) return;

    const Object &start = camera.Owner(), &target = newProxy.Owner();
    const glm::vec3 center = character->CurrentPosition();
    m_rotationOffset = YawAndPitchOffset(start.Forward(), target.Forward());
    m_positionOffset = YawAndPitchOffset(start.Position() - center, target.Position() - center);
    m_initialPivotDistance = glm::distance(start.Position(), center);
    m_fovOffset = camera.fieldOfView - newProxy.getFieldOfView();

    // Near a half turn the two yaws can have opposite signs, and the view would turn away from the character.
    // Small yaws of opposite signs need no correction; it would spin the view through a full circle.
    const float difference = m_rotationOffset.x - m_positionOffset.x;
    // With a rotation yaw of 170 and a position yaw of -170 the difference is 340, and the
    // rotation yaw becomes -190. Both then turn the same way.
    if (std::abs(difference) > 180) m_rotationOffset.x -= std::copysign(360.0f, difference);
}

LightweightTransform
RotateAroundPlayerCameraTransition::ProcessTransformTransition(const LightweightTransform&,
                                                               const LightweightTransform& to) {
    const Character* character = Team::RunningCharacter();
    const bool isRunning = IsRunning(m_lerpProgress, m_smoothingDistance) && !m_smoothingRotation.IsEmpty();
    if (isRunning) Advance(m_lerpProgress, m_duration);
    m_transitionInProgress = m_lerpProgress < 1;
    // The center is read anew in each frame, so the arc moves along with the character.
    return isRunning && character ? Swing(to, character->CurrentPosition()) : to;
}

LightweightTransform RotateAroundPlayerCameraTransition::Swing(const LightweightTransform& to,
                                                               const glm::vec3& center) const {
    const float remaining = 1 - BlendAt(m_smoothingRotation, m_lerpProgress);
    const glm::vec3 arm = to.m_location - center;
    // From 4 units at the start to 8 at the proxy, a blend of 0.25 gives 5.
    const float distance =
        std::lerp(m_initialPivotDistance, glm::length(arm), BlendAt(m_smoothingDistance, m_lerpProgress));
    return {center +
                ApplyYawAndPitch(LookRotation(arm), m_positionOffset * remaining) * glm::vec3(0, 0, distance),
            ApplyYawAndPitch(to.m_orientation, m_rotationOffset * remaining)};
}

float RotateAroundPlayerCameraTransition::ProcessFOVTransition(float, float to) {
    // This uses the progress of the transform step as it stands. Advancing it here too would run
    // the transition at double speed.
    if (!IsRunning(m_lerpProgress, m_smoothingFOV)) return to;
    return to + m_fovOffset * (1 - BlendAt(m_smoothingFOV, m_lerpProgress));
}

} // namespace Zephrun
