/*
 * Fades a group in while the dash is ready and out otherwise, and deactivates it once it is fully
 * transparent.
 */
#include "screens/hud/DashChargedSwitch.h"

#include "content/scoring/Dashing.h"
#include "platform/interface/CanvasGroup.h"
#include "shell/time/TimeDelta.h"

namespace Zephrun {

DESCRIBE(DashChargedSwitch, Component, m_target)

void DashChargedSwitch::OnFrame() {
    const Dashing* dash = Dashing::Instance();
    const bool isShown = dash && dash->IsReadyToDash();
    constexpr float fadeSeconds = 0.12f;
    // A frame of 0.03 seconds changes the alpha by 0.25.
    const float change = TimeDelta::Independent() / fadeSeconds;
    m_target->alpha = std::clamp(m_target->alpha + (isShown ? change : -change), 0.0f, 1.0f);
    m_target->Owner().SetActive(m_target->alpha > 0);
}

} // namespace Zephrun
