#include "shell/text/CachedNumbers.h"
#include "tests/shell/text/LanguageTest.h"

namespace Zephrun {
namespace {

using CachedNumbersTest = LanguageTest;

TEST(CachedNumbers, RebuildTheStringOnlyWhenTheNumberChanges) {
    CachedStringFormatIntTwoArgs progress("{0}/{1}");
    EXPECT_EQ(progress.GetString(0, 0), "0/0");
    const char* text = progress.GetString(3000000, 10000000).data();
    EXPECT_EQ(progress.GetString(3000000, 10000000).data(), text);
    EXPECT_EQ(progress.GetString(3, 11), "3/11");

    CachedFloat number;
    EXPECT_EQ(number.GetString(2.5f), "2.5");
    EXPECT_EQ(number.GetString(std::nanf("")), "NaN");
    EXPECT_EQ(number.GetString(0.0f), "0");
    EXPECT_EQ(number.GetString(-0.0f), "0");
}

TEST_F(CachedNumbersTest, UsesTheSeparatorsOfTheLanguage) {
    Start("Small");
    EXPECT_EQ(CachedFormattedInt().GetString(1234), "1 234");
    EXPECT_EQ(CachedStringFormatFloat("x{0:,}").GetString(1.5f), "x1,5");
    EXPECT_EQ(CachedStringFormatFloat("{0:F1}").GetString(1.5f), "1.5");
    EXPECT_EQ(CachedStringFormatFloat("{0:F1}", PQLanguageUtilities::NumberFormatter()).GetString(1.5f),
              "1,5");

    CachedFormattedFloat rounded;
    EXPECT_EQ(rounded.GetString(2.25f), "2");
    EXPECT_EQ(rounded.GetString("n1", 2.25f), "2,3");
    EXPECT_EQ(rounded.GetString(1.0f), "1,0");
    EXPECT_EQ(rounded.GetString("F1", 1234.5f), "1234,5");
    EXPECT_EQ(rounded.GetString("0.0", 2.5f), "2,5");
}

} // namespace
} // namespace Zephrun
