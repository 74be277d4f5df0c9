/*
 * Converts text between UTF-8, UTF-16 and single code points, and changes letter case through one
 * table of ranges. The loops over UTF-8 rely on NextCodePoint to advance the position, even past
 * an invalid byte, which then continues as U+FFFD. A converted string can therefore be longer than
 * its source.
 */
#include "platform/text/Unicode.h"

#include <cstdint>

namespace platform {
namespace {

// Every `step`-th code point from `first` to `last` is a lower-case letter; adding `toUpper`
// gives its upper case.
struct LetterRange {
    char32_t first, last;
    std::int32_t toUpper;
    // Step 2 suits blocks where capitals and small letters alternate: 0x101 matches, 0x102 does
    // not.
    char32_t step = 1;
};

constexpr LetterRange Letters[] = {
    // Latin
    {0x61, 0x7A, -32},
    {0xE0, 0xF6, -32},
    {0xF8, 0xFE, -32},
    {0xFF, 0xFF, 121},
    {0x101, 0x12F, -1, 2},
    {0x133, 0x137, -1, 2},
    {0x13A, 0x148, -1, 2},
    {0x14B, 0x177, -1, 2},
    {0x17A, 0x17E, -1, 2},
    {0x1E01, 0x1E95, -1, 2},
    {0x1EA1, 0x1EFF, -1, 2},
    {0xFF41, 0xFF5A, -32},
    // Greek; the final sigma is last, so that ToLower maps a capital sigma to the ordinary one
    {0x3AC, 0x3AC, -38},
    {0x3AD, 0x3AF, -37},
    {0x3B1, 0x3C1, -32},
    {0x3C3, 0x3CB, -32},
    {0x3CC, 0x3CC, -64},
    {0x3CD, 0x3CE, -63},
    {0x3C2, 0x3C2, -31},
    // Cyrillic
    {0x430, 0x44F, -32},
    {0x450, 0x45F, -80},
    {0x461, 0x481, -1, 2},
    {0x48B, 0x4BF, -1, 2},
    {0x4C2, 0x4CE, -1, 2},
    {0x4CF, 0x4CF, -15},
    {0x4D1, 0x52F, -1, 2},
    // Armenian
    {0x561, 0x586, -48},
};

bool IsLowerCase(const LetterRange& range, char32_t character) {
    // The bounds come first because the subtraction is unsigned and would wrap for a character
    // below `first`.
    return character >= range.first && character <= range.last && (character - range.first) % range.step == 0;
}

std::string Map(std::string_view text, char32_t (*change)(char32_t)) {
    std::string result;
    result.reserve(text.size());
    for (std::size_t position = 0; position < text.size();) {
        AppendCodePoint(result, change(NextCodePoint(text, position)));
    }
    return result;
}

} // namespace

char32_t ToUpper(char32_t character) {
    for (const LetterRange& range : Letters) {
        // The sum wraps modulo 2^32, so a negative offset works: 0x61 - 32 = 0x41.
        if (IsLowerCase(range, character)) return character + range.toUpper;
    }
    return character;
}

char32_t ToLower(char32_t character) {
    for (const LetterRange& range : Letters) {
        // Undoes the offset and asks whether the result is a small letter of this range: 0x41
        // gives 0x61, which matches. The first matching range wins, so the table's order matters.
        const char32_t lower = character - range.toUpper;
        if (IsLowerCase(range, lower)) return lower;
    }
    return character;
}

// Map's parameter type selects the char32_t overload, so these two functions do not call
// themselves.
std::string ToUpper(std::string_view text) { return Map(text, ToUpper); }
std::string ToLower(std::string_view text) { return Map(text, ToLower); }

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    std::size_t inA = 0;
    std::size_t inB = 0;
    while (inA < a.size() && inB < b.size()) {
        // Upper case makes both small sigmas equal, as 0x3C2 - 31 and 0x3C3 - 32 are both 0x3A3.
        // The positions advance separately because equal characters may differ in length: an
        // invalid byte matches a three-byte U+FFFD.
        if (ToUpper(NextCodePoint(a, inA)) != ToUpper(NextCodePoint(b, inB))) return false;
    }
    // Both texts must be used up, or a prefix would equal the longer text.
    return inA == a.size() && inB == b.size();
}

void AppendCodePoint(std::string& text, char32_t codePoint) {
    const std::size_t following = codePoint < 0x80 ? 0 : codePoint < 0x800 ? 1 : codePoint < 0x10000 ? 2 : 3;
    constexpr unsigned char leads[] = {0, 0xC0, 0xE0, 0xF0};
    // The lead byte holds the length mark and the highest bits. U+00E9 has one following byte:
    // 0xC0 | 3 gives 0xC3, then 0x80 | 0x29 gives 0xA9.
    text.push_back(static_cast<char>(leads[following] | codePoint >> 6 * following));
    for (std::size_t left = following; left > 0; --left) {
        text.push_back(static_cast<char>(0x80 | (codePoint >> 6 * (left - 1) & 0x3F)));
    }
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (std::size_t position = 0; position < text.size();) {
        VisitUtf16Units(NextCodePoint(text, position), [&](char16_t unit) { units.push_back(unit); });
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    const auto isSurrogate = [&](std::size_t index, char32_t first) {
        return index < units.size() && units[index] >= first && units[index] < first + 0x400;
    };
    std::string text;
    text.reserve(units.size());
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t codePoint = units[i];
        if (isSurrogate(i, 0xD800) && isSurrogate(i + 1, 0xDC00)) {
            // Each half carries 10 bits, and `++i` consumes the second one: 0xD83D and 0xDE00 give
            // 0x10000 + 0xF400 + 0x200 = 0x1F600.
            codePoint = 0x10000 + ((codePoint & 0x3FF) << 10) + (units[++i] & 0x3FF);
        } else if (isSurrogate(i, 0xD800) || isSurrogate(i, 0xDC00)) {
            codePoint = 0xFFFD;
        }
        AppendCodePoint(text, codePoint);
    }
    return text;
}

std::size_t CountUtf16Units(std::string_view text) {
    std::size_t count = 0;
    for (std::size_t position = 0; position < text.size();) {
        count += NextCodePoint(text, position) < 0x10000 ? 1 : 2;
    }
    return count;
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view whitespace = " \t\n\v\f\r";
    const std::size_t first = text.find_first_not_of(whitespace);
    // Empty or blank text must return here, since substr throws when it starts at npos. Otherwise
    // the result points into the caller's text and must not outlive it.
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(whitespace) - first + 1);
}

} // namespace platform
