/*
 * Copies the plain characters and writes each other byte as a percent sign and two hexadecimal
 * digits.
 */
#include "platform/net/PercentEncoding.h"

namespace platform {

std::string PercentEncode(std::string_view text) {
    constexpr std::string_view plain = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz-._~";
    // The table must begin with the sixteen hexadecimal digits.
    constexpr std::string_view digits = plain.substr(0, 16);
    std::string encoded;
    for (const char character : text) {
        if (plain.find(character) != plain.npos) {
            encoded.push_back(character);
        } else {
            // Unsigned, so that the shift cannot give a negative index: 0xE9 becomes "%E9".
            const auto byte = static_cast<unsigned char>(character);
            encoded.append({'%', digits[byte >> 4], digits[byte & 15]});
        }
    }
    return encoded;
}

} // namespace platform
