#include "core/text/StringExtensions.h"

#include "platform/Errors.h"

#include <gtest/gtest.h>

namespace {

using Zephrun::StringExtensions;

TEST(StringExtensions, CheckCaseRemoveWhitespaceAndParseFloats) {
    EXPECT_TRUE(StringExtensions::IsUpper("AB 12"));
    EXPECT_FALSE(StringExtensions::IsUpper("Ab"));
    EXPECT_TRUE(StringExtensions::IsLower(""));
    EXPECT_FALSE(StringExtensions::IsLower("abC"));
    EXPECT_EQ(StringExtensions::RemoveWhitespace(" a\tb\n跑\u3000"), "ab跑");
    EXPECT_EQ(StringExtensions::ToFloatInvariant(" \t"), 0);
    EXPECT_EQ(StringExtensions::ToFloatInvariant(" 2.5"), 2.5f);
    EXPECT_THROW(StringExtensions::ToFloatInvariant("two"), platform::FormatError);
}

TEST(StringExtensions, PadNumbersWithZeros) {
    EXPECT_EQ(StringExtensions::Get0PlaceholderFormat(0, 2), "00");
    EXPECT_EQ(StringExtensions::Get0PlaceholderFormat(-7, 3), "007");
    EXPECT_EQ(StringExtensions::Get0PlaceholderFormat(123, 2), "123");
    EXPECT_EQ(StringExtensions::Get0PlaceholderFormat(INT32_MIN, 2), "2147483648");
    EXPECT_EQ(StringExtensions::Format0PlaceholderTime("", -1, 5, true), "-01:05");
    EXPECT_EQ(StringExtensions::Format0PlaceholderTime("in ", -1, 5, false), "in 01:05");
}

} // namespace
