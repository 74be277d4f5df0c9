/*
 * Compares versions as lists of numbers and checks what happens to a text that is not one. An
 * invalid text gives the same message in two ways: through the error argument of
 * IsVersionStringValid, and as a logged error when a Version is made from it.
 */
#include "core/unused/values/Version.h"

#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

using Versions = EngineTest;

TEST_F(Versions, CompareNumberByNumber) {
    // Missing numbers count as zero, so 1.2 equals 1.2.0, and 10 is greater than 9 although its
    // text sorts first. 4294967295 is the greatest number that 32 bits hold.
    const std::tuple<std::string_view, std::string_view, std::strong_ordering> cases[] = {
        {"1.2", "1.2.0", std::strong_ordering::equal},          {"007", "7", std::strong_ordering::equal},
        {"1.10", "1.9", std::strong_ordering::greater},         {"1.9.9", "2", std::strong_ordering::less},
        {"0.4294967295", "0.1", std::strong_ordering::greater},
    };
    for (const auto& [a, b, order] : cases) EXPECT_EQ(Version(a) <=> Version(b), order) << a << " and " << b;
    EXPECT_EQ(Version(std::vector<uint32_t>{3, 2, 0}).ToString(), "3.2.0");
    EXPECT_EQ(Version(std::vector<uint32_t>()).ToString(), "0");
}

TEST_F(Versions, ReportWhyAStringIsInvalid) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", "The version is null or empty"},
        {"1..2",
         "The numeric identifier in location 2 of version '1..2' split using '.' as separator is null or "
         "empty."},
        {"1.-2",
         "The numeric identifier in location 2 of version '1.-2' split using '.' as separator, which is "
         "'-2', is not an unsigned digit only number."},
        {"4294967296", "The numeric identifier in location 1 of version '4294967296' split using '.' as "
                       "separator, which is '4294967296', is not an unsigned digit only number."},
    };
    for (const auto& [text, expected] : cases) {
        std::string error;
        EXPECT_FALSE(Version::IsVersionStringValid(text, error));
        EXPECT_EQ(error, expected);
        EXPECT_EQ(Version(text), Version("0"));
        // Exactly one error is expected, the one from the constructor above, so the check with
        // IsVersionStringValid must not log its own.
        EXPECT_EQ(TakeErrors(), std::vector<std::string>{error});
    }
    std::string error = "old";
    EXPECT_TRUE(Version::IsVersionStringValid("1.2", error));
    EXPECT_EQ(error, "");
}

} // namespace
