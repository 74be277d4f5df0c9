/*
 * Translates between plain characters and the escapes of JSON strings, one function for writing
 * and two for reading.
 */
#include "platform/json/JsonText.h"

#include "platform/text/Format.h"
#include "platform/text/Unicode.h"

#include <charconv>

namespace platform {
namespace {

// Paired by index with Characters: the letter n and the newline are both at index 5. Change them
// together.
constexpr std::string_view EscapeLetters = "\"\\/bfnrt";
constexpr std::string_view Characters = "\"\\/\b\f\n\r\t";

} // namespace

void AppendQuoted(std::string& text, std::string_view plain) {
    text.push_back('"');
    std::size_t written = 0;
    for (std::size_t i = 0; i < plain.size(); ++i) {
        // Unsigned, so that UTF-8 bytes above 127 do not compare as control characters.
        const unsigned char character = plain[i];
        // Plain characters are skipped here and copied as one run at the next escape or at the
        // end.
        if (character >= ' ' && character != '"' && character != '\\') continue;
        text.append(plain.substr(written, i - written));
        written = i + 1;
        const std::size_t escape = Characters.find(plain[i]);
        if (escape != std::string_view::npos)
            text.append({'\\', EscapeLetters[escape]});
        else
            text.append("\\u").append(ToText(int(character), "x4"));
    }
    text.append(plain.substr(written)).push_back('"');
}

std::optional<bool> TakeUnicodeEscapes(std::string_view& text, std::string& into) {
    std::u16string units;
    while (text.starts_with("\\u")) {
        uint16_t unit = 0;
        const std::string_view digits = text.substr(2, 4);
        const char* const end = digits.data() + digits.size();
        // from_chars stops at the first character that is not a hex digit, so all four are valid
        // only if it reaches the end.
        if (digits.size() < 4 || std::from_chars(digits.data(), end, unit, 16).ptr != end) return {};
        units.push_back(unit);
        text.remove_prefix(6);
    }
    // Converted after the loop, so a malformed escape leaves `into` unchanged.
    into.append(FromUtf16(units));
    return !units.empty();
}

std::optional<char> CharacterOfEscape(char letter) {
    const std::size_t index = EscapeLetters.find(letter);
    return index == std::string_view::npos ? std::nullopt : std::optional(Characters[index]);
}

} // namespace platform
