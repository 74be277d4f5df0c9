#pragma once

#include <cstdint>

namespace Zephrun {

class PlayerState;

// The ranges of the profile's values. A save or a server can hold any number, so each profile is brought into
// these ranges when it is read, and other code need not check them. They leave room for far more than a
// player can reach.
class PlayerStateRanges {
public:
    // Of rings, tickets and the like. The sum of two such numbers does not overflow.
    static constexpr int32_t MaxCount = 1'000'000'000;
    // In seconds, a longer membership would not fit into an integer.
    static constexpr int32_t MaxVipDurationHours = 500'000;

    static void Apply(PlayerState& profile);
};

} // namespace Zephrun
