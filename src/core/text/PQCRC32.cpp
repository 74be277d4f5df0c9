#include "core/text/PQCRC32.h"

#include "platform/text/Unicode.h"

namespace Zephrun {

uint32_t PQCRC32::GenerateNonAscii(std::string_view crcSource, Case stringCase) {
    uint32_t hash = CRCSeed;
    for (std::size_t position = 0; position < crcSource.size();) {
        char32_t character = platform::NextCodePoint(crcSource, position);
        if (stringCase == Case::Upper) character = platform::ToUpper(character);
        if (stringCase == Case::Lower) character = platform::ToLower(character);
        platform::VisitUtf16Units(character,
                                  [&](char16_t unit) { hash = s_table[(hash ^ unit) & 0xFF] ^ hash >> 8; });
    }
    return hash;
}

} // namespace Zephrun
