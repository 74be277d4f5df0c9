#pragma once

#include "platform/crypto/Aes128.h"

#include <cstdint>

namespace Zephrun {

// Encrypts and decrypts the part that all save files share: the length of the cipher text (signed, 32 bits,
// little-endian), followed by the cipher text.
class SaveCipher {
public:
    static constexpr std::size_t LengthSize = 4;

    static constexpr std::size_t ShortestPassPhrase = 10; // in bytes

    // Throws an InvalidArgumentError if the pass phrase is shorter.
    explicit SaveCipher(std::string_view passPhrase);

    std::string Encrypt(std::string_view text) const;
    // The same in place, for large texts. From `start` on, `bytes` has room for the length, and then the
    // text.
    void EncryptFrom(std::size_t start, std::string& bytes) const;
    // Returns nullopt if the length is missing or negative, or the cipher text is not a whole number of
    // blocks. `tail` receives the bytes after the cipher text.
    std::optional<std::string> Decrypt(std::string_view bytes, std::string_view* tail = nullptr) const;

private:
    platform::Aes128 m_cipher;
};

} // namespace Zephrun
