#include "profile/prizes/DistancePrizeManager.h"

#include "profile/prizes/Reward.h"
#include "tests/GameTest.h"

namespace {

using namespace Zephrun;

using DistancePrizes = GameTest;

TEST_F(DistancePrizes, FindTheSpanAndThePrizeOfADistance) {
    ReplaceData("scenes/s_prizes.xml", R"(<scene><object name="prizes">
        <DistancePrizeManager m_distanceThresholds="1, 5, 10, 20" m_distancePrizes="a, b, c"/>
        <object name="a"><Reward m_integer="100"/></object>
        <object name="b"><Reward m_integer="500"/></object>
        <object name="c"><Reward m_integer="1000"/></object></object></scene>)");
    Start();
    const DistancePrizeManager& prizes = *DistancePrizeManager::Instance();

    const struct {
        int32_t Distance, Start, Next, Prize;
    } cases[] = {{0, 0, 1, 0}, {5, 5, 10, 500}, {7, 5, 10, 0}, {10, 0, 0, 1000}, {20, 0, 0, 0}};
    for (const auto& [distance, start, next, amount] : cases) {
        SCOPED_TRACE(distance);
        EXPECT_EQ(prizes.CalcNextDistancePrizeLevelStart(distance), start);
        EXPECT_EQ(prizes.CalcNextDistancePrizeLevel(distance), next);
        const Reward* prize = prizes.GetDistancePrizeForTarget(distance);
        EXPECT_EQ(prize ? prize->RewardInteger() : 0, amount);
    }
    EXPECT_EQ(prizes.GetPrizesForTotalDistance(2, 20),
              std::vector({prizes.GetDistancePrize(1), prizes.GetDistancePrize(2)}));
    EXPECT_FALSE(prizes.GetDistancePrize(3));
}

} // namespace
