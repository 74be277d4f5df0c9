#include "platform/crypto/Aes128.h"

#include "platform/Errors.h"

#include <openssl/evp.h>

namespace platform {
namespace {

const unsigned char* AsUnsigned(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

// `output` needs room for one more block than the input, or may be the input if there is no padding. Returns
// the length of the output, or nullopt if the last block's padding is wrong.
std::optional<std::size_t> Transform(const EVP_CIPHER* cipher, std::string_view key, const std::string* iv,
                                     std::string_view bytes, char* outputText, bool encrypt,
                                     bool hasPadding) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    auto* const output = reinterpret_cast<unsigned char*>(outputText);
    int length = 0;
    const bool succeeded =
        context &&
        EVP_CipherInit_ex(context.get(), cipher, nullptr, AsUnsigned(key), iv ? AsUnsigned(*iv) : nullptr,
                          encrypt) &&
        EVP_CIPHER_CTX_set_padding(context.get(), hasPadding) &&
        EVP_CipherUpdate(context.get(), output, &length, AsUnsigned(bytes), static_cast<int>(bytes.size()));
    if (!succeeded) throw InvalidOperationError("OpenSSL offers no AES");
    int lastLength = 0;
    if (!EVP_CipherFinal_ex(context.get(), output + length, &lastLength)) return {};
    return length + lastLength;
}

std::optional<std::string> Transform(const EVP_CIPHER* cipher, std::string_view key, const std::string* iv,
                                     std::string_view bytes, bool encrypt, bool hasPadding) {
    std::string result(bytes.size() + Aes128::BlockSize, '\0');
    const auto length = Transform(cipher, key, iv, bytes, result.data(), encrypt, hasPadding);
    if (!length) return {};
    result.resize(*length);
    return result;
}

void CheckSize(std::string_view bytes, const char* name) {
    if (bytes.size() != Aes128::BlockSize)
        throw InvalidArgumentError(std::string("AES-128 needs ") + name + " of 16 bytes");
}

const EVP_CIPHER* EcbCipher(std::string_view key) {
    return key.size() == 16 ? EVP_aes_128_ecb() : EVP_aes_256_ecb();
}

} // namespace

Aes128::Aes128(std::string_view key, std::string_view initialisationVector)
    : m_key(key), m_iv(initialisationVector) {
    CheckSize(m_key, "a key");
    CheckSize(m_iv, "an initialisation vector");
}

std::string Aes128::Encrypt(std::string_view plain) const {
    std::string text(plain);
    EncryptFrom(0, text);
    return text;
}

void Aes128::EncryptFrom(std::size_t start, std::string& text) const {
    const std::size_t size = text.size() - start;
    text.resize(start + (size + BlockSize - 1) / BlockSize * BlockSize, '\0');
    Transform(EVP_aes_128_cbc(), m_key, &m_iv, std::string_view(text).substr(start), text.data() + start,
              true, false);
}

std::optional<std::string> Aes128::Decrypt(std::string_view cipher) const {
    if (cipher.size() % BlockSize != 0) return {};
    return Transform(EVP_aes_128_cbc(), m_key, &m_iv, cipher, false, false);
}

AesEcb::AesEcb(std::string_view key) : m_key(key) {
    if (m_key.size() != 16 && m_key.size() != 32)
        throw InvalidArgumentError("AES needs a key of 16 or 32 bytes");
}

std::string AesEcb::Encrypt(std::string_view plain) const {
    return *Transform(EcbCipher(m_key), m_key, nullptr, plain, true, true);
}

std::optional<std::string> AesEcb::Decrypt(std::string_view cipher) const {
    return Transform(EcbCipher(m_key), m_key, nullptr, cipher, false, true);
}

} // namespace platform
