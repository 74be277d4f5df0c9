#pragma once

#include "core/systems/MonoSingleton.h"

namespace platform {
class CanvasGroup;
}

namespace Zephrun {

// A white flash over the whole screen that rises and falls while one menu page follows another.
class MenuBloomTransition : public MonoSingleton<MenuBloomTransition> {
    REFLECTED
public:
    // Ignored while a flash runs. `halfDuration` seconds up, as many down; with `stopAtWhite` it stays up
    // until the next page shows.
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
