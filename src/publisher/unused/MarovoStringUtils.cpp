/*
 * Cuts UTF-8 texts at delimiters outside quotes, and converts quoted, escaped and counted texts.
 * Split takes the delimiters' positions from MakeDelimiterPositionList and copies the pieces
 * between them; the parsers for quoted lists and for counts build on Split. Delimiters and quotes
 * are compared as whole code points, while positions are byte indexes.
 */
#include "publisher/unused/MarovoStringUtils.h"

#include "core/text/StringExtensions.h"
#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"
#include "publisher/unused/Assert.h"

namespace Zephrun {
namespace {

std::u32string CodePoints(std::string_view text) {
    std::u32string characters;
    // NextCodePoint moves `at` behind the character it reads, which drives the loop.
    for (std::size_t at = 0; at < text.size();) characters.push_back(platform::NextCodePoint(text, at));
    return characters;
}

} // namespace

MarovoStringUtils::List MarovoStringUtils::Split(Text s, std::string_view delimiters, bool trimTokens,
                                                 bool ignoreEmptyTokens, std::string_view quoteChars) {
    if (!s) return {};
    if (delimiters.empty()) return {std::string(*s)};
    std::vector<std::size_t> ends;
    MakeDelimiterPositionList(*s, delimiters, quoteChars, ends);
    // The end of the text counts as a last delimiter, so the piece behind the final real one is
    // added too. For "a,b" the ends are 1 and 3.
    ends.push_back(s->size());

    List pieces;
    std::size_t start = 0;
    for (const std::size_t end : ends) {
        std::string_view piece = s->substr(start, end - start);
        if (trimTokens) piece = StringExtensions::Trim(piece);
        // The test comes after trimming, so a piece of spaces counts as empty when trimTokens is
        // set.
        if (!piece.empty() || !ignoreEmptyTokens) pieces.emplace_back(piece);
        start = end;
        // A delimiter can take several bytes. In "a,b" the start moves from 1 to 2.
        if (start < s->size()) platform::NextCodePoint(*s, start); // behind the delimiter
    }
    return pieces;
}

// With the quote characters "()", the text "(a(b,c),d),e" adds only position 10: the depth is 2 at
// the first comma, 1 at the second and 0 at the third. A quote that is never closed hides all
// delimiters behind it.
std::size_t MarovoStringUtils::MakeDelimiterPositionList(std::string_view s, std::string_view delimiters,
                                                         std::string_view quoteChars,
                                                         std::vector<std::size_t>& positions) {
    const std::u32string ends = CodePoints(delimiters);
    const std::u32string quotes = CodePoints(quoteChars);
    Assert::IsTrue(quotes.size() % 2 == 0, "the number of quote characters must be even");

    const std::size_t oldCount = positions.size();
    int depth = 0; // of quotes inside quotes
    // The index in `quotes` of the open quote's first character. It must outlive the iteration,
    // because until the depth is back at 0 only this pair is looked at.
    std::size_t pair = 0;
    for (std::size_t at = 0; at < s.size();) {
        const std::size_t position = at;
        const char32_t character = platform::NextCodePoint(s, at);
        if (depth > 0) {
            // The closing character comes first, because it can be the same as the opening one.
            if (character == quotes[pair + 1])
                --depth;
            else if (character == quotes[pair])
                ++depth;
        } else if (ends.find(character) != ends.npos) {
            // Delimiters are tested before quotes, so a character that is in both lists cannot
            // open a quote.
            positions.push_back(position);
        } else {
            // Steps of two visit only the opening characters, so a closing one outside quotes is
            // plain text.
            for (pair = 0; pair < quotes.size() && quotes[pair] != character;) pair += 2;
            if (pair < quotes.size()) depth = 1;
        }
    }
    return positions.size() - oldCount;
}

MarovoStringUtils::List MarovoStringUtils::QuoteDelimitedListToStringList(std::string_view s,
                                                                          std::string_view quoteChar,
                                                                          std::string_view delimiter,
                                                                          bool trim) {
    if (!HasText(s)) return {};
    // The quote character is doubled because it both opens and closes. Empty pieces are kept, so
    // there is at least one piece and back() is valid.
    List pieces = Split(s, delimiter, false, false, platform::Format("{0}{0}", quoteChar));
    // This happens before trimming: "a," gives one piece, but "a, " with trim gives "a" and an
    // empty one.
    if (pieces.back().empty()) pieces.pop_back();
    if (!trim) return pieces;
    for (std::string& piece : pieces) piece = std::string(StringExtensions::Trim(piece));
    return pieces;
}

bool MarovoStringUtils::HasText(std::string_view s) { return !StringExtensions::IsBlank(s); }

std::string MarovoStringUtils::StripFirstAndLastCharacter(std::string_view text) {
    std::size_t second = 0, last = 0;
    for (std::size_t at = 0; at < text.size();) {
        last = at;
        platform::NextCodePoint(text, at);
        if (second == 0) second = at;
    }
    // `second` is where the second character begins and `last` where the last one does. "(é)" has
    // them at 1 and 3, which leaves the two bytes of "é". One or two characters leave nothing.
    return last > second ? std::string(text.substr(second, last - second)) : std::string();
}

std::optional<std::string> MarovoStringUtils::ConvertEscapedCharacters(Text s) {
    if (!s) return {};
    // The two strings run in parallel: the index of a code is the index of its character.
    constexpr std::string_view codes = "trn\\", characters = "\t\r\n\\";
    std::string converted;
    for (std::size_t at = 0; at < s->size(); ++at) {
        const bool isEscape = (*s)[at] == '\\' && at + 1 < s->size();
        const std::size_t code = isEscape ? codes.find((*s)[at + 1]) : codes.npos;
        converted.push_back(code == codes.npos ? (*s)[at] : characters[code]);
        // Skipping the code keeps an escaped backslash from starting another escape: two
        // backslashes and an "n" become one backslash and an "n", not a line break.
        if (code != codes.npos) ++at;
    }
    return converted;
}

std::string MarovoStringUtils::UnQuote(std::string_view value) {
    std::string text(StringExtensions::Trim(value));
    if (text.starts_with('"') && text.ends_with('"')) text = StripFirstAndLastCharacter(text);
    constexpr std::string_view doubled = "\"\"";
    // Searching on from at + 1 steps over the quote that stays, so four quotes in a row become two
    // and not one.
    for (std::size_t at = text.find(doubled); at != text.npos; at = text.find(doubled, at + 1))
        text.erase(at, 1);
    // The result has a value because the argument has one. Trimming again also removes whitespace
    // that stood just inside the quotes.
    return std::string(StringExtensions::Trim(*ConvertEscapedCharacters(text)));
}

std::string MarovoStringUtils::CombineStringWithCount(std::string_view value, int32_t count) {
    Assert::IsTrue(count >= 1, "count must be >= 1");
    // TryParsingCombinedStringWithCount splits at "=", so a value with one could not be read back.
    Assert::IsTrue(value.find('=') == value.npos, "value must not contain '='");
    return count == 1 ? std::string(value) : platform::Format("{0}={1}", value, count);
}

bool MarovoStringUtils::TryParsingCombinedStringWithCount(std::string_view combined, std::string& value,
                                                          int32_t& count) {
    const List parts = Split(combined, "=", false, false);
    std::optional<int32_t> number;
    if (parts.size() > 1)
        number = platform::ParseNumber<int32_t>(parts[1]);
    else if (HasText(combined))
        number = 1;
    // Split keeps empty pieces here, so parts[0] exists even for an empty text. The value is set
    // on failure too: "ring=x" gives "ring", the count 0 and false.
    value = parts[0];
    count = number.value_or(0);
    return number.has_value();
}

} // namespace Zephrun
