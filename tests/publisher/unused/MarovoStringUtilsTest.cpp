#include "publisher/unused/MarovoStringUtils.h"

#include "platform/Errors.h"

#include <gtest/gtest.h>

namespace {

using Zephrun::MarovoStringUtils;
using List = MarovoStringUtils::List;

TEST(PublisherStrings, SplitAtDelimitersOutsideQuotes) {
    const struct {
        MarovoStringUtils::Text Text;
        std::string_view Delimiters;
        bool Trims, IgnoresEmpty;
        std::string_view Quotes;
        List Pieces;
    } cases[] = {
        {{}, ",", false, false, "", {}},
        {"", ",", false, false, "", {""}},
        {"", ",", false, true, "", {}},
        {" a,b", "", true, false, "x", {" a,b"}},
        {"a,b;", ",;", false, false, "", {"a", "b", ""}},
        {"a,b,", ",", false, true, "", {"a", "b"}},
        {" a ,\u3000,b", ",", true, false, "", {"a", "", "b"}},
        {" a ,\u3000,b", ",", true, true, "", {"a", "b"}},
        {"跑，跳，滚", "，", false, false, "", {"跑", "跳", "滚"}},
        {"a,(b,(c,d),e),f", ",", false, false, "()", {"a", "(b,(c,d),e)", "f"}},
        {"a,\"b,(c\",d)", ",", false, false, "()\"\"", {"a", "\"b,(c\"", "d)"}},
        {"a,\"b,c", ",", false, false, "\"\"", {"a", "\"b,c"}},
    };
    for (const auto& [text, delimiters, trims, ignoresEmpty, quotes, pieces] : cases)
        EXPECT_EQ(MarovoStringUtils::Split(text, delimiters, trims, ignoresEmpty, quotes), pieces)
            << text.value_or("no text");
    EXPECT_THROW(MarovoStringUtils::Split("a", ",", false, false, "\""), platform::InvalidArgumentError);
    EXPECT_EQ(MarovoStringUtils::CommaDelimitedListToStringList("a,\"b,c\",d"), (List{"a", "\"b,c\"", "d"}));
}

TEST(PublisherStrings, AQuotedListHasNoPieceAfterItsLastDelimiter) {
    const std::tuple<const char*, bool, List> cases[] = {
        {" ", false, {}},         {"a,,b,", false, {"a", "", "b"}},   {"a, ", false, {"a", " "}},
        {"a, ", true, {"a", ""}}, {"'a,b', c", true, {"'a,b'", "c"}}, {"a,'b,", false, {"a", "'b,"}}};
    for (const auto& [text, trims, pieces] : cases)
        EXPECT_EQ(MarovoStringUtils::QuoteDelimitedListToStringList(text, "'", ",", trims), pieces) << text;
}

TEST(PublisherStrings, JoinListsWithMissingElements) {
    const std::vector<std::optional<std::string>> names{"a", {}, "b"};
    const std::array numbers{1.5f, 2.0f};
    EXPECT_EQ(MarovoStringUtils::CollectionToCommaDelimitedString(&names), "a,,b");
    EXPECT_EQ(MarovoStringUtils::ArrayToDelimitedString(&numbers, "; "), "1.5; 2");
    const List* const none = nullptr;
    EXPECT_EQ(MarovoStringUtils::ArrayToCommaDelimitedString(none), "null");
}

TEST(PublisherStrings, LoseTheirQuotesAndEscapes) {
    const std::pair<const char*, const char*> cases[] = {{" \t", ""},
                                                         {"\"", ""},
                                                         {"\"\"", ""},
                                                         {" \"say \"\"go\"\"\" ", "say \"go\""},
                                                         {R"("a\tb\\n\q\")", "a\tb\\n\\q\\"},
                                                         {"\"a", "\"a"},
                                                         {"\" 跑 \"", "跑"}};
    for (const auto& [quoted, text] : cases) EXPECT_EQ(MarovoStringUtils::UnQuote(quoted), text) << quoted;
}

TEST(PublisherStrings, CombineWithACount) {
    EXPECT_EQ(MarovoStringUtils::CombineStringWithCount("ring", 1), "ring");
    EXPECT_EQ(MarovoStringUtils::CombineStringWithCount("ring", 3), "ring=3");
    EXPECT_THROW(MarovoStringUtils::CombineStringWithCount("ring", 0), platform::InvalidArgumentError);
    EXPECT_THROW(MarovoStringUtils::CombineStringWithCount("a=b", 1), platform::InvalidArgumentError);

    const std::tuple<const char*, const char*, int32_t, bool> cases[] = {
        {"ring", "ring", 1, true},    {"ring=3", "ring", 3, true}, {"ring=3=4", "ring", 3, true},
        {"ring=x", "ring", 0, false}, {"ring=", "ring", 0, false}, {"", "", 0, false}};
    for (const auto& [combined, expectedValue, expectedCount, isValid] : cases) {
        std::string value = "old";
        int32_t count = -1;
        EXPECT_EQ(MarovoStringUtils::TryParsingCombinedStringWithCount(combined, value, count), isValid);
        EXPECT_EQ(std::pair(value, count), std::pair(std::string(expectedValue), expectedCount)) << combined;
    }
}

TEST(PublisherStrings, ConvertNumbersSoThatTheyReadBack) {
    EXPECT_EQ(MarovoStringUtils::ToUniString(true), "true");
    EXPECT_EQ(MarovoStringUtils::ToUniString(int16_t{-7}), "-7");
    EXPECT_EQ(MarovoStringUtils::ToUniString(INT64_MIN), "-9223372036854775808");
    EXPECT_EQ(MarovoStringUtils::ToUniString(0.1f), "0.1");
    EXPECT_EQ(MarovoStringUtils::ToUniString(0.1 + 0.2), "0.30000000000000004");
    EXPECT_EQ(MarovoStringUtils::Surround("<", 1.5f, ">"), "<1.5>");
}

} // namespace
