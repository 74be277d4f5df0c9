#include "core/events/PQEventDispatch.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateDictionary.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateUIQuery.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/catalogue/VendorProduct.h"
#include "tests/GameTest.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;
using Ladder = ProgressLadderManager;
using RewardType = Ladder::RewardType;

// Levels start at 0, 100, 250 and 500 XP.
class SmallLadder : public GameTest {
protected:
    SmallLadder() {
        ReplaceData("templates/ladder/levels.xml", R"(
            <object>
              <ProgressLadderManager><m_progressLadderItemList>
                <item/>
                <item m_xpThreshold="100"><m_levelRewardList>
                  <item m_rewardType="MultiplierUpgrade" m_rewardQuantity="1.5"/>
                  <item m_rewardType="PrizeBox" m_rewardIdentifier="CharacterUmbrikBox"/>
                </m_levelRewardList></item>
                <item m_xpThreshold="150"><m_levelRewardList>
                  <item m_rewardType="PrizeBox" m_rewardIdentifier="GoldBox" m_rewardQuantity="2"/>
                  <item m_rewardType="MultiplierUpgrade" m_rewardQuantity="2"/>
                </m_levelRewardList></item>
                <item m_xpThreshold="250"/>
              </m_progressLadderItemList></ProgressLadderManager>
              <FeatureUnlockManager><m_FeatureList>
                <item m_name="Events" m_unlockLevel="2" m_FTUEPhaseToTrigger="FTUE_Events"
                      m_localisationId="FEATURE_UNLOCK_EVENTS" m_showMeTargetPage="events"/>
                <item m_name="Sprites" m_unlockLevel="2" m_FTUEPhaseToTrigger="FTUE_Sprite_Get_First_Drop"/>
              </m_FeatureList></FeatureUnlockManager>
            </object>)");
        Start();
    }

    static const PlayerState& Profile() { return *PlayerState::Instance(); }
    static void SetXp(int32_t xp) { PlayerStateWriter("Test").PlayerState.SetXP(xp); }
    static const std::vector<ProgressLadderReward>& RewardsOf(size_t level) {
        return Ladder::Instance()->ProgressLadderItemList()[level].m_levelRewardList;
    }
    static std::string TypesOf(size_t level) {
        std::string types;
        for (const ProgressLadderReward& reward : RewardsOf(level))
            types +=
                Format("{0}{1}|", reward.m_disabledByMigration ? "-" : "", EnumName(reward.m_rewardType));
        return types;
    }
    // Closes the level-up dialogs and the pages of new multipliers, and returns what the dialogs have shown.
    std::string Announced() {
        std::string texts;
        for (WaitForPages();; BackAndWait()) {
            if (DialogSystem::Instance()->IsOpen())
                texts += ScreenText();
            else if (MenuSystem::Instance()->CurrentPageID() != MenuPageIdentifier::multiplierup)
                return texts;
        }
    }
    static std::string Inbox() {
        std::string products;
        for (const InboxManager::InboxItem& item : Profile().LocalInboxItems)
            products += item.ProductId + "|";
        return products;
    }
};

TEST_F(SmallLadder, ConvertsXpIntoLevelsAndMultipliers) {
    for (const auto& [xp, level] :
         {std::pair(0, 0), {99, 0}, {100, 1}, {249, 1}, {250, 2}, {499, 2}, {500, 3}, {9999, 3}})
        EXPECT_EQ(Ladder::GetLevelForXp(xp), level) << xp;
    for (const auto& [xp, shown] : {std::pair(0, 1), {100, 2}, {499, 3}, {500, 3}, {9999, 3}})
        EXPECT_EQ(Ladder::GetShownLevelForXp(xp), shown) << xp;
    for (const auto& [level, end] : {std::pair(-1, 100), {0, 100}, {1, 250}, {2, 500}, {3, 500}, {9, 500}})
        EXPECT_EQ(Ladder::GetXpForLevel(level), end) << level;
    for (const auto& [level, multiplier] :
         {std::pair(-1, 1.0f), {0, 1.0f}, {1, 1.5f}, {2, 2.0f}, {3, 2.0f}, {4, 1.0f}})
        EXPECT_EQ(Ladder::GetGlobalMultiplierForLevel(level), multiplier) << level;
    EXPECT_EQ(Ladder::GetMaxXP(), 500);
    EXPECT_EQ(Ladder::GetMaxXpLevel(), 3);
}

TEST_F(SmallLadder, TheConflictDialogCountsTheTopLevelToo) {
    SetXp(500);
    PlayerStateManager::Instance()->OnConflict(PlayerStateDictionary::FromPlayerState(Profile()), 1);
    const auto& query = Object::Make("query").Add<PlayerStateUIQuery>();
    EXPECT_EQ(query.DeviceXPLevel(), 4);
    EXPECT_EQ(query.CloudXPLevel(), 4);
}

TEST_F(SmallLadder, PaysEveryLevelOnceAndAnnouncesItsRewards) {
    Ladder& ladder = *Ladder::Instance();
    SetXp(300);
    ladder.UpdatePrizeBoxImages();
    ladder.ProgressLevelAchieved(100, 0, 1);
    EXPECT_EQ(Inbox(), "CharacterUmbrikBox|");
    EXPECT_TRUE(Announced().ends_with("|x1.5|得分倍率|安布里|奖励已经送到信箱|好的|升级！|2|"));
    EXPECT_EQ(Profile().GlobalMultiplier, 2) << "the multiplier follows the level that the player really has";
    RestartAfterKill();
    EXPECT_EQ(Profile().ProgressLadderAnimatedXPAmount, 100);

    EXPECT_EQ(FeatureUnlockManager::CheckFeatureUnlockStatus(2), false);
    Ladder::Instance()->UpdateLastProgressSeen(260); // would skip level 2
    Ladder::Instance()->ProgressLevelAchieved(250, 1, 2);
    EXPECT_EQ(Inbox(), "CharacterUmbrikBox|GoldBox|GoldBox|");
    EXPECT_TRUE(Announced().ends_with("|活动开放了！|参加活动，赢取丰厚的奖励。|好的|去看看|升级！|3|"));
    EXPECT_TRUE(FeatureUnlockManager::CheckFeatureUnlockStatus(2));

    // An animation that began before another profile was loaded may be behind it.
    Ladder::Instance()->ProgressLevelAchieved(100, 0, 1);
    Ladder::Instance()->ProgressLevelAchieved(250, 0, 2);
    Ladder::Instance()->UpdateLastProgressSeen(120);
    EXPECT_EQ(Profile().ProgressLadderAnimatedXPAmount, 250);
    EXPECT_EQ(Inbox(), "CharacterUmbrikBox|GoldBox|GoldBox|");
    EXPECT_EQ(Announced(), "");
}

TEST_F(SmallLadder, PaysTheLevelsOfTheProfileThatWasLoadedDuringTheAnimation) {
    // This profile has reached level 1, and the animation level 2.
    SetXp(120);
    Ladder::Instance()->UpdateLastProgressSeen(99);
    Ladder::Instance()->ProgressLevelAchieved(250, 1, 2);
    EXPECT_EQ(Inbox(), "CharacterUmbrikBox|");
    Ladder::Instance()->UpdateLastProgressSeen(249);
    EXPECT_EQ(Profile().ProgressLadderAnimatedXPAmount, 120);

    SetXp(300);
    Ladder::Instance()->ProgressLevelAchieved(250, 1, 2);
    EXPECT_EQ(Inbox(), "CharacterUmbrikBox|GoldBox|GoldBox|");
}

TEST_F(SmallLadder, AnnouncesPrizesBeforeFeaturesAndRunners) {
    using enum LevelUpInterstitialDialog::InterstitialRewardType;
    for (const auto type : {Feature, Character, PrizeBox})
        Ladder::Instance()->AddInterstitialListDebug({.type = type});
    for (const auto type : {PrizeBox, Feature, Character})
        EXPECT_EQ(Ladder::Instance()->DeQueueInterstitialInfo()->type, type);
    EXPECT_FALSE(Ladder::Instance()->DeQueueInterstitialInfo());
}

TEST_F(SmallLadder, FitsItsRewardsToTheLoadedProfile) {
    EXPECT_EQ(TypesOf(1), "MultiplierUpgrade|PrizeBox|");
    EXPECT_EQ(TypesOf(2), "Feature|PrizeBox|MultiplierUpgrade|");

    // Loading is repeated by downloads, and this player opened the feature below its level.
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetGlobalMultiplier(1.75f);
        EXPECT_TRUE(FeatureUnlockManager::TriggerUnlockForLevel(writer, 2));
        EXPECT_FALSE(FeatureUnlockManager::TriggerUnlockForLevel(writer, 2));
    }
    PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, Profile());
    EXPECT_EQ(TypesOf(1), "-MultiplierUpgrade|PrizeBox|");
    EXPECT_EQ(TypesOf(2), "PrizeBox|MultiplierUpgrade|");

    // The ladder came with profile format 4.
    PlayerStateDataPairArray old;
    old.m_playerStateData.emplace();
    for (const auto& [key, text] :
         {std::pair("ProfileAPIVersion", "3"), {"ProfileDevelopmentVersion", "1"}, {"XP", "200"}})
        old.m_playerStateData->push_back({.m_k = key, .m_v = text});
    ASSERT_TRUE(PlayerState::Submit(PlayerStateDictionary::FromPlayerStateDataDictionary(old)));
    EXPECT_EQ(Profile().ProgressLadderAnimatedXPAmount, 200);
    EXPECT_EQ(TypesOf(1), "-MultiplierUpgrade|-PrizeBox|");
    EXPECT_EQ(TypesOf(2), "Feature|PrizeBox|MultiplierUpgrade|");
}

TEST_F(SmallLadder, KnowsTheLevelsOfFeatures) {
    using Features = FeatureUnlockManager;
    EXPECT_EQ(Features::GetFeatureUnlockLevelByName("Sprites"), 2);
    EXPECT_EQ(Features::GetFeatureUnlockLevelByName("sprites"), -1);
    EXPECT_EQ(Features::GetFeatureUnlockForLevel(2)->m_name, "Events") << "the first one counts";
    EXPECT_FALSE(Features::GetFeatureUnlockForLevel(1));
    EXPECT_FALSE(Features::CheckFeatureUnlockStatus(1, LanguageStringIdentifier::FEATURE_UNLOCK_EVENTS));
    EXPECT_TRUE(Features::CheckFeatureUnlockStatus(2, LanguageStringIdentifier::FEATURE_UNLOCK_EVENTS));
    EXPECT_FALSE(Features::CheckFeatureUnlockStatus(999, LanguageStringIdentifier::FEATURE_UNLOCK_SPRITES));
}

// --- The game's ladder ---

TEST_F(GameTest, TheLadderRisesAndItsRewardsExist) {
    PlayTutorial(); // later, the sprites are open and not announced any more
    Start();
    const auto& levels = Ladder::Instance()->ProgressLadderItemList();
    ASSERT_GE(levels.size(), 20u);
    EXPECT_EQ(levels.front().m_xpThreshold, 0);
    EXPECT_TRUE(levels.front().m_levelRewardList.empty()) << "the first level is never paid";
    EXPECT_TRUE(levels.back().m_levelRewardList.empty()) << "the last level only marks the end";
    EXPECT_GE(Ladder::GetMaxXP(), 8000) << "the evolutions of one runner grant 7000";

    float multiplier = 1;
    for (size_t i = 1; i < levels.size(); ++i) {
        SCOPED_TRACE(i);
        EXPECT_GT(levels[i].m_xpThreshold, levels[i - 1].m_xpThreshold);
        for (const ProgressLadderReward& reward : levels[i].m_levelRewardList) {
            if (reward.m_rewardType == RewardType::MultiplierUpgrade) {
                EXPECT_GT(reward.m_rewardQuantity, std::exchange(multiplier, reward.m_rewardQuantity));
            } else {
                EXPECT_TRUE(reward.m_rewardImage && !reward.m_text.empty());
            }
            if (reward.m_rewardType == RewardType::PrizeBox) {
                EXPECT_TRUE(Vendor::GetProduct(reward.m_rewardIdentifier)) << reward.m_rewardIdentifier;
            }
        }
    }
    const auto countLevelsWith = [&](RewardType type) {
        return std::ranges::count_if(levels, [type](const ProgressLadderItem& level) {
            return std::ranges::count(level.m_levelRewardList, type, &ProgressLadderReward::m_rewardType) > 0;
        });
    };
    EXPECT_GE(countLevelsWith(RewardType::MultiplierUpgrade), 3);
    EXPECT_GE(countLevelsWith(RewardType::PrizeBox), 3);
    EXPECT_EQ(countLevelsWith(RewardType::CharacterAvailability), 3);
    EXPECT_EQ(countLevelsWith(RewardType::Feature), 2);
    EXPECT_GE(FeatureUnlockManager::GetFeatureUnlockLevelByName("Sprites"), 2);
    EXPECT_GE(FeatureUnlockManager::GetFeatureUnlockLevelByName("Events"), 1);
}

} // namespace
