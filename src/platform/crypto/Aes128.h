#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

// AES with a key of 16 bytes in CBC mode. The last block is filled with zero bytes; reading leaves them in
// place, since nothing tells them from the text's own.
class Aes128 {
public:
    static constexpr std::size_t BlockSize = 16;

    // Both have 16 bytes; otherwise an InvalidArgumentError.
    Aes128(std::string_view key, std::string_view initialisationVector);

    std::string Encrypt(std::string_view plain) const;
    // None unless the bytes are whole blocks.
    std::optional<std::string> Decrypt(std::string_view cipher) const;

private:
    std::string Run(std::string_view blocks, bool encrypt) const;

    std::string m_key;
    std::string m_vector;
};

} // namespace platform
