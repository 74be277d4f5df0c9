#pragma once

#include "screens/hud/GameplayHud.h"

namespace Zephrun {

// The status line of the debug overlay.
// PENDING: DebugStatusBar. Placeholder: it knows the HUD, but is no component and shows nothing.
class DebugStatusBar {
public:
    static inline Ref<GameplayHud> s_gameplayHUD;
};

} // namespace Zephrun
