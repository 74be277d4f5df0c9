#pragma once

#include "platform/text/DateTime.h"

#include <string>

namespace Zephrun {

// Formats countdowns in the player's language. Returns empty strings if no language table is loaded.
class TimeDisplayUtility {
public:
    static std::string FormatTimeRemaining(platform::TimeSpan span);
    static std::string FormatTimeRemainingSimple(platform::TimeSpan span);
    static std::string FormatTimeStartsIn(platform::TimeSpan span);
};

} // namespace Zephrun
