#pragma once

#include "platform/text/Format.h"

#include <cmath>

namespace Zephrun {

// Formats a score multiplier as a bonus: 1.25 is "+25%". It rounds to two decimals, because a float such as
// 1.05 would otherwise read "+4.999995%".
inline std::string BonusPercentage(float multiplier) {
    return platform::Format("+{0:,}%", std::round((multiplier - 1) * 10000) / 100);
}

} // namespace Zephrun
