/*
 * Checks text encoding and block encryption against known results, and what they do with input of
 * the wrong shape. Decoding and decryption return nothing for it, whereas a key of the wrong
 * length already throws when the cipher is made.
 */
#include "platform/Errors.h"
#include "platform/crypto/Aes128.h"
#include "platform/crypto/Base64.h"

namespace platform {
namespace {

// Two digits make one byte: "2b" becomes 0x2B. An odd last digit would become a byte of its own.
std::string FromHex(std::string_view digits) {
    std::string bytes;
    for (std::size_t i = 0; i < digits.size(); i += 2) {
        bytes.push_back(static_cast<char>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16)));
    }
    return bytes;
}

TEST(Base64, RoundTripsAndRejectsMalformedText) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xFB\xFF", 3), "APv/"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    // Padding is required and must end the text; line breaks and the '-' of the URL alphabet are
    // refused.
    for (const char* const text :
         {"Zg=", "Zg", "Zg==\n", " Zg==", "Z===", "====", "Zg==Zg==", "Zm=v", "Zm9-"}) {
        EXPECT_EQ(FromBase64(text), std::nullopt) << text;
    }
}

// From NIST SP 800-38A, F.2.1.
TEST(Aes128, MatchesTheNistTestVector) {
    const Aes128 cipher(FromHex("2b7e151628aed2a6abf7158809cf4f3c"),
                        FromHex("000102030405060708090a0b0c0d0e0f"));
    const std::string plain = FromHex("6bc1bee22e409f96e93d7e117393172aae2d8a571e03ac9c9eb76fac45af8e51");
    const std::string encrypted = FromHex("7649abac8119b246cee98e9b12e9197d5086cb9b507219ee95db113a917678b2");
    EXPECT_EQ(cipher.Encrypt(plain), encrypted);
    EXPECT_EQ(cipher.Decrypt(encrypted), plain);
}

TEST(Aes128, PadsTheLastBlockWithZeros) {
    const Aes128 cipher("0123456789abcdef", "k4#Tz9!qW2&vR8@x");
    EXPECT_EQ(cipher.Encrypt("").size(), 0u);
    EXPECT_EQ(cipher.Encrypt(std::string(16, 'x')).size(), 16u);
    // Decryption keeps the padding: 4 bytes come back as 16, with 12 zeros at the end.
    EXPECT_EQ(cipher.Decrypt(cipher.Encrypt("0\n1\n")), "0\n1\n" + std::string(12, '\0'));
    EXPECT_EQ(cipher.Decrypt("fifteen letters"), std::nullopt);
    EXPECT_THROW(Aes128("short", "k4#Tz9!qW2&vR8@x"), InvalidArgumentError);
}

} // namespace
} // namespace platform
