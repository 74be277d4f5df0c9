/*
 * Checks that packed data unpacks to the same bytes, and that damaged, shortened, foreign or
 * oversized data yields nothing.
 */
#include "platform/compression/Gzip.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

constexpr std::size_t limit = 100'000;

TEST(Gzip, SurvivesARoundTripAndRefusesDamage) {
    // Exactly as long as the limit, so a limit of one less must fail below.
    const std::string text = std::string(limit - 1, 'a') + '\0';
    const std::string packed = Gzip(text);
    EXPECT_LT(packed.size(), 200);
    EXPECT_EQ(Gunzip(packed, limit), text);
    EXPECT_EQ(Gunzip(Gzip(""), limit), "");
    // Joined gzip members unpack to their joined contents.
    EXPECT_EQ(Gunzip(Gzip("one ") + Gzip("two"), limit), "one two");

    std::string damaged = packed;
    damaged[packed.size() - 8] ^= 1; // in the checksum
    EXPECT_EQ(Gunzip(damaged, limit), std::nullopt);
    EXPECT_EQ(Gunzip(packed.substr(0, packed.size() - 1), limit), std::nullopt);
    EXPECT_EQ(Gunzip("no gzip", limit), std::nullopt);
    EXPECT_EQ(Gunzip("", limit), std::nullopt);
    EXPECT_EQ(Gunzip(packed, limit - 1), std::nullopt) << "more than the limit";
}

} // namespace
} // namespace platform
