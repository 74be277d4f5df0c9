#pragma once

#include <cstdint>

namespace Zephrun {

// Knows the ranges in which players tell their age. Will keep features from those who are too young.
class AgeLimitManager {
public:
    // False, and -1 for both ends, for an age that is in no range.
    static bool ConvertPlayerAgeToRange(int32_t playerAge, int32_t& min, int32_t& max);
};

} // namespace Zephrun
