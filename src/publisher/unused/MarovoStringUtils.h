#pragma once

#include "platform/text/Format.h"

#include <optional>
#include <utility>
#include <vector>

namespace Zephrun {

// Splits, joins and quotes texts in UTF-8.
class MarovoStringUtils {
public:
    using Text = std::optional<std::string_view>;
    using List = std::vector<std::string>;

    static inline const List EmptyStrings;

    // --- From a text to a list ---

    // Each character of `delimiters` ends a piece, except inside quotes, which stay in the pieces.
    // `quoteChars` has pairs of an opening and a closing character. Without delimiters, the text is the only
    // piece.
    static List Split(Text s, std::string_view delimiters, bool trimTokens, bool ignoreEmptyTokens,
                      std::string_view quoteChars = {});
    // Adds the index of each byte at which such a delimiter begins, and returns how many there are.
    static std::size_t MakeDelimiterPositionList(std::string_view s, std::string_view delimiters,
                                                 std::string_view quoteChars,
                                                 std::vector<std::size_t>& positions);
    // Commas inside double quotes do not count.
    static List CommaDelimitedListToStringList(Text s) { return Split(s, ",", false, false, "\"\""); }
    static List DelimitedListToStringList(Text input, std::string_view delimiter) {
        return Split(input, delimiter, false, false);
    }
    // Unlike Split, this returns no empty piece after a delimiter that ends the text.
    static List QuoteDelimitedListToStringList(std::string_view s, std::string_view quoteChar,
                                               std::string_view delimiter, bool trim);

    // --- From a list to a text. Null gives "null", and an element without a value nothing. ---

    static std::string CollectionToDelimitedString(const auto* collection, std::string_view delimiter);
    static std::string CollectionToCommaDelimitedString(const auto* collection) {
        return CollectionToDelimitedString(collection, ",");
    }
    static std::string ArrayToDelimitedString(const auto* array, std::string_view delimiter) {
        return CollectionToDelimitedString(array, delimiter);
    }
    static std::string ArrayToCommaDelimitedString(const auto* array) {
        return CollectionToDelimitedString(array, ",");
    }

    // --- Checks ---

    static bool HasLength(std::string_view s) { return !s.empty(); }
    // False if there is only whitespace.
    static bool HasText(std::string_view s);
    static bool IsNullOrEmpty(std::string_view s) { return !HasText(s); }
    static std::optional<std::string> GetTextOrNull(std::string_view s) {
        return HasText(s) ? std::optional<std::string>(s) : std::nullopt;
    }

    // --- Quotes and escapes ---

    static std::string StripFirstAndLastCharacter(std::string_view text);
    static std::string Surround(const platform::FormatArgument& fix, const platform::FormatArgument& target) {
        return Surround(fix, target, fix);
    }
    static std::string Surround(const platform::FormatArgument& prefix,
                                const platform::FormatArgument& target,
                                const platform::FormatArgument& suffix) {
        return platform::Format("{0}{1}{2}", prefix, target, suffix);
    }
    // Converts \t, \r, \n and \\. Any other backslash stays.
    static std::optional<std::string> ConvertEscapedCharacters(Text s);
    // Removes the surrounding double quotes and whitespace, and converts what was doubled or escaped inside.
    static std::string UnQuote(std::string_view value);

    // --- A text with a count, such as "ring=3". A count of 1 is left out. ---

    // Throws an InvalidArgumentError if the count is below 1 or the value contains "=".
    static std::string CombineStringWithCount(std::string_view value, int32_t count);
    // Returns false and the count 0 if there is no text, or if the count is not a number.
    static bool TryParsingCombinedStringWithCount(std::string_view combined, std::string& value,
                                                  int32_t& count);

    // --- From a number to a text that reads back to the same value ---

    static std::string ToUniString(bool value) { return value ? "true" : "false"; }
    template <class T>
    requires std::is_arithmetic_v<T>
    static std::string ToUniString(T value) { return platform::ToText(value, "R"); }

private:
    static std::string ElementText(const platform::FormatArgument& element) { return ToText(element); }
    template <class T>
    static std::string ElementText(const std::optional<T>& element) {
        return element ? ElementText(*element) : std::string();
    }
};

std::string MarovoStringUtils::CollectionToDelimitedString(const auto* collection,
                                                           std::string_view delimiter) {
    if (!collection) return "null";
    std::string text;
    bool isFirst = true;
    for (const auto& element : *collection) {
        if (!std::exchange(isFirst, false)) text.append(delimiter);
        text.append(ElementText(element));
    }
    return text;
}

} // namespace Zephrun
