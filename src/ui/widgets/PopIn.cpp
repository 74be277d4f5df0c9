#include "ui/widgets/PopIn.h"

#include "core/objects/Utilities.h"
#include "shell/time/TimeDelta.h"

namespace Zephrun {

DESCRIBE(PopIn, Component, m_duration, m_delay, m_from)

void PopIn::OnCreate() { m_scale = Owner().LocalScale(); }

void PopIn::OnEnable() { StartRoutine(Grow()); }

void PopIn::OnDisable() { Owner().SetLocalScale(m_scale); }

Routine PopIn::Grow() {
    Owner().SetLocalScale(m_scale * m_from);
    Routine wait = Utilities::WaitForRealSeconds(m_delay);
    co_await wait;
    for (float time = 0; time < m_duration; time += TimeDelta::Independent()) {
        // Ease-out-back: overshoots by 10% after about 60% of the duration.
        const float rest = 1 - time / m_duration;
        const float grown = 1 - rest * rest * (2.7f * rest - 1.7f);
        Owner().SetLocalScale(m_scale * (m_from + (1 - m_from) * grown));
        co_await NextFrame();
    }
    Owner().SetLocalScale(m_scale);
}

} // namespace Zephrun
