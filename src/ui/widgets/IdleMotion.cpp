/*
 * Computes rotation, position and scale each frame from real time and the pose saved in
 * OnCreate(), so rounding errors do not add up and a game pause does not stop the motion. One sine
 * wave drives swing, float and swell, while turn and drift grow with time. A property whose
 * amounts are zero is not written.
 */
#include "ui/widgets/IdleMotion.h"

#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"
#include "platform/objects/Time.h"

#include <cmath>
#include <numbers>

namespace Zephrun {

DESCRIBE(IdleMotion, Component, m_period, m_phase, m_swing, m_float, m_swell, m_turn, m_drift, m_wrap)

void IdleMotion::OnCreate() {
    m_rectangle = Get<Rectangle>();
    m_basePosition = m_rectangle->AnchoredPosition();
    m_scale = Owner().LocalScale();
    m_angle = glm::degrees(glm::roll(Owner().LocalRotation()));
}

void IdleMotion::OnFrame() {
    const double time = Time::Real();
    // The phase is a share of the period: with m_period 4 and m_phase 0.25, the wave is 1 at time
    // 0 and 0 one second later.
    const auto wave = static_cast<float>(std::sin((time / m_period + m_phase) * 2 * std::numbers::pi));

    if (m_swing != 0 || m_turn != 0) {
        // Reduced as a double before the cast, because a float loses fine steps at large values.
        const auto turned = static_cast<float>(std::fmod(time * m_turn, 360));
        const float angle = m_angle + m_swing * wave + turned;
        Owner().SetLocalRotation(glm::angleAxis(glm::radians(angle), glm::vec3(0, 0, 1)));
    }
    if (m_float != glm::vec2(0) || m_drift != 0) {
        glm::vec2 position = m_basePosition + m_float * wave;
        if (m_drift != 0) {
            const float range = WrapRange();
            const double unwrapped = position.x + time * m_drift + range / 2;
            // Rounding down also wraps a drift to the left: with a range of 200, 130 becomes -70
            // and -130 becomes 70.
            position.x = static_cast<float>(unwrapped - std::floor(unwrapped / range) * range) - range / 2;
        }
        m_rectangle->SetAnchoredPosition(position);
    }
    if (m_swell != glm::vec2(0)) Owner().SetLocalScale(glm::vec3(m_scale * (1.0f + m_swell * wave), 1));
}

float IdleMotion::WrapRange() const {
    const Object* parent = Owner().Parent();
    const auto* around = parent ? parent->Get<Rectangle>() : nullptr;
    // The range is at least both widths together, so a rectangle anchored at the parent's center
    // jumps only once it is outside the parent.
    return around ? std::max(m_wrap, around->Size().x + m_rectangle->Size().x) : m_wrap;
}

} // namespace Zephrun
