#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Runs the routines of code that has no component of its own. They go on when scenes change.
class PQCoroutine : public Component {
    REFLECTED
public:
    // Made when it is first asked for.
    static PQCoroutine& Instance();
};

} // namespace Zephrun
