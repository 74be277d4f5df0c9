#pragma once

#include "platform/window/Screen.h"

namespace Zephrun {

// Provides the screen's pixel density.
class ScreenExtensions {
public:
    static float DPI() { return platform::Screen::DotsPerInch(); }
};

} // namespace Zephrun
