#pragma once

#include <cstdint>
#include <string_view>

namespace Corvane {

class VersionChecker {
public:
    // Compares versions such as "3.2.0"; missing parts count as 0. If the current one is older,
    // `outdatedComponent` is the first part that is lower: 1, 2 or 3.
    static bool IsVersionUpToDate(std::string_view currentVersion, std::string_view expectedVersion,
                                  int32_t& outdatedComponent);
};

} // namespace Corvane
