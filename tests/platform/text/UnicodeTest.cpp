/*
 * Checks decoding of UTF-8, case folding and conversion to and from UTF-16. Decode strings
 * together what NextCodePoint reads, so the first test can compare whole texts. Bad input in
 * either encoding has to come out as U+FFFD.
 */
#include "platform/text/Unicode.h"

namespace platform {
namespace {

std::u32string Decode(std::string_view text) {
    std::u32string characters;
    // The loop has no step of its own: NextCodePoint has to move position on, also past an invalid
    // byte, or this would not end.
    for (std::size_t position = 0; position < text.size();) characters += NextCodePoint(text, position);
    return characters;
}

TEST(Unicode, DecodesEveryLengthAndReplacesInvalidBytes) {
    EXPECT_EQ(Decode("aé风😀"), U"aé风😀");
    struct {
        const char* what;
        std::string_view text;
        std::u32string characters;
    } const invalid[] = {
        {"truncated", "\xE9\xA3", U"\uFFFD\uFFFD"},
        {"truncated before a letter", "\xE9\xA3z", U"\uFFFD\uFFFDz"},
        {"overlong encoding", "\xC0\xAF", U"\uFFFD\uFFFD"},
        {"surrogate", "\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},
        {"beyond the last character", "\xF4\x90\x80\x80", U"\uFFFD\uFFFD\uFFFD\uFFFD"},
    };
    for (const auto& [what, text, characters] : invalid) EXPECT_EQ(Decode(text), characters) << what;
}

TEST(Unicode, FoldsLettersOfSeveralAlphabetsBothWays) {
    const std::u32string small = U"azéÿłőžπςώжѐџұếａ", capital = U"AZÉŸŁŐŽΠΣΏЖЀЏҰẾＡ";
    for (std::size_t i = 0; i < small.size(); ++i) {
        EXPECT_EQ(ToUpper(small[i]), capital[i]) << "character " << i;
        // Both σ and ς have the capital Σ, so ς comes back as σ.
        EXPECT_EQ(ToLower(capital[i]), small[i] == U'ς' ? U'σ' : small[i]) << "character " << i;
    }
    for (char32_t other : U"1÷×风_ß") EXPECT_EQ(ToUpper(other), ToLower(other));
}

TEST(Unicode, ConvertsToAndFromUtf16) {
    const std::string text = "aé风😀";
    EXPECT_EQ(ToUtf16(text), u"aé风😀");
    // One unit each for a, é and 风 and two for 😀 make 5.
    EXPECT_EQ(CountUtf16Units(text), 5u);
    EXPECT_EQ(FromUtf16(ToUtf16(text)), text);

    // A low half without a high one, a high half before a letter and one at the end: each becomes
    // one U+FFFD.
    const char16_t unpaired[] = {0xDE00, 0xD83D, 'z', 0xD83D};
    EXPECT_EQ(FromUtf16({unpaired, 4}), "\uFFFD\uFFFDz\uFFFD");
}

TEST(Unicode, ComparesIgnoringCase) {
    EXPECT_TRUE(EqualsIgnoringCase("Poolé风", "pOOLÉ风"));
    EXPECT_FALSE(EqualsIgnoringCase("Pool", "Pool2"));
    EXPECT_FALSE(EqualsIgnoringCase("Pool2", "Pool"));
}

} // namespace
} // namespace platform
