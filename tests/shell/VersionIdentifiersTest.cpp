/*
 * Checks that version strings are parsed, written and compared as three integers.
 */
#include "shell/VersionIdentifiers.h"

namespace Zephrun {
namespace {

TEST(VersionIdentifiers, ParsesOnlyThreeIntegers) {
    // Ties the two constants together: changing the version in only one of them fails here.
    EXPECT_EQ(VersionIdentifiers::TryParseStringToInts(VersionIdentifiers::Version),
              VersionIdentifiers::SysVersion);
    // Signs and spaces around a number are accepted, so " 20 " is 20 and "+3" is 3.
    EXPECT_EQ(VersionIdentifiers::TryParseStringToInts("-1. 20 .+3"), (VersionIdentifiers::Parts{-1, 20, 3}));
    for (std::string_view invalid : {"", "3.2", "3.2.0.1", "3.x.0", "3..0", "3.2."}) {
        EXPECT_FALSE(VersionIdentifiers::IsValidVersionString(invalid)) << invalid;
    }
    EXPECT_EQ(VersionIdentifiers::IntsToString(3, 2, 0), VersionIdentifiers::Version);
}

TEST(VersionIdentifiers, ComparesComponentsUpToTheGivenDepth) {
    using Depth = VersionIdentifiers::Components;
    using Status = VersionIdentifiers::VersionStatus;
    // Components after the given depth are ignored, so 3.9.9 equals 3.0.0 at Major. They are
    // compared as numbers: 3.10.0 is higher than 3.9.0, although it would sort lower as text.
    struct {
        std::string_view checked, expected;
        Depth depth;
        Status status;
    } const cases[] = {
        {"3.10.0", "3.9.0", Depth::Minor, Status::Higher}, {"3.9.9", "3.0.0", Depth::Major, Status::Equal},
        {"3.2.1", "3.2.2", Depth::Minor, Status::Equal},   {"3.2.1", "3.2.2", Depth::Point, Status::Lower},
        {"2.9.9", "3.0.0", Depth::Point, Status::Lower},
    };
    for (const auto& [checked, expected, depth, status] : cases) {
        EXPECT_EQ(VersionIdentifiers::CheckVersionNumbers(checked, expected, depth), status)
            << checked << " against " << expected;
    }
}

} // namespace
} // namespace Zephrun
