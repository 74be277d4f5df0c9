/*
 * Moves the alpha of its CanvasGroup towards 0 while a listed overlay is open and towards 1
 * otherwise.
 */
#include "screens/hud/YieldToOverlays.h"

#include "platform/interface/CanvasGroup.h"
#include "shell/time/TimeDelta.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(YieldToOverlays, Component, m_overlays)

void YieldToOverlays::OnCreate() {
    Component::OnCreate();
    m_group = Get<CanvasGroup>();
}

void YieldToOverlays::OnEnable() {
    Component::OnEnable();
    // Jumps to the final value, so that the part does not flash up over an open overlay.
    m_group->alpha = MustYield() ? 0 : 1;
}

void YieldToOverlays::OnFrame() {
    constexpr float fadeSeconds = 0.15f;
    // A frame of 0.03 seconds changes the alpha by 0.2.
    const float change = TimeDelta::Independent() / fadeSeconds;
    m_group->alpha = std::clamp(m_group->alpha + (MustYield() ? -change : change), 0.0f, 1.0f);
}

bool YieldToOverlays::MustYield() const {
    return std::ranges::any_of(
        m_overlays, [](OverlayPageIdentifier page) { return OverlaySystem::Instance()->IsOpen(page); });
}

} // namespace Zephrun
