#include "content/scoring/StageScoreMultiplier.h"

#include "core/events/PQEventDispatch.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"

using namespace Zephrun;

namespace {

using StageBonusTest = EngineTest;

TEST_F(StageBonusTest, TheBonusDrawnInATunnelHoldsFromItsExitUntilItRunsOut) {
    InstantiateXml(R"(<object><StageScoreMultiplier m_possibleCriterias="Hoop" m_possibleMultipliers="3"
                                m_possibleCriteriasDescriptions="LABEL_RINGS" m_duration="1"/></object>)");
    RunFrames(1);
    const StageScoreMultiplier& stage = *StageScoreMultiplier::Instance();
    const auto hoop = Scoring::ScoreCriteria::Hoop;
    PQEventDispatch::GenerateEvent(EventNames::EnterTunnel);
    EXPECT_EQ(stage.GetNextCriteria(), hoop);
    EXPECT_EQ(stage.GetCurrentMultiplier(hoop), 1);

    PQEventDispatch::GenerateEvent(EventNames::ExitTunnel);
    EXPECT_EQ(stage.GetNextCriteria(), std::nullopt);
    EXPECT_EQ(stage.GetCurrentMultiplier(hoop), 3);
    EXPECT_EQ(stage.GetCurrentMultiplier(Scoring::ScoreCriteria::Combo), 1);
    RunFrames(66);
    EXPECT_EQ(stage.GetCurrentMultiplier(hoop), 1);

    EXPECT_EQ(stage.GetCurrentCriteria(), hoop);
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    EXPECT_EQ(stage.GetCurrentCriteria(), std::nullopt) << "the bonus of the last run";
}

} // namespace
