#pragma once

#include "core/systems/MonoSingleton.h"

namespace platform {
class CanvasGroup;
}

namespace Zephrun {

// A full-screen white flash that fades in and out. A menu page that sets a transition delay also closes with
// it.
class MenuBloomTransition : public MonoSingleton<MenuBloomTransition> {
    REFLECTED
public:
    // Ignored while a flash is running. The flash takes `halfDuration` seconds each way. With `stopAtWhite`
    // it holds at its peak until the next page is shown.
    void StartTransition(float halfDuration, bool stopAtWhite);
    void FinishTransition() { m_stalled = false; }

protected:
    void OnCreate() override;

private:
    Routine Flash(float halfDuration);
    void SetStrength(float share);

    float m_maxAlpha = 1;
    Ref<CanvasGroup> m_canvasGroup;
    bool m_enabled = false;
    bool m_stalled = false;
};

} // namespace Zephrun
