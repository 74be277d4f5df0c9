#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Closes the menus.
class CloseAllMenuPages : public Component {
    REFLECTED
public:
    void CloseAllPages();
};

} // namespace Zephrun
