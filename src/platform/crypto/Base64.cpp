#include "platform/crypto/Base64.h"

#include <openssl/evp.h>

namespace platform {
namespace {

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

} // namespace

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    // Validate first, because OpenSSL skips whitespace and accepts padding anywhere.
    constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    const std::size_t letters = std::min(text.find_first_not_of(alphabet), text.size());
    const std::size_t padding = text.size() - letters;
    if (text.size() % 4 != 0 || padding > 2 ||
        text.substr(letters) != std::string_view("==").substr(0, padding))
        return {};

    std::string bytes(text.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size())) < 0) return {};
    bytes.resize(bytes.size() - padding);
    return bytes;
}

} // namespace platform
