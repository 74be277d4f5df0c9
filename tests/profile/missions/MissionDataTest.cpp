#include "platform/text/Format.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "shell/text/PQLanguage.h"
#include "tests/GameTest.h"
#include "tests/PrizeWorth.h"

#include <array>
#include <map>
#include <set>

namespace {

using namespace Zephrun;
using CriteriaType = MissionCriteria::CriteriaType;

bool IsFilled(const std::string& text) {
    return !text.empty() && text.find_first_of("{}") == std::string::npos;
}

// The missions that ship with the game.
using MissionData = GameTest;

TEST_F(MissionData, HasACriterionOfEveryType) {
    Start();
    const MissionManager& manager = *MissionManager::Instance();
    const auto types = EnumerationOf<CriteriaType>().Members();
    EXPECT_EQ(manager.NumCriteria(), std::ssize(types));
    for (const auto& [name, value] : types) {
        SCOPED_TRACE(name);
        using enum CriteriaType;
        const auto type = static_cast<CriteriaType>(value);
        const MissionCriteria* criteria = manager.FindMissionCriteriaByType(type);
        ASSERT_TRUE(criteria);
        EXPECT_EQ(manager.FindMissionCriteria(criteria->Key()), criteria);
        EXPECT_TRUE(criteria->Image());
        EXPECT_TRUE(IsFilled(Format(criteria->InfoText(), 5, 2)));
        EXPECT_TRUE(IsFilled(Format(criteria->GoalText(), 5)));
        const bool isComputed =
            type == CriteriaScore || type == CriteriaComboLength || type == CriteriaCharacterLevel;
        EXPECT_EQ(criteria->UsePlayerStat(), !isComputed);
        const std::string_view stat = EnumName(criteria->PlayerStat());
        EXPECT_TRUE(stat.ends_with("_Run"));
        EXPECT_TRUE(isComputed || type == CriteriaDistance || stat != "DistanceRun_Run")
            << "the statistic is not set";
    }
    EXPECT_FALSE(manager.FindMissionCriteria("no such key"));
}

TEST_F(MissionData, IsCompleteForEveryMission) {
    Start();
    const MissionManager& manager = *MissionManager::Instance();
    std::map<std::string, std::set<int32_t>> chains;
    std::set<std::string> names;
    const std::vector<Mission*> missions = Scenes::FindAll<Mission>(Object::Include::Inactive);
    for (const Mission* mission : missions) {
        SCOPED_TRACE(mission->Name());
        EXPECT_TRUE(names.insert(mission->Name()).second);
        EXPECT_GT(mission->m_NumericalTarget, 0);
        EXPECT_TRUE(manager.FindMissionCriteriaByType(mission->PrimaryCriteria()));
        EXPECT_TRUE(IsFilled(mission->Description()));
        const bool saysInOneRun =
            std::ranges::any_of(std::array{"单局", "一局", "连续"}, [&](const char* words) {
                return mission->Description().find(words) != std::string::npos;
            });
        EXPECT_TRUE(mission->m_NumericalTarget == 1 || saysInOneRun == mission->m_InOneRun)
            << "the text must say if the mission counts a single run, and only then: "
            << mission->Description();
        const std::string courier =
            PQLanguage::GetText(CharacterDefines::GetLocalisedName(mission->m_RequiredCharacter));
        EXPECT_NE(mission->Description().find(courier), std::string::npos)
            << "the text must name " << courier << ": " << mission->Description();
        EXPECT_TRUE(Vendor::GetProduct(mission->SkipProductID()));
        const std::vector<Reward*> rewards = mission->Owner().GetAll<Reward>();
        EXPECT_FALSE(rewards.empty());
        for (const Reward* reward : rewards) {
            EXPECT_TRUE(Vendor::GetProduct(reward->ProductID())) << reward->ProductID();
            EXPECT_GT(reward->RewardInteger(), 0);
        }
        const std::string chain = mission->m_IsFTUEMission ? "tutorial" : mission->m_IsChainA ? "A" : "B";
        EXPECT_TRUE(chains[chain].insert(mission->m_ID).second) << "two missions have this m_ID";
    }
    EXPECT_EQ(chains["tutorial"].size(), 3u);
    // With a single mission, completing it would not reset it.
    EXPECT_GE(chains["A"].size(), 2u);
    EXPECT_GE(chains["B"].size(), 2u);

    const Reward* first = manager.GetFTUEMission(0)->Get<Reward>();
    EXPECT_EQ(std::pair(first->ProductID(), first->RewardInteger()),
              std::pair(std::string("KorrinRing"), 25));
}

TEST_F(MissionData, ASkipNeverPaysMoreThanItCosts) {
    Start();
    const VendorProduct& drop = *Vendor::GetProduct(Vendor::ProductNames::SpriteDropProductName);
    const double priceOfCompanion = 100 * drop.GetRawCostValue(drop.GetCostIndexCount() - 1);
    for (const Mission* mission : Scenes::FindAll<Mission>(Object::Include::Inactive)) {
        if (mission->m_IsFTUEMission) continue; // not for sale
        double worth = 0;
        for (const Reward* reward : mission->Owner().GetAll<Reward>())
            worth += WorthOfPrize(reward->ProductID(), reward->RewardInteger(), priceOfCompanion);
        const VendorProduct& skip = *Vendor::GetProduct(mission->SkipProductID());
        ASSERT_GT(skip.GetCostIndexCount(), 0);
        for (int32_t step = 0; step < skip.GetCostIndexCount(); ++step) {
            const VendorProduct::ProductCost price = skip.CalculateCost(step);
            EXPECT_EQ(price.m_type, VendorProduct::ProductCost::Type::KorrinRings);
            EXPECT_GT(price.m_cost * 100, worth) << mission->Name() << " needs a dearer m_skipProductID";
        }
    }
}

// A player who only runs must always get on in one of the two chains.
TEST_F(MissionData, ChainAOnlyNeedsRunning) {
    Start();
    using enum CriteriaType;
    constexpr std::array needsMore{CriteriaUseRevive,
                                   CriteriaSwapCharacters,
                                   CriteriaUseSprite,
                                   CriteriaUseDurableSprite,
                                   CriteriaUseEvolvedSprite,
                                   CriteriaUseConsumableSprite,
                                   CriteriaCharacterLevel,
                                   CriteriaHitVorbek,
                                   CriteriaUsedPowerup,
                                   CriteriaUseMagnet,
                                   CriteriaUseShield,
                                   CriteriaUseX2Multiplier,
                                   CriteriaCollectRingsWithMagnet};
    for (const Mission* mission : Scenes::FindAll<Mission>(Object::Include::Inactive)) {
        if (!mission->m_IsChainA || mission->m_IsFTUEMission) continue;
        SCOPED_TRACE(mission->Name());
        EXPECT_EQ(std::ranges::count(needsMore, mission->PrimaryCriteria()), 0);
        EXPECT_EQ(std::ranges::count(needsMore, mission->SecondaryCriteria()), 0);
        // Everybody owns Velko.
        EXPECT_TRUE(mission->m_RequiredCharacter == Courier::None ||
                    mission->m_RequiredCharacter == Courier::Velko);
    }
}

} // namespace
