#pragma once

#include "platform/crypto/Aes128.h"

#include <cstdint>

namespace Zephrun {

// What all save files have in common: the length of the enciphered text as a little-endian number of 32 bits,
// and that text.
class SaveCipher {
public:
    // A pass phrase of 10 bytes at least; otherwise an InvalidArgumentError.
    explicit SaveCipher(std::string_view passPhrase);

    std::string Encrypt(std::string_view text) const;
    // None when the bytes are damaged. What stands behind the text does not count.
    std::optional<std::string> Decrypt(std::string_view bytes) const;

private:
    platform::Aes128 m_cipher;
};

} // namespace Zephrun
