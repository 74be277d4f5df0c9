#pragma once

#include "core/systems/MonoSingleton.h"

#include <glm/vec2.hpp>

namespace Zephrun {

// A decaying sine shake of the camera. Its object sits between the camera controller and the camera.
class CameraWobble : public MonoSingleton<CameraWobble> {
    REFLECTED
public:
    // Both do nothing without an instance. Frequencies are in cycles per second.
    static void WobbleCamera(float intensity);
    static void WobbleCamera(float intensity, const glm::vec2& frequency, const glm::vec2& amplitude);

    void Wobble(float intensity) { Wobble(intensity, m_wobbleFrequency, m_wobbleAmplitude); }
    void Wobble(float intensity, const glm::vec2& frequency, const glm::vec2& amplitude);
    // Centres the camera. A wobble that has not decayed yet continues in the next frame.
    void StopWobble();

protected:
    void OnFrame() override;
    void OnLate() override;

private:
    static constexpr float c_sleepThreshold = 0.00001f;

    glm::vec2 m_wobbleFrequency{0};
    glm::vec2 m_wobbleAmplitude{0};
    float m_smoothTime = 1;

    float m_timer = 0;
    float m_intensity = 0;
    float m_velocity = 0;
    glm::vec2 m_frequency{0};
    glm::vec2 m_amplitude{0};
};

} // namespace Zephrun
