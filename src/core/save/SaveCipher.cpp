#include "core/save/SaveCipher.h"

#include "core/Platform.h"
#include "platform/Errors.h"
#include "platform/crypto/Base64.h"
#include "platform/files/SettingsFile.h"

namespace Zephrun {

namespace {

constexpr std::size_t lengthSize = 4;

std::string EncryptionKey(std::string_view passPhrase) {
    const std::string key = ToBase64(passPhrase).substr(0, Aes128::BlockSize);
    if (key.size() < Aes128::BlockSize) throw InvalidArgumentError("The save's pass phrase is too short");
    return key;
}

} // namespace

SaveCipher::SaveCipher(std::string_view passPhrase)
    : m_cipher(EncryptionKey(passPhrase), SettingsFile::Get("save.initialisationVector")) {}

std::string SaveCipher::Encrypt(std::string_view text) const {
    const std::string cipherText = m_cipher.Encrypt(text);
    std::string bytes;
    bytes.reserve(lengthSize + cipherText.size());
    for (std::size_t i = 0; i < lengthSize; ++i)
        bytes.push_back(static_cast<char>(cipherText.size() >> 8 * i));
    return bytes.append(cipherText);
}

std::optional<std::string> SaveCipher::Decrypt(std::string_view bytes, std::string_view* tail) const {
    if (bytes.size() < lengthSize) return {};
    uint32_t size = 0;
    for (std::size_t i = 0; i < lengthSize; ++i)
        size |= static_cast<uint32_t>(static_cast<uint8_t>(bytes[i])) << 8 * i;
    if (static_cast<int32_t>(size) < 0) return {};
    const std::string_view cipherText = bytes.substr(lengthSize, size);
    if (tail) *tail = bytes.substr(lengthSize + cipherText.size());
    return m_cipher.Decrypt(cipherText);
}

} // namespace Zephrun
