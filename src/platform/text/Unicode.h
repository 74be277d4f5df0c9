#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Texts are UTF-8. These serve the rules that count, fold or hash characters; none of them asks the locale.
namespace platform {

// The code point that starts at `position`, which moves behind it. A damaged byte reads as U+FFFD.
constexpr char32_t NextCodePoint(std::string_view text, std::size_t& position) {
    constexpr char32_t Replacement = 0xFFFD;
    constexpr char32_t Smallest[] = {0, 0x80, 0x800, 0x10000};
    auto byte = [&](std::size_t index) { return static_cast<unsigned char>(text[index]); };

    const unsigned char lead = byte(position++);
    if (lead < 0x80) return lead;
    const std::size_t following = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC2 || lead > 0xF4 || text.size() - position < following) return Replacement;

    char32_t codePoint = lead & (0x3F >> following);
    for (std::size_t i = 0; i < following; ++i) {
        if ((byte(position + i) & 0xC0) != 0x80) return Replacement;
        codePoint = codePoint << 6 | (byte(position + i) & 0x3F);
    }
    const bool isSurrogate = codePoint >= 0xD800 && codePoint <= 0xDFFF;
    if (codePoint < Smallest[following] || codePoint > 0x10FFFF || isSurrogate) return Replacement;
    position += following;
    return codePoint;
}

// Calls `visit(char16_t)` with each unit that the character takes in UTF-16.
template <typename Visitor>
constexpr void VisitUtf16Units(char32_t character, Visitor&& visit) {
    if (character < 0x10000) {
        visit(static_cast<char16_t>(character));
    } else {
        visit(static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10)));
        visit(static_cast<char16_t>(0xDC00 + (character & 0x3FF)));
    }
}

void AppendCodePoint(std::string& text, char32_t codePoint);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units); // an unpaired half reads as U+FFFD
std::size_t CountUtf16Units(std::string_view text);

// Letters of the Latin, Greek, Cyrillic and Armenian alphabets; any other character stays as it is.
char32_t ToUpper(char32_t character);
char32_t ToLower(char32_t character);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// Without the blanks at both ends.
std::string_view Trim(std::string_view text);

} // namespace platform
