/*
 * Compares two dotted version texts part by part from the left and stops at the first difference.
 */
#include "publisher/legal/VersionChecker.h"

#include "platform/text/Parse.h"

namespace Corvane {

bool VersionChecker::IsVersionUpToDate(std::string_view currentVersion, std::string_view expectedVersion,
                                       int32_t& outdatedComponent) {
    const auto next = [](std::string_view& version) {
        return platform::ParseNumber<int32_t>(platform::TakeToken(version, '.')).value_or(0);
    };
    outdatedComponent = 0;
    for (int32_t component = 1; component <= 3; ++component) {
        const int32_t current = next(currentVersion);
        const int32_t expected = next(expectedVersion);
        // A higher part decides, whatever follows: 3.2.0 against 3.1.9 returns true at the second
        // part. The reverse returns false with outdatedComponent 2.
        if (current > expected) return true;
        if (current == expected) continue;
        outdatedComponent = component;
        return false;
    }
    return true;
}

} // namespace Corvane
