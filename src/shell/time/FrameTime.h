#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Sets the target frame rate. Menus have a fixed rate; the rate for runs depends on the device.
class FrameTime : public MonoSingleton<FrameTime> {
    REFLECTED
public:
    // Also sets the length of the physics step.
    void ResetTargetFrameRates();
    void ApplyTargetFrameRate(int32_t frameRate);
    // Debug option: uses the same rate for runs and menus. The physics step is not changed.
    void DebugOverrideTargetFrameRates(int32_t frameRate);

protected:
    void OnCreate() override;

private:
    void Event_MenuSystemOpened() { ApplyTargetFrameRate(m_menuFrameRate); }
    void Event_MenuSystemClosed() { ApplyTargetFrameRate(m_gameFrameRate); }

    int32_t m_gameFrameRate = 60;
    int32_t m_menuFrameRate = 60;
};

} // namespace Zephrun
