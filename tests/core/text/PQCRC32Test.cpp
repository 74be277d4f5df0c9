#include "core/text/PQCRC32.h"

namespace Zephrun {
namespace {

using Case = PQCRC32::Case;

TEST(PQCRC32, MatchesTheHashesStoredInFilesAndOnServers) {
    struct {
        std::string_view text;
        Case stringCase;
        int32_t hash;
    } const cases[] = {
        {"abc", Case::Upper, 1551695031},
        {"ABC", Case::Upper, 1551695031},
        {"abc", Case::Lower, -891568579},
        {"StringWithVariableCase", Case::AsIs, 456953603},
        {"StringWithVariableCase", Case::Upper, 411514475},
        {"StringWithVariableCase", Case::Lower, 1017057915},
        {"", Case::AsIs, 0},
    };
    for (const auto& [text, stringCase, hash] : cases) {
        EXPECT_EQ(PQCRC32::GenerateInt(text, stringCase), hash) << text << ", case " << int(stringCase);
    }
    constexpr uint8_t Bytes[] = {0x61, 0x62, 0x63};
    EXPECT_EQ(PQCRC32::Generate(Bytes), 0xCADBBE3D);
    EXPECT_EQ(PQCRC32::Generate(std::span<const uint8_t>()), 0u);
}

TEST(PQCRC32, HashesTheLowByteOfEachUtf16Unit) {
    EXPECT_EQ(PQCRC32::Generate("Ł", Case::AsIs), PQCRC32::Generate("A"));
    // U+7EF4 U+6D1B, then U+1F600 as D83D DE00.
    constexpr uint8_t LowBytes[] = {0xF4, 0x1B, 0x3D, 0x00};
    EXPECT_EQ(PQCRC32::Generate("维洛😀"), PQCRC32::Generate(LowBytes));
    EXPECT_EQ(PQCRC32::Generate("Élan, жар, ὰ σ"), PQCRC32::Generate("éLAN, ЖАР, ὰ Σ"));
    EXPECT_EQ(PQCRC32::Generate("É", Case::Lower), PQCRC32::Generate("é", Case::AsIs));
    EXPECT_NE(PQCRC32::Generate("É", Case::AsIs), PQCRC32::Generate("é", Case::AsIs));
}

} // namespace
} // namespace Zephrun
