#pragma once

namespace Zephrun {

// Will be the meter that rings fill and a dash empties. So far nobody dashes.
class Dashing {
public:
    static bool IsDashing() { return false; }
};

} // namespace Zephrun
