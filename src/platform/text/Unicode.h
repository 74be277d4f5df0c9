#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Helpers for counting, case-folding and hashing the characters of UTF-8 strings. They ignore the locale.
namespace platform {

// Decodes the code point at `position` and advances past it. An invalid byte decodes as U+FFFD.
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

// Calls `visit(char16_t)` for each UTF-16 code unit of the character.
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
std::string FromUtf16(std::u16string_view units); // an unpaired surrogate becomes U+FFFD
std::size_t CountUtf16Units(std::string_view text);

// These convert Latin, Greek, Cyrillic and Armenian letters, and leave other characters unchanged.
char32_t ToUpper(char32_t character);
char32_t ToLower(char32_t character);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// Removes leading and trailing whitespace.
std::string_view Trim(std::string_view text);

} // namespace platform
