#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// How many frames a second the game aims at: one rate for runs, by what the device can do, one for menus.
class FrameTime : public MonoSingleton<FrameTime> {
    REFLECTED
public:
    // Also fixes the length of the physics step.
    void ResetTargetFrameRates();
    void ApplyTargetFrameRate(int32_t frameRate);
    // For developers: the same rate everywhere. The physics step stays.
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
