#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Zephrun {

// Version numbers of the client and of its profile format, with helpers to parse and compare versions.
class VersionIdentifiers {
public:
    enum class VersionStatus { Equal = 0, Higher = 1, Lower = 2 };
    enum class Components { Major = 0, Minor = 1, Point = 2 };
    using Parts = std::array<int32_t, 3>;

    static constexpr std::string_view Version = "3.2.0";
    static constexpr Parts SysVersion = {3, 2, 0};
    static constexpr std::string_view BundleIdentifier = "com.zephrun.game";
    static constexpr std::string_view BundleVersion = "1234567890";

    static constexpr int32_t PlayerStateVersion = 8;
    static constexpr int32_t PlayerStateDevelopmentVersion = 1;
    static constexpr int32_t PlayerStateVersionUninitialised = 0;

    static std::string IntsToString(int32_t major, int32_t minor, int32_t point);
    // Returns nullopt unless the string is three integers separated by dots.
    static std::optional<Parts> TryParseStringToInts(std::string_view version);
    static bool IsValidVersionString(std::string_view version) {
        return TryParseStringToInts(version).has_value();
    }

    // Returns whether `versionToCheck` is higher than, lower than or equal to `expectedVersion`. Only the
    // components up to and including `checkDepth` are compared. An invalid version counts as 0.0.0.
    static VersionStatus CheckVersionNumbers(std::string_view versionToCheck,
                                             std::string_view expectedVersion, Components checkDepth);
};

} // namespace Zephrun
