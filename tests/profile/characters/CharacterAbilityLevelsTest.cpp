/*
 * Checks the score multipliers that couriers gain through their ability levels, and how upgrades
 * are bought, paid and limited. Levels count from 0 to 14 and are kept in the profile, while the
 * amounts and prices belong to CharacterAbilityLevels. Tests either write a level straight into
 * the profile or complete an upgrade as a purchase would. The last test loads its own data to show
 * how several abilities of one courier combine.
 */
#include "profile/characters/CharacterAbilityLevels.h"

#include "content/scoring/Dashing.h"
#include "profile/PlayerStateWriter.h"
#include "tests/RunTest.h"

using namespace Zephrun;

namespace {

class AbilityLevelsTest : public RunTest {
protected:
    using Criteria = Scoring::ScoreCriteria;

    static CharacterAbilityLevels& Levels() { return *CharacterAbilityLevels::Instance(); }
    // Writes the level without a range check, so tests can also store impossible values. The other
    // fields of the character's state get their defaults.
    static void SetLevel(Courier character, int32_t level) {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetCharacterState(character, {.UpgradableLevel = level});
    }
    // The courier travels in the metadata of the purchase. A failed purchase comes without a
    // writer, so the callee must not rely on having one.
    static bool CompleteUpgrade(Courier character, bool success = true) {
        PlayerStateWriter writer("Test");
        Vendor::PurchaseContext purchase("CharacterUpgrade");
        purchase.Metadata = character;
        return Levels().CompleteLevelUpgrade(success, success ? &writer : nullptr, &purchase);
    }
};

TEST_F(AbilityLevelsTest, EveryCharacterHasFifteenRisingLevelsWithTextsAndPrices) {
    Start();
    ASSERT_EQ(Levels().m_CharacterAbilityLevelsAmounts.size(), 7u);
    for (const CharacterAbilityLevelData& data : Levels().m_CharacterAbilityLevelsAmounts) {
        const Courier character = data.m_characterType;
        SCOPED_TRACE(EnumName(character));
        ASSERT_EQ(Levels().GetNumUpgradeLevels(character), 15);
        // Stops at 13 because each step looks at the next level too, and the top level has no
        // further price.
        for (int32_t level = 0; level < 14; ++level) {
            SetLevel(character, level);
            EXPECT_LT(data.GetScoreMultiplierAtLevel(level), data.GetScoreMultiplierAtLevel(level + 1));
            EXPECT_GT(Levels().CalcNextAbilityLevelCost(character), 0);
        }
        std::string name;
        Levels().GetUpgradableMultiplierName(character, name);
        EXPECT_FALSE(name.empty());
        EXPECT_NE(Levels().GetUpgradableMultiplierNameShortStringId(character), LanguageStringIdentifier{});
    }
    // The text joins the name of the score with its bonus as a percentage.
    SetLevel(Courier::Velko, 3);
    std::string percentage;
    Levels().GetScoreMultiplierPercentage(Courier::Velko, percentage);
    EXPECT_EQ(percentage, "距离得分 +40%");
}

TEST_F(AbilityLevelsTest, UpgradesPayXpAtTheEvolutionsAndEndAtTheTopLevel) {
    Start();
    // A failed purchase must leave the level at 0; otherwise the first pass of the loop below
    // would find 2 instead of 1.
    EXPECT_FALSE(CompleteUpgrade(Courier::Velko, false));
    // Maps the level that is reached to the XP paid for it. Other levels pay nothing.
    const std::map<int32_t, int32_t> evolutions{{4, 100}, {9, 250}, {14, 500}};
    for (int32_t level = 1; level <= 14; ++level) {
        SCOPED_TRACE(level);
        EXPECT_TRUE(Levels().CanUpgrade(Courier::Velko));
        // Asked before the upgrade, so it refers to the level about to be reached. The step to 14
        // pays XP as well but is not locked, and a completed purchase goes through even where the
        // next level is locked.
        EXPECT_EQ(Levels().IsNextLevelLocked(Courier::Velko), level == 4 || level == 9);
        const int32_t xp = PlayerState::Instance()->XP;
        EXPECT_TRUE(CompleteUpgrade(Courier::Velko));
        EXPECT_EQ(Levels().GetUpgradableLevel(Courier::Velko), level);
        EXPECT_EQ(PlayerState::Instance()->XP - xp, evolutions.contains(level) ? evolutions.at(level) : 0);
        EXPECT_EQ(GetStat(Stat::CharactersFullyUpgraded_TotalProfile), level == 14 ? 1 : 0);
    }
    EXPECT_FALSE(Levels().CanUpgrade(Courier::Velko));
    // At the top there is no next price, and -1 says so. Callers must not treat it as an amount.
    EXPECT_EQ(Levels().CalcNextAbilityLevelCost(Courier::Velko), -1);
    EXPECT_FLOAT_EQ(Levels().GetUpgradableMultiplier(Courier::Velko, Criteria::DistanceCovered), 2.8f);
}

TEST_F(AbilityLevelsTest, StoredLevelsAreHeldToTheirRange) {
    Start();
    // Both values are out of range on purpose. After the restart the first reads as 14, and the
    // negative one still gives a multiplier from the table instead of an index before its start.
    SetLevel(Courier::Velko, std::numeric_limits<int32_t>::max());
    SetLevel(Courier::Wyndie, -3);
    Restart();
    EXPECT_EQ(Levels().GetUpgradableLevel(Courier::Velko), 14);
    EXPECT_FALSE(Levels().CanUpgrade(Courier::Velko));
    EXPECT_FLOAT_EQ(Levels().GetUpgradableMultiplier(Courier::Wyndie, Criteria::RingsCollected), 2);
    // No courier means the neutral factor 1, which leaves a score unchanged.
    EXPECT_FLOAT_EQ(Levels().GetUpgradableMultiplier(Courier::None, Criteria::DistanceCovered), 1);
}

TEST_F(AbilityLevelsTest, MatchingAbilitiesAddUp) {
    // The first ability has two values and the second has one, which counts only during a dash. Of
    // the two combo abilities only the first is unlocked, so the 3 of the other must be ignored.
    ReplaceData("templates/characters/ability_levels.xml", R"(<object><CharacterAbilityLevels/>
        <ScoreMultiplier m_affectsCharacterType="Velko" m_affectsScoreModifier="Hoop" m_multiplierValues="1, 1.5"/>
        <object><ScoreMultiplier m_affectsCharacterType="Velko" m_affectsScoreModifier="Hoop" m_multiplierValues="2"
                                 m_onlyActiveDuringDash="true"/></object>
        <object><ComboCountMultiplier m_affectsCharacterType="Velko" m_affectsScoreModifier="Hoop" m_unlocked="true"/></object>
        <object><ComboCountMultiplier m_affectsCharacterType="Velko" m_affectsScoreModifier="Hoop" m_multiplier="3"/></object>
        <ProtectionAbility m_affectsCharacterType="Velko" m_protectsAgainst="Mine" m_unlocked="true"/>
        </object>)");
    SetRoad(PlainRoad);
    Start();
    SetLevel(Courier::Velko, 5);
    StartRun();
    // Level 5 lies beyond the list of two values, so the last one, 1.5, applies.
    EXPECT_FLOAT_EQ(Levels().GetUpgradableMultiplier(Courier::Velko, Criteria::Hoop), 1.5f);
    EXPECT_FLOAT_EQ(Levels().GetUpgradableMultiplier(Courier::Velko, Criteria::Combo), 1);
    // The dash begins some time after the request, so the test waits for it. Then the values are
    // added, 1.5 + 2 = 3.5; multiplying them would give 3.
    Dashing::Instance()->RequestHeadStart();
    RunUntil(Dashing::IsDashing);
    EXPECT_FLOAT_EQ(Levels().GetUpgradableMultiplier(Courier::Velko, Criteria::Hoop), 3.5f);

    EXPECT_EQ(Levels().GetBonusAbilityMultiplier(Criteria::Hoop, Courier::Velko), 2);
    EXPECT_EQ(Levels().GetBonusAbilityMultiplier(Criteria::Hoop, Courier::Fenlo), 1);
    EXPECT_TRUE(
        Levels().GetBonusAbilityProtectedAgainst(ProtectionAbility::ThreatType::Mine, Courier::Velko));
    // Protection covers only the threat that the ability names.
    EXPECT_FALSE(
        Levels().GetBonusAbilityProtectedAgainst(ProtectionAbility::ThreatType::Spike, Courier::Velko));
}

} // namespace
