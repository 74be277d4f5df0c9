#include "publisher/unused/ZNCryptionUtility.h"

#include <gtest/gtest.h>

namespace {

using Cipher = Zephrun::ZNCryptionUtility;

// The expected text is what the command "openssl enc -aes-256-ecb -base64" gives for the padded key.
TEST(PublisherTextCipher, EnciphersTextsAndBytes) {
    const std::string key = "Velko 风筝";
    EXPECT_EQ(Cipher::Encrypt("跑得快", key), "UQD81dvnManHgxERKOs6Ww==");
    EXPECT_EQ(Cipher::Decrypt("UQD81dvnManHgxERKOs6Ww==", key), "跑得快");
    const std::vector<std::byte> bytes(16, std::byte(0xFF));
    EXPECT_EQ(Cipher::Encrypt(bytes, key).size(), 32u);
    EXPECT_EQ(Cipher::Decrypt(Cipher::Encrypt(bytes, key), key), bytes);
}

TEST(PublisherTextCipher, UsesTheFirst32BytesOfTheKey) {
    const std::string key(30, 'k'), text = "a";
    EXPECT_EQ(Cipher::Encrypt(text, key), Cipher::Encrypt(text, key + "  " + "more"));
    EXPECT_NE(Cipher::Encrypt(text, key), Cipher::Encrypt(text, key + "m"));
}

TEST(PublisherTextCipher, RefusesDamagedData) {
    const std::string cipher = Cipher::Encrypt("text", "key");
    for (const std::string& damaged :
         {cipher.substr(4), "*" + cipher.substr(1), cipher + "\n", std::string("AAAA")})
        EXPECT_EQ(Cipher::Decrypt(damaged, "key"), std::nullopt) << damaged;
    EXPECT_EQ(Cipher::Decrypt(cipher, "another key"), std::nullopt);
}

} // namespace
