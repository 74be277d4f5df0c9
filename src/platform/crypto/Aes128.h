#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

// AES-128 in CBC mode with zero padding. Decryption does not strip the padding, because it cannot be
// distinguished from zero bytes in the plain text.
class Aes128 {
public:
    static constexpr std::size_t BlockSize = 16;

    // Throws an InvalidArgumentError unless both have 16 bytes.
    Aes128(std::string_view key, std::string_view initialisationVector);

    std::string Encrypt(std::string_view plain) const;
    // Encrypts the end of the text in place, from `start` on.
    void EncryptFrom(std::size_t start, std::string& text) const;
    // Returns nullopt unless the cipher text is a whole number of blocks.
    std::optional<std::string> Decrypt(std::string_view cipher) const;

private:
    std::string m_key;
    std::string m_iv;
};

// AES in ECB mode with PKCS7 padding, for formats that demand it. Equal blocks give equal cipher text, so it
// hides little.
template <std::size_t Size>
class AesEcb {
public:
    static constexpr std::size_t KeySize = Size;

    // Throws an InvalidArgumentError unless the key has this size.
    explicit AesEcb(std::string_view key);

    std::string Encrypt(std::string_view plain) const;
    // Returns nullopt for an incomplete block or wrong padding.
    std::optional<std::string> Decrypt(std::string_view cipher) const;

private:
    std::string m_key;
};
using Aes128Ecb = AesEcb<16>;
using Aes256Ecb = AesEcb<32>;

} // namespace platform
