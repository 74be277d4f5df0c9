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
class AesEcb {
public:
    // The key has 16 bytes for AES-128 or 32 for AES-256. Throws an InvalidArgumentError for another size.
    explicit AesEcb(std::string_view key);

    std::string Encrypt(std::string_view plain) const;
    // Returns nullopt for an incomplete block or wrong padding.
    std::optional<std::string> Decrypt(std::string_view cipher) const;

private:
    std::string m_key;
};

} // namespace platform
