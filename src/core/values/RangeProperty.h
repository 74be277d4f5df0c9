#pragma once

#include "core/Platform.h"
#include "platform/objects/Random.h"

namespace Zephrun {

// An authored range from which random numbers are drawn.
struct RangeProperty {
    REFLECTED_RECORD
    float Min = 0;
    float Max = 0;

    // Both bounds are inclusive.
    float NextValue() const { return Random::Range(Min, Max); }
};

struct RangePropertyInt {
    REFLECTED_RECORD
    int32_t Min = 0;
    int32_t Max = 0;

    // Both bounds are inclusive.
    int32_t NextValue() const { return Random::Range(Min, Max + 1); }
};

} // namespace Zephrun
