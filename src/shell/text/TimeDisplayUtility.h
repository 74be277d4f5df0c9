#pragma once

#include "platform/text/DateTime.h"

#include <string>

namespace Zephrun {

// Countdowns in the player's language; empty while there is no language table.
class TimeDisplayUtility {
public:
    static std::string FormatTimeRemaining(platform::TimeSpan span);
    static std::string FormatTimeRemainingSimple(platform::TimeSpan span);
    static std::string FormatTimeStartsIn(platform::TimeSpan span);
};

} // namespace Zephrun
