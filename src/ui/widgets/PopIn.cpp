/*
 * Starts a coroutine on each enabling that holds the element at zero scale and then grows it along
 * an easing curve in page time.
 */
#include "ui/widgets/PopIn.h"

#include "core/motion/EaseUtilities.h"
#include "ui/pages/PageTime.h"

namespace Zephrun {

DESCRIBE(PopIn, Component, m_duration, m_delay, m_from)

void PopIn::OnCreate() { m_scale = Owner().LocalScale(); }

void PopIn::OnEnable() { StartRoutine(Grow()); }

void PopIn::OnDisable() { Owner().SetLocalScale(m_scale); }

Routine PopIn::Grow() {
    Owner().SetLocalScale({}); // hidden during the delay
    Routine wait = PageTime::Wait(m_delay);
    co_await wait;
    for (float time = 0; time < m_duration; time += PageTime::Delta()) {
        // With m_from at 0.75, a peak of 1.1 gives 0.75 + 0.25 * 1.1 = 1.025 times the authored
        // scale.
        const float grown = EaseUtilities::OutBack(time / m_duration); // overshoots by 10%
        Owner().SetLocalScale(m_scale * (m_from + (1 - m_from) * grown));
        co_await NextFrame();
    }
    Owner().SetLocalScale(m_scale);
}

} // namespace Zephrun
