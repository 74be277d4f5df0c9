#pragma once

#include <cstdint>

namespace Zephrun {

// Knows the ranges in which players tell their age. Will keep features from those who are too young.
class AgeLimitManager {
public:
    // Returns false and sets both bounds to -1 if the age is in none of the ranges.
    static bool ConvertPlayerAgeToRange(int32_t playerAge, int32_t& min, int32_t& max);
};

} // namespace Zephrun
