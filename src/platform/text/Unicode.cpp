#include "platform/text/Unicode.h"

#include <cstdint>

namespace platform {
namespace {

// Small letters at every `step`-th place from `first` to `last`, each `toCapital` away from its capital.
struct LetterRange {
    char32_t first, last;
    std::int32_t toCapital;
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
    // Greek; the sigma that ends a word comes last, so that its capital turns back into the usual one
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

bool IsSmallLetter(const LetterRange& range, char32_t character) {
    return character >= range.first && character <= range.last && (character - range.first) % range.step == 0;
}

} // namespace

char32_t ToUpper(char32_t character) {
    for (const LetterRange& range : Letters) {
        if (IsSmallLetter(range, character)) return character + range.toCapital;
    }
    return character;
}

char32_t ToLower(char32_t character) {
    for (const LetterRange& range : Letters) {
        const char32_t small = character - range.toCapital;
        if (IsSmallLetter(range, small)) return small;
    }
    return character;
}

} // namespace platform
