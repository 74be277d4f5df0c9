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

} // namespace Zephrun
