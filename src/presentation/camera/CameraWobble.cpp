#include "presentation/camera/CameraWobble.h"

#include "platform/input/Input.h"
#include "platform/maths/Smoothing.h"
#include "platform/objects/Time.h"
#include "shell/PQBuildConfiguration.h"

namespace Zephrun {

DESCRIBE(CameraWobble, MonoSingleton<CameraWobble>, m_wobbleFrequency, m_wobbleAmplitude, m_smoothTime)

void CameraWobble::WobbleCamera(float intensity) {
    if (Instance()) Instance()->Wobble(intensity);
}

void CameraWobble::WobbleCamera(float intensity, const glm::vec2& frequency, const glm::vec2& amplitude) {
    if (Instance()) Instance()->Wobble(intensity, frequency, amplitude);
}

void CameraWobble::Wobble(float intensity, const glm::vec2& frequency, const glm::vec2& amplitude) {
    m_intensity = intensity;
    m_timer = 0;
    m_frequency = frequency;
    m_amplitude = amplitude;
}

void CameraWobble::StopWobble() { Owner().SetLocalPosition(glm::vec3(0)); }

void CameraWobble::OnFrame() {
    if (PQBuildConfiguration::IsForDevelopers() && Input::CurrentKey() == Key::W) Wobble(1);
}

void CameraWobble::OnLate() {
    m_timer += Time::Delta();
    m_intensity = SmoothDamp(m_intensity, 0, m_velocity, m_smoothTime, Time::Delta());
    if (m_intensity < c_sleepThreshold) return StopWobble();
    const glm::vec2 offset =
        glm::sin(m_frequency * (m_timer * glm::two_pi<float>())) * m_amplitude * m_intensity;
    Owner().SetLocalPosition(Owner().DirectionToWorld(glm::vec3(offset, 0)));
}

} // namespace Zephrun
