#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Hosts coroutines for code that has no component of its own. They keep running across scene changes.
class PQCoroutine : public Component {
    REFLECTED
public:
    // Creates the instance on first use.
    static PQCoroutine& Instance();
};

} // namespace Zephrun
