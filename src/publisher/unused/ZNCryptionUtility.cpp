/*
 * Enciphers and deciphers through one AES cipher, which each call builds from its key. The text
 * overloads carry the cipher text as Base64, the byte overloads as raw bytes, so data must be
 * deciphered by the overload that matches.
 */
#include "publisher/unused/ZNCryptionUtility.h"

#include "platform/crypto/Aes128.h"
#include "platform/crypto/Base64.h"

namespace Zephrun {
namespace {

platform::AesEcb CipherFor(std::string_view key) {
    constexpr std::size_t keySize = 32;
    // Both directions get their key here. For keys that are not 32 bytes long, another cut or
    // padding would make existing cipher text unreadable.
    std::string padded(key.substr(0, keySize));
    padded.resize(keySize, ' ');
    return platform::AesEcb(padded);
}

std::string_view AsText(std::span<const std::byte> bytes) {
    // The view shares the memory of `bytes` and must not outlive it.
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

std::vector<std::byte> ToBytes(std::string_view text) {
    const auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

} // namespace

std::string ZNCryptionUtility::Encrypt(std::string_view str, std::string_view key) {
    return platform::ToBase64(CipherFor(key).Encrypt(str));
}

std::vector<std::byte> ZNCryptionUtility::Encrypt(std::span<const std::byte> bytes, std::string_view key) {
    return ToBytes(CipherFor(key).Encrypt(AsText(bytes)));
}

std::optional<std::string> ZNCryptionUtility::Decrypt(std::string_view str, std::string_view key) {
    const std::optional<std::string> bytes = platform::FromBase64(str);
    // If the text is not Base64, the cipher is not run.
    return bytes ? CipherFor(key).Decrypt(*bytes) : std::nullopt;
}

std::optional<std::vector<std::byte>> ZNCryptionUtility::Decrypt(std::span<const std::byte> bytes,
                                                                 std::string_view key) {
    const std::optional<std::string> plain = CipherFor(key).Decrypt(AsText(bytes));
    return plain ? std::optional(ToBytes(*plain)) : std::nullopt;
}

} // namespace Zephrun
