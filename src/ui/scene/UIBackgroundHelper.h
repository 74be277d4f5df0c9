#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets a page choose what stands behind the menus.
class UIBackgroundHelper : public Component {
    REFLECTED
public:
    void SetDefaultBackground();
    void SetDarkBackground();
};

} // namespace Zephrun
