/*
 * Works on bytes, not characters, so a two-byte UTF-8 letter comes out as two %XX groups.
 */
#include "platform/text/PercentEncoding.h"

namespace platform {

std::string PercentEncode(std::string_view text, std::string_view plainPunctuation) {
    constexpr std::string_view plain = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    constexpr std::string_view digits = plain.substr(0, 16);
    std::string encoded;
    for (const char character : text) {
        if (plain.find(character) != plain.npos ||
            plainPunctuation.find(character) != plainPunctuation.npos) {
            encoded.push_back(character);
        } else {
            // The cast keeps bytes from 0x80 up from becoming negative indexes: 0xE9 gives the
            // digits 14 and 9, so %E9.
            const auto byte = static_cast<unsigned char>(character);
            encoded.append({'%', digits[byte >> 4], digits[byte & 15]});
        }
    }
    return encoded;
}

} // namespace platform
