#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Closes all menu pages.
class CloseAllMenuPages : public Component {
    REFLECTED
public:
    void CloseAllPages();
};

} // namespace Zephrun
