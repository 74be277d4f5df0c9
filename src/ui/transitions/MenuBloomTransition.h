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
    void StartTransition(float halfDuration, bool stopAtWhite) {
        StartTransition(halfDuration, stopAtWhite, m_maxAlpha);
    }
    // The same with another opacity at the peak. At 1, it hides the picture.
    void StartTransition(float halfDuration, bool stopAtWhite, float peak);
    void FinishTransition() { m_stalled = false; }
    bool IsAtPeak() const;

protected:
    void OnCreate() override;

private:
    Routine Flash(float halfDuration);
    void SetStrength(float share);

    float m_maxAlpha = 1;
    float m_peak = 1;
    Ref<CanvasGroup> m_canvasGroup;
    bool m_enabled = false;
    bool m_stalled = false;
};

} // namespace Zephrun
