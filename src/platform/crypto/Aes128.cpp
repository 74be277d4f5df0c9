#include "platform/crypto/Aes128.h"

#include "platform/Errors.h"

#include <openssl/evp.h>

namespace platform {
namespace {

const unsigned char* AsUnsigned(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

} // namespace

Aes128::Aes128(std::string_view key, std::string_view initialisationVector)
    : m_key(key), m_iv(initialisationVector) {
    if (m_key.size() != BlockSize || m_iv.size() != BlockSize) {
        throw InvalidArgumentError("AES-128 needs a key and an initialisation vector of 16 bytes each");
    }
}

std::string Aes128::Encrypt(std::string_view plain) const {
    std::string padded(plain);
    padded.resize((plain.size() + BlockSize - 1) / BlockSize * BlockSize, '\0');
    return Transform(padded, true);
}

std::optional<std::string> Aes128::Decrypt(std::string_view cipher) const {
    if (cipher.size() % BlockSize != 0) return {};
    return Transform(cipher, false);
}

std::string Aes128::Transform(std::string_view blocks, bool encrypt) const {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    std::string result(blocks.size() + BlockSize, '\0');
    int length = 0;
    const bool succeeded = context &&
                           EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, AsUnsigned(m_key),
                                             AsUnsigned(m_iv), encrypt) &&
                           EVP_CIPHER_CTX_set_padding(context.get(), 0) &&
                           EVP_CipherUpdate(context.get(), reinterpret_cast<unsigned char*>(result.data()),
                                            &length, AsUnsigned(blocks), static_cast<int>(blocks.size()));
    if (!succeeded) throw InvalidOperationError("OpenSSL offers no AES-128");
    result.resize(length);
    return result;
}

} // namespace platform
