#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets a page's wired events choose the background of the menus.
class UIBackgroundHelper : public Component {
    REFLECTED
public:
    void SetDefaultBackground();
    void SetDarkBackground();
};

} // namespace Zephrun
