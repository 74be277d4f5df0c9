/*
 * Adds a sine wave to the pose that the base class has blended. The base call comes first, because
 * it advances the position progress from which the wave's time and strength are read.
 */
#include "presentation/camera/transitions/ShakeCameraTransition.h"

namespace Zephrun {

DESCRIBE_RECORD(ShakeCameraTransition::CameraShakeTransitionData, m_shakeCurve, m_amplitude, m_frequency)
DESCRIBE(ShakeCameraTransition, SimpleCameraTransition, m_shakeData)

LightweightTransform ShakeCameraTransition::ProcessTransformTransition(const LightweightTransform& from,
                                                                       const LightweightTransform& to) {
    LightweightTransform result = SimpleCameraTransition::ProcessTransformTransition(from, to);
    if (!IsRunning(m_positionLerpProgress, m_shakeData.m_shakeCurve)) return result;
    // At progress 0.25 of 2 s this is 0.5 s, a quarter cycle at 0.5 cycles per second.
    const float elapsed = m_transitionData.m_movementTime * m_positionLerpProgress;
    const glm::vec2 wave = glm::sin(m_shakeData.m_frequency * (glm::two_pi<float>() * elapsed));
    const float strength = m_shakeData.m_shakeCurve.At(m_positionLerpProgress);
    result.m_location += glm::vec3(wave * m_shakeData.m_amplitude * strength, 0);
    return result;
}

} // namespace Zephrun
