#pragma once

namespace Zephrun {

// The dash meter: rings fill it and a dash drains it.
// PENDING: Dashing. Placeholder: the runner never dashes.
class Dashing {
public:
    static bool IsDashing() { return false; }
};

} // namespace Zephrun
