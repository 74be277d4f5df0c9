#include "core/save/SaveCipher.h"

#include "core/Platform.h"
#include "platform/Errors.h"
#include "platform/crypto/Base64.h"
#include "platform/files/SettingsFile.h"

namespace Zephrun {

namespace {

std::string EncryptionKey(std::string_view passPhrase) {
    if (passPhrase.size() < SaveCipher::ShortestPassPhrase)
        throw InvalidArgumentError("The save's pass phrase is too short");
    return ToBase64(passPhrase).substr(0, Aes128::BlockSize);
}

} // namespace

SaveCipher::SaveCipher(std::string_view passPhrase)
    : m_cipher(EncryptionKey(passPhrase), SettingsFile::Get("save.initialisationVector")) {}

std::string SaveCipher::Encrypt(std::string_view text) const {
    std::string bytes(LengthSize, '\0');
    bytes.append(text);
    EncryptFrom(0, bytes);
    return bytes;
}

void SaveCipher::EncryptFrom(std::size_t start, std::string& bytes) const {
    m_cipher.EncryptFrom(start + LengthSize, bytes);
    const std::size_t size = bytes.size() - start - LengthSize;
    for (std::size_t i = 0; i < LengthSize; ++i) bytes[start + i] = static_cast<char>(size >> 8 * i);
}

std::optional<std::string> SaveCipher::Decrypt(std::string_view bytes, std::string_view* tail) const {
    if (bytes.size() < LengthSize) return {};
    uint32_t size = 0;
    for (std::size_t i = 0; i < LengthSize; ++i)
        size |= static_cast<uint32_t>(static_cast<uint8_t>(bytes[i])) << 8 * i;
    if (static_cast<int32_t>(size) < 0) return {};
    const std::string_view cipherText = bytes.substr(LengthSize, size);
    if (tail) *tail = bytes.substr(LengthSize + cipherText.size());
    return m_cipher.Decrypt(cipherText);
}

} // namespace Zephrun
