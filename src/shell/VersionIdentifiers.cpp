/*
 * Converts version numbers between text and three integers, and compares two versions from the
 * major component down. The comparison parses both strings first, so 3.10.0 ranks above 3.9.0
 * although it sorts lower as text.
 */
#include "shell/VersionIdentifiers.h"

#include "platform/text/Format.h"
#include "platform/text/Parse.h"

namespace Zephrun {

std::string VersionIdentifiers::IntsToString(int32_t major, int32_t minor, int32_t point) {
    return platform::Format("{0}.{1}.{2}", major, minor, point);
}

std::optional<VersionIdentifiers::Parts> VersionIdentifiers::TryParseStringToInts(std::string_view version) {
    Parts parts;
    for (size_t i = 0; i < parts.size(); ++i) {
        const bool isLast = i + 1 == parts.size();
        const size_t end = version.find('.');
        if ((end == std::string_view::npos) != isLast) return std::nullopt;
        const std::optional<int32_t> number = platform::ParseNumber<int32_t>(version.substr(0, end));
        if (!number) return std::nullopt;
        parts[i] = *number;
        if (!isLast) version.remove_prefix(end + 1);
    }
    return parts;
}

VersionIdentifiers::VersionStatus VersionIdentifiers::CheckVersionNumbers(std::string_view versionToCheck,
                                                                          std::string_view expectedVersion,
                                                                          Components checkDepth) {
    const Parts checked = TryParseStringToInts(versionToCheck).value_or(Parts{});
    const Parts expected = TryParseStringToInts(expectedVersion).value_or(Parts{});
    // The first difference decides. With a depth of Minor, 3.2.0 and 3.2.5 are Equal.
    for (int i = 0; i <= static_cast<int>(checkDepth); ++i) {
        if (checked[i] != expected[i]) {
            return checked[i] > expected[i] ? VersionStatus::Higher : VersionStatus::Lower;
        }
    }
    return VersionStatus::Equal;
}

} // namespace Zephrun
