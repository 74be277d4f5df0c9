#pragma once

#include "platform/window/Screen.h"

namespace Zephrun {

class ScreenExtensions {
public:
    static float DPI() { return platform::Screen::DotsPerInch(); }
};

} // namespace Zephrun
