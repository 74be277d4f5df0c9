#pragma once

#include "core/Platform.h"
#include "platform/objects/Random.h"

namespace Zephrun {

// A range that is authored, and numbers drawn from it.
struct RangeProperty {
    REFLECTED_RECORD
    float Min = 0;
    float Max = 0;

    // Both ends may come.
    float NextValue() const { return Random::Range(Min, Max); }
};

struct RangePropertyInt {
    REFLECTED_RECORD
    int32_t Min = 0;
    int32_t Max = 0;

    // Both ends may come.
    int32_t NextValue() const { return Random::Range(Min, Max + 1); }
};

} // namespace Zephrun
