#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Zephrun {

// Enciphers texts and bytes with AES-256. The cipher uses the first 32 bytes of the key, and pads a shorter
// one with spaces. Equal blocks give equal cipher text, so it hides little.
class ZNCryptionUtility {
public:
    // The cipher text is in Base64.
    static std::string Encrypt(std::string_view str, std::string_view key);
    static std::vector<std::byte> Encrypt(std::span<const std::byte> bytes, std::string_view key);

    // These return nullopt for damaged data and, almost always, for a wrong key.
    static std::optional<std::string> Decrypt(std::string_view str, std::string_view key);
    static std::optional<std::vector<std::byte>> Decrypt(std::span<const std::byte> bytes,
                                                         std::string_view key);
};

} // namespace Zephrun
