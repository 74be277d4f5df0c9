/*
 * Blends position, rotation and field of view from the old camera to the new proxy, each with its
 * own progress. Prepare stores the differences, and the process methods add what remains of them
 * to the proxy's current values, so a moving proxy is followed throughout. ShakeCameraTransition
 * builds on the position progress that the transform step advances.
 */
#include "presentation/camera/transitions/SimpleCameraTransition.h"

#include "platform/maths/Rotations.h"
#include "platform/objects/Object.h"
#include "presentation/camera/CameraProxy.h"

namespace Zephrun {

DESCRIBE_RECORD(SimpleCameraTransition::CameraTransitionData, m_movementSmoothing, m_movementTime,
                m_rotationSmoothing, m_rotationTime, m_fovSmoothing, m_fovTime, m_rotationPivot)
DESCRIBE(SimpleCameraTransition, CameraTransition, m_transitionData)

void SimpleCameraTransition::Prepare(const Camera& camera, const CameraProxy& newProxy) {
    const glm::vec3 position = camera.Owner().Position();
    m_positionLerpOffset = position - newProxy.Owner().Position();
    // This offset is relative to the proxy's own axes: the proxy's rotation times the offset gives
    // the camera's. It therefore needs no change in ResetToOrigin.
    m_rotationalLerpOffset = glm::inverse(newProxy.Owner().Rotation()) * camera.Owner().Rotation();
    m_fovOffset = camera.fieldOfView - newProxy.getFieldOfView();
    m_positionLerpProgress = m_rotationalLerpProgress = m_fovLerpProgress = 0;
    // The state machine may ask before the first late frame has processed the transition.
    m_transitionInProgress = true;

    // With a pivot, the start is kept as a direction and a distance from the pivot, which
    // BlendPosition uses instead of the straight offset.
    if (const Ref<Object>& pivot = m_transitionData.m_rotationPivot) {
        m_initialPivotRotation = LookRotation(position - pivot->Position());
        m_initialPivotDistance = glm::distance(position, pivot->Position());
    }
}

LightweightTransform SimpleCameraTransition::ProcessTransformTransition(const LightweightTransform&,
                                                                        const LightweightTransform& to) {
    const CameraTransitionData& data = m_transitionData;
    LightweightTransform result = to;
    if (IsRunning(m_positionLerpProgress, data.m_movementSmoothing)) {
        Advance(m_positionLerpProgress, data.m_movementTime);
        result.m_location =
            BlendPosition(to.m_location, BlendAt(data.m_movementSmoothing, m_positionLerpProgress));
    }
    if (IsRunning(m_rotationalLerpProgress, data.m_rotationSmoothing)) {
        Advance(m_rotationalLerpProgress, data.m_rotationTime);
        // The offset is local to the proxy, so it is multiplied from the right. It fades towards
        // the identity rotation.
        result.m_orientation *= Nlerp(m_rotationalLerpOffset, glm::quat(1, 0, 0, 0),
                                      BlendAt(data.m_rotationSmoothing, m_rotationalLerpProgress));
    }
    // The field of view step runs later in the frame, so its progress here is still that of the
    // previous frame.
    m_transitionInProgress =
        m_fovLerpProgress < 1 || m_positionLerpProgress < 1 || m_rotationalLerpProgress < 1;
    return result;
}

glm::vec3 SimpleCameraTransition::BlendPosition(const glm::vec3& target, float blend) const {
    // An offset of -6 along z has shrunk to -4.5 at a blend of 0.25.
    if (!m_transitionData.m_rotationPivot) return target + m_positionLerpOffset * (1 - blend);
    const glm::vec3 pivot = m_transitionData.m_rotationPivot->Position();
    // Direction and distance are blended separately. A straight blend between two opposite sides
    // would pass through the pivot.
    const glm::quat swing = Slerp(m_initialPivotRotation, LookRotation(target - pivot), blend);
    return pivot +
           swing * glm::vec3(0, 0, std::lerp(m_initialPivotDistance, glm::distance(target, pivot), blend));
}

float SimpleCameraTransition::ProcessFOVTransition(float, float to) {
    if (!IsRunning(m_fovLerpProgress, m_transitionData.m_fovSmoothing)) return to;
    Advance(m_fovLerpProgress, m_transitionData.m_fovTime);
    // From 70 degrees to a proxy with 50 the offset is 20, and a blend of 0.75 leaves 55.
    return to + m_fovOffset * (1 - BlendAt(m_transitionData.m_fovSmoothing, m_fovLerpProgress));
}

void SimpleCameraTransition::ResetToOrigin(const glm::mat4& resetTransform) {
    // Only the rotation matters, because a shift of the world does not change a difference between
    // two positions.
    const glm::quat rotation = LightweightTransform(resetTransform).m_orientation;
    m_positionLerpOffset = rotation * m_positionLerpOffset;
    m_initialPivotRotation = rotation * m_initialPivotRotation;
}

} // namespace Zephrun
