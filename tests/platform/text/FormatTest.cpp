#include "platform/text/Format.h"
#include "platform/objects/Engine.h"
#include "platform/text/Parse.h"

namespace platform {
namespace {

TEST(Format, WritesNumbers) {
    constexpr int32_t smallest = std::numeric_limits<int32_t>::min();
    struct {
        FormatArgument Value;
        const char* Format;
        const char* Expected;
    } const cases[] = {
        {0, "", "0"},
        {std::numeric_limits<int64_t>::min(), "", "-9223372036854775808"},
        {std::numeric_limits<uint64_t>::max(), "", "18446744073709551615"},
        {true, "", "True"},
        {'x', "", "x"},
        // General format: 7 digits of a float, 15 of a double.
        {1.0f, "", "1"},
        {0.1f, "", "0.1"},
        {-2.5, "", "-2.5"},
        {0.0001f, "", "0.0001"},
        {0.00001f, "", "1E-05"},
        {9999999.0f, "", "9999999"},
        {10000000.0f, "", "1E+07"},
        {16777216.0f, "", "1.677722E+07"},
        {1.0 / 3, "G", "0.333333333333333"},
        {1e15, "", "1E+15"},
        {1.5e-300, "", "1.5E-300"},
        {-0.0f, "", "0"},
        {std::numeric_limits<float>::quiet_NaN(), "n2", "NaN"},
        {-std::numeric_limits<double>::infinity(), "", "-Infinity"},
        // The shortest string that round-trips.
        {0.1f, "R", "0.1"},
        {16777216.0f, "R", "16777216"},
        {1.0 / 3, "R", "0.3333333333333333"},
        {1e22, "R", "1E+22"},
        // Fixed decimals: the digits of the general format are rounded half away from zero.
        {2.5, "F0", "3"},
        {-2.5f, "F0", "-3"},
        {1.005, "F2", "1.01"},
        {9.96f, "F1", "10.0"},
        {0.5, "n0", "1"},
        {0.49f, "n0", "0"},
        {0.04, "F1", "0.0"},
        {-0.04, "F1", "0.0"},
        {12, "F1", "12.0"},
        {1234567.891, "n2", "1,234,567.89"},
        {999.9f, "N0", "1,000"},
        {-123456, "n", "-123,456.00"},
        {100, "n0", "100"},
        // General format with grouped digits.
        {-24645, ",", "-24,645"},
        {999, ",", "999"},
        {1234.5f, ",", "1,234.5"},
        // Digits.
        {5, "D2", "05"},
        {-5, "d3", "-005"},
        {123, "D2", "123"},
        {42, "X8", "0000002A"},
        {-1, "X8", "FFFFFFFF"},
        {int64_t(-1), "x", "ffffffffffffffff"},
        {smallest, "X", "80000000"},
        {7, "00", "07"},
        {7.6f, "00", "08"},
        {7.25, "0.0", "7.3"},
        {1234, "0", "1234"},
        // A format that does not apply is ignored.
        {1.5f, "D2", "1.5"},
        {3, "Q", "3"},
        {3, "F100", "3"},
        {3, "0.0.0", "3"},
        {"text", "D2", "text"},
    };
    for (const auto& [value, format, expected] : cases) EXPECT_EQ(ToText(value, format), expected) << format;
}

TEST(Format, UsesTheSeparatorsOfThePlayerOnlyInFormatsThatGroupDigits) {
    const Engine engine;
    SetNumberSeparators([] { return NumberSeparators{".", ","}; });
    EXPECT_EQ(ToText(-1234, "n2"), "-1.234,00");
    EXPECT_EQ(Format("{0:n1} {0:,} {1:,}", 1234.56, 1.5e20), "1.234,6 1.234,56 1,5E+20");
    EXPECT_EQ(Format("{0} {0:F1} {0:R} {0:00.0} {1}", 1234.5, 1.5e20), "1234.5 1234.5 1234.5 1234.5 1.5E+20");
    SetNumberSeparators([] { return NumberSeparators{"\u00a0", "."}; });
    EXPECT_EQ(ToText(1234567, "n0"), "1\u00a0234\u00a0567");
}

TEST(Format, UsesTheSeparatorsOfTheCallerInEveryFormat) {
    const NumberSeparators separators{" ", ","};
    EXPECT_EQ(Format(&separators, "{0} {0:F1} {0:00.0} {1} {1:n1} {1:,}", 2.5f, 1234.5),
              "2,5 2,5 02,5 1234,5 1 234,5 1 234,5");
    EXPECT_EQ(ToText(-1.5, "Q", &separators), "-1,5");
}

TEST(Format, FillsPlaceholders) {
    EXPECT_EQ(Format("{0:n2} of {1}{0}", 1234.5, "米"), "1,234.50 of 米1234.5");
    EXPECT_EQ(Format("{{{0}}} {{0}}", 1), "{1} {0}");
    EXPECT_EQ(Format("[{0,5:D2}|{0,-4}|{1,3}]", 7, "米"), "[   07|7   |  米]");
    EXPECT_EQ(Format("{0:#,##0} {0:Q} {1:D2}", 5, 2.5), "5 5 2.5"); // a format that does not apply is ignored
}

TEST(Format, LeavesInvalidPlaceholdersUnchanged) {
    const char* const cases[] = {"{1}",
                                 "{-1}",
                                 "{}",
                                 "{0",
                                 "{name} }",
                                 "{0,x}",
                                 "{0,2000000000}",
                                 "{0,-2147483648}",
                                 "{99999999999999999999}",
                                 "{0 }",
                                 "50%} {"};
    for (const char* const text : cases) EXPECT_EQ(Format(text, 5), text);
    EXPECT_EQ(Format("{name} {0}", 5), "{name} 5");
}

TEST(Parse, ReadsNumbersAndBools) {
    EXPECT_EQ(ParseNumber<int32_t>(" -2147483648\t"), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(ParseNumber<int32_t>("+007"), 7);
    EXPECT_EQ(ParseNumber<uint64_t>("18446744073709551615"), std::numeric_limits<uint64_t>::max());
    EXPECT_EQ(ParseNumber<float>("1E-05"), 1e-5f);
    EXPECT_EQ(ParseNumber<double>(" +.5 "), 0.5);
    EXPECT_EQ(ParseNumber<double>("-Infinity"), -std::numeric_limits<double>::infinity());
    EXPECT_EQ(ParseBool(" tRUE "), true);
    EXPECT_EQ(ParseBool("False"), false);
    for (const float value : {0.1f, 16777217.0f, 3.4028235e38f, 1.17549435e-38f}) {
        EXPECT_EQ(ParseNumber<float>(ToText(value, "R")), value);
    }
}

TEST(Parse, RejectsInvalidInput) {
    for (const char* const text : {"", " ", "1.5", "1 2", "0x10", "2147483648", "+-5", "- 5", "five"}) {
        EXPECT_EQ(ParseNumber<int32_t>(text), std::nullopt) << text;
    }
    for (const char* const text : {"", "1,5", "1e", "1e400", "inf", "nan(1)", "+-5", ".", "1.2.3"}) {
        EXPECT_EQ(ParseNumber<double>(text), std::nullopt) << text;
    }
    EXPECT_EQ(ParseNumber<uint32_t>("-1"), std::nullopt);
    EXPECT_EQ(ParseBool("1"), std::nullopt);
}

} // namespace
} // namespace platform
