#include "presentation/tutorial/FTUEManager.h"

#include "platform/text/Format.h"
#include "profile/PlayerStateDictionary.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "profile/prizes/Reward.h"
#include "tests/GameTest.h"

namespace Zephrun {
namespace {

using enum FTUEManager::Phase;
using Phase = FTUEManager::Phase;
using Values = std::map<std::string, std::string>;

constexpr Phase none{};
constexpr Phase runTutorials = Tutorial_Gameplay | Tutorial_Brakka | Tutorial_Junction | Tutorial_Grapplex |
                               Tutorial_Umbrik | Tutorial_Boss | Tutorial_Crocan;
constexpr Phase spritePhases = FTUE_Sprite_Get_First_Drop | FTUE_Sprite_Equip_First_sprite |
                               FTUE_Run_With_Sprite | FTUE_Sprite_Get_Second_Drop;

constexpr Phase Without(Phase phases, Phase removed) {
    return static_cast<Phase>(static_cast<int32_t>(phases) & ~static_cast<int32_t>(removed));
}

// Names the phases for failure messages.
std::string Names(int32_t phases) {
    std::string names;
    for (const auto& [name, value] : EnumerationOf<Phase>().Members()) {
        if (phases & static_cast<int32_t>(value)) names += std::string(name) + " ";
        phases &= ~static_cast<int32_t>(value);
    }
    return phases == 0 ? names : names + "and " + ToText(phases);
}
std::string Names(Phase phases) { return Names(static_cast<int32_t>(phases)); }
std::string Number(Phase phases) { return ToText(static_cast<int32_t>(phases)); }

// Loads profiles into the running game, as the start and a download do.
class TutorialProfile : public GameTest {
protected:
    static const PlayerState& Profile() { return *PlayerState::Instance(); }
    static void Load(int format, Values values) {
        values["ProfileAPIVersion"] = ToText(format);
        values["ProfileDevelopmentVersion"] = "1";
        PlayerStateDataPairArray pairs;
        pairs.m_playerStateData.emplace();
        for (const auto& [key, value] : values)
            pairs.m_playerStateData->push_back({.m_k = key, .m_v = value});
        PlayerState::Submit(PlayerStateDictionary::FromPlayerStateDataDictionary(pairs));
    }
};

TEST_F(TutorialProfile, ContinuesWhereAnOlderFormatStopped) {
    struct Case {
        int Format;
        Values Profile;
        Phase Active;
        Phase Completed;
    };
    // The phases that a format did not have start with the next load.
    const Phase upToPurchase =
        FTUE_Start | Tutorial_Gameplay | FTUE_Inbox_First_Prize | FTUE_Character_Purchase;
    const Phase upToSecondCharacter = upToPurchase | FTUE_Run_With_Second_Character | Tutorial_Junction;
    const Phase laterRunTutorials = Without(runTutorials, Tutorial_Gameplay | Tutorial_Junction);
    const Values played{{"GameplayTutorialComplete", "1"}, {"CharacterUnlocks", "1"}};
    const auto with = [](Values values, const Values& more) {
        values.insert(more.begin(), more.end());
        return values;
    };
    const Values sprite{{"SpriteInventoryState.Item[0].Sprite.Type", "1"},
                        {"SpriteInventoryState.Item[0].Sprite.Name", "Owl"}};
    const Values noSlots{{"SpriteSlots[0]", "-1"}, {"SpriteSlots[1]", "-1"}, {"SpriteSlots[2]", "-1"}};
    const Case cases[] = {
        // One flag for each tutorial.
        {2, {{"FTUEState.Item[FTUE_Final]", "1"}}, laterRunTutorials, static_cast<Phase>(0x5001FF)},
        {2, {{"FTUEMission", "1"}}, FTUE_Start | runTutorials, none},
        {2, with(played, {{"FTUEMission", "0"}}), FTUE_Start | runTutorials, none},
        {2, with(played, {{"FTUEMission", "1"}}),
         FTUE_Inbox_First_Prize | Without(runTutorials, Tutorial_Gameplay), FTUE_Start | Tutorial_Gameplay},
        {2, with(played, {{"FTUEMission", "1"}, {"KorrinRingsFree", "30"}}),
         FTUE_Character_Purchase | Without(runTutorials, Tutorial_Gameplay),
         FTUE_Start | Tutorial_Gameplay | FTUE_Inbox_First_Prize},
        {2,
         {{"GameplayTutorialComplete", "1"}, {"FTUEMission", "1"}, {"CharacterUnlocks", "5"}},
         FTUE_Run_With_Second_Character | Without(runTutorials, Tutorial_Gameplay),
         upToPurchase},
        {2, with(played, {{"FTUEMission", "2"}}), FTUE_Sprite_Get_First_Drop | laterRunTutorials,
         upToSecondCharacter},
        {2, with(played, with(with(sprite, noSlots), {{"FTUEMission", "2"}})),
         FTUE_Sprite_Equip_First_sprite | laterRunTutorials,
         upToSecondCharacter | FTUE_Sprite_Get_First_Drop},
        {2, with(played, with(sprite, {{"FTUEMission", "2"}, {"SpriteSlots[1]", "0"}})),
         FTUE_Sprite_Get_Second_Drop | laterRunTutorials,
         upToSecondCharacter | FTUE_Sprite_Get_First_Drop | FTUE_Sprite_Equip_First_sprite},
        {2,
         with(played,
              {{"FTUEMission", "3"}, {"BrakkaTutorialComplete", "True"}, {"GrapplexTutorialComplete", "1"}}),
         Tutorial_Umbrik | Tutorial_Boss | Tutorial_Crocan,
         upToSecondCharacter | Without(spritePhases, FTUE_Sprite_Get_Second_Drop) | Tutorial_Brakka |
             Tutorial_Grapplex},
        // Phases whose bits have another meaning now.
        {3,
         {{"ActiveFTUEPhases", ToText(0xE00 | 64)},
          {"CompletedFTUEPhases", Number(FTUE_Start | runTutorials)}},
         FTUE_Sprite_Get_Second_Drop,
         FTUE_Start | runTutorials},
        // The phases of the first prize and the second character were added for players who had both.
        {5,
         {{"ActiveFTUEPhases", Number(FTUE_Inbox_First_Prize | FTUE_Events)},
          {"CompletedFTUEPhases", Number(FTUE_Start | runTutorials)},
          {"FTUEMission", "2"}},
         FTUE_Events,
         upToPurchase | FTUE_Run_With_Second_Character | runTutorials},
        {5,
         {{"ActiveFTUEPhases", Number(FTUE_Inbox_First_Prize)},
          {"CompletedFTUEPhases", Number(FTUE_Start | runTutorials)},
          {"FTUEMission", "1"}},
         FTUE_Inbox_First_Prize,
         FTUE_Start | runTutorials},
    };
    Start();
    for (const Case& test : cases) {
        SCOPED_TRACE(&test - cases);
        Load(test.Format, test.Profile);
        EXPECT_EQ(Names(Profile().ActiveFTUEPhases), Names(test.Active));
        EXPECT_EQ(Names(Profile().CompletedFTUEPhases), Names(test.Completed));
    }
}

TEST_F(TutorialProfile, IsRepairedAfterLoading) {
    Start();
    const auto startOf = [](std::string_view feature, int32_t offset) {
        return ProgressLadderManager::GetStartOfLevel(
            FeatureUnlockManager::GetFeatureUnlockLevelByName(feature) + offset);
    };
    struct Case {
        Phase Active;
        Phase Completed;
        int32_t Xp;
        Phase ActiveAfter;
        Phase CompletedAfter;
    };
    const Phase rest = FTUE_Start | runTutorials;
    const Case cases[] = {
        {none, none, 0, rest, none},
        {FTUE_Start, none, 0, rest, none}, // a new version has brought the others
        {FTUE_Sprite_Get_First_Drop, rest, startOf("Events", 0) - 1, FTUE_Sprite_Get_First_Drop, rest},
        {FTUE_Sprite_Get_First_Drop, rest, startOf("Events", 0), FTUE_Sprite_Get_First_Drop | FTUE_Events,
         rest},
        {none, rest | FTUE_Events, startOf("Sprites", -1) - 1, none, rest | FTUE_Events},
        {none, rest | FTUE_Events, startOf("Sprites", -1), none, rest | FTUE_Events | spritePhases},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(&test - cases);
        Load(8, {{"ActiveFTUEPhases", Number(test.Active)},
                 {"CompletedFTUEPhases", Number(test.Completed)},
                 {"XP", ToText(test.Xp)},
                 {"ProgressLadderAnimatedXPAmount", ToText(test.Xp)}});
        EXPECT_EQ(Names(Profile().ActiveFTUEPhases), Names(test.ActiveAfter));
        EXPECT_EQ(Names(Profile().CompletedFTUEPhases), Names(test.CompletedAfter));
    }
}

// The player must be able to buy the second character.
TEST_F(TutorialProfile, HasEnoughPremiumRingsForTheSecondCharacterAfterLoading) {
    Start();
    for (const auto& [phase, rings, expected] : {std::tuple(FTUE_Character_Purchase, 12, 30),
                                                 {FTUE_Character_Purchase, 31, 31},
                                                 {FTUE_Run_With_Second_Character, 12, 12}}) {
        Load(8, {{"ActiveFTUEPhases", Number(phase)},
                 {"CompletedFTUEPhases", Number(FTUE_Start | runTutorials)},
                 {"KorrinRingsPurchased", ToText(rings)}});
        EXPECT_EQ(Profile().KorrinRings(), expected);
        EXPECT_EQ(Profile().KorrinRingsPurchased, rings) << "the others are free";
    }
}

// A player who starts the game again between two missions must not miss the tutorial of the sprites.
TEST_F(TutorialProfile, ReachesTheSpritesLevelTogetherWithTheirTutorial) {
    PlayTutorial();
    Start();
    const int32_t level = FeatureUnlockManager::GetFeatureUnlockLevelByName("Sprites");
    int32_t xp = 0;
    for (int32_t index = 0; Profile().FTUEMission < 3; ++index) {
        SCOPED_TRACE(index);
        const bool isOpen = FTUEManager::IsPhaseActive(FTUE_Sprite_Get_First_Drop);
        EXPECT_EQ(isOpen, index == 2);
        const int32_t reached = ProgressLadderManager::GetLevelForXp(xp);
        EXPECT_EQ(reached >= level, isOpen);
        EXPECT_EQ(reached + 1 >= level, isOpen) << "the next start would skip the tutorial";

        Mission& mission = *MissionManager::Instance()->GetFTUEMission(index);
        for (const Reward* reward : mission.Owner().GetAll<Reward>())
            if (reward->ProductID() == "XP") xp += reward->RewardInteger();
        const std::size_t reportedSteps = Profile().FTUEActionsTriggered.size();
        PlayerStateWriter writer("Mission");
        mission.SetComplete(false);
        mission.Award(writer);
        writer.PlayerState.SetFTUEMission(index + 1);
        writer.Dispose();
        EXPECT_EQ(Profile().FTUEActionsTriggered.size(), reportedSteps + 2) << "its completion and its pay";
    }
}

} // namespace
} // namespace Zephrun
