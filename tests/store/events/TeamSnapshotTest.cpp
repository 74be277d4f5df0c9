#include "store/events/TeamSnapshot.h"

#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "tests/RunTest.h"

namespace Zephrun {
namespace {

using Field = TeamSnapshot::BitPack::Field;

TeamSnapshot Unpack(int64_t first, int64_t second) {
    PlayerSnapshot words;
    words.m_playerData1 = first;
    words.m_playerData2 = second;
    return TeamSnapshot::fromServerSnapshot(words);
}

// Each slot is character/level+sprite/level.
std::string Summary(const TeamSnapshot& team) {
    std::string text = Format("{0} {1}", team.HasVip(), team.XPLevelFloat());
    for (int32_t slot = 0; slot < TeamSnapshot::MAX_SLOTS; ++slot) {
        text +=
            Format(" {0}/{1}+{2}/{3}", EnumName(team.CharacterForSlot(slot)),
                   team.CharacterLevelForSlot(slot), team.SpriteForSlot(slot), team.SpriteLevelForSlot(slot));
    }
    return text;
}

TEST(TeamSnapshot, UnpacksAndPacksTheServersWords) {
    constexpr int64_t first = -9071374436899214583;
    constexpr int64_t second = 29556741;
    const TeamSnapshot team = Unpack(first, second);
    EXPECT_EQ(Summary(team), "True 5.3 Velko/4+130/3 Fenlo/0+5/14 Brakka/7+0/0");
    EXPECT_EQ(team.toServerSnapshot().m_playerData1, first);
    EXPECT_EQ(team.toServerSnapshot().m_playerData2, second);
}

TEST(TeamSnapshot, EveryLevelSurvivesUnpackingAndPacking) {
    for (int64_t tenths = 0; tenths < 4096; ++tenths) {
        const int64_t word = 1 | tenths << 8;
        ASSERT_EQ(Unpack(word, 0).toServerSnapshot().m_playerData1, word) << tenths;
    }
}

TEST(TeamSnapshot, WordsOfAnotherVersionGiveAnEmptyTeam) {
    for (const int64_t version : {0, 2})
        EXPECT_EQ(Summary(Unpack(~int64_t{7} | version, -1)), "False 1 None/0+0/0 None/0+0/0 None/0+0/0");
}

TEST(TeamSnapshot, AValueThatIsTooLargeDoesNotSpillIntoTheNextField) {
    TeamSnapshot::BitPackBuffer buffer(TeamSnapshot::format1, 0, 0);
    buffer.write(Field::SpriteSlot1, 300);
    buffer.write(Field::CharacterSlotLevel0, -1);
    EXPECT_EQ(buffer.read(Field::SpriteSlot1), 44);
    EXPECT_EQ(buffer.read(Field::SpriteSlot2), 0);
    EXPECT_EQ(buffer.read(Field::CharacterSlotLevel1), 0);
}

TEST_F(RunTest, ASnapshotCapturesTheRunningTeamWithItsLevels) {
    StartOn(PlainRoad);
    PlayerStateWriter writer("Upgrade");
    writer.PlayerState.SetCharacterState(CharacterDefines::Type::Velko, {3});
    TeamSnapshot team;
    team.SnapshotCurrentTeam();
    EXPECT_EQ(Summary(team), "False 1 None/0+0/0 Velko/3+0/0 None/0+0/0");

    const int32_t xp =
        (ProgressLadderManager::GetXpForLevel(4) + ProgressLadderManager::GetXpForLevel(5)) / 2;
    writer.PlayerState.SetXP(xp);
    team.SnapshotCurrentTeam();
    EXPECT_EQ(team.XPLevelFloat(), 5.5f);
    EXPECT_EQ(team.XP(), xp);
}

} // namespace
} // namespace Zephrun
