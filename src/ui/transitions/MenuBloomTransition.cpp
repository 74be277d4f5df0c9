/*
 * Raises a canvas group's alpha to a peak, holds it there while m_stalled is set, and lowers it
 * again. StartTransition() starts Flash(), which clears m_enabled at its end to admit the next
 * flash. FinishTransition() only drops the hold; during the rise, it cancels the hold in advance.
 */
#include "ui/transitions/MenuBloomTransition.h"

#include "platform/interface/CanvasGroup.h"
#include "shell/time/TimeDelta.h"

namespace Zephrun {

DESCRIBE(MenuBloomTransition, MonoSingleton<MenuBloomTransition>, FinishTransition, m_maxAlpha)

void MenuBloomTransition::OnCreate() {
    MonoSingleton::OnCreate();
    m_canvasGroup = Get<CanvasGroup>();
}

void MenuBloomTransition::StartTransition(float halfDuration, bool stopAtWhite, float peak) {
    if (m_enabled) return;
    m_enabled = true;
    m_peak = peak;
    m_stalled = stopAtWhite;
    StartRoutine(Flash(halfDuration));
}

Routine MenuBloomTransition::Flash(float halfDuration) {
    float time = 0;
    for (; time < halfDuration; time += TimeDelta::Independent()) {
        SetStrength(time / halfDuration);
        co_await NextFrame();
    }
    // The loop ends before it sets the full value, and IsAtPeak() needs alpha to reach m_peak.
    if (halfDuration > 0) SetStrength(1);
    while (m_stalled) co_await NextFrame();
    // The time can start slightly above halfDuration; SetStrength() clamps the excess, so 0.26 /
    // 0.25 counts as 1.
    for (; time > 0; time -= TimeDelta::Independent()) {
        SetStrength(time / halfDuration);
        co_await NextFrame();
    }
    SetStrength(0);
    m_enabled = false;
}

bool MenuBloomTransition::IsAtPeak() const {
    return m_enabled && m_canvasGroup && m_canvasGroup->alpha >= m_peak;
}

void MenuBloomTransition::SetStrength(float share) {
    if (m_canvasGroup) m_canvasGroup->alpha = m_peak * std::clamp(share, 0.0f, 1.0f);
}

} // namespace Zephrun
