#include "content/scoring/Combo.h"
#include "content/scoring/Dashing.h"
#include "content/scoring/StageScoreMultiplier.h"
#include "core/events/PQEventDispatch.h"
#include "platform/window/Screen.h"
#include "presentation/camera/CameraStateMachine.h"
#include "profile/PlayerStateWriter.h"
#include "server/abtests/ABFileParser.h"
#include "tests/RunTest.h"

namespace {

using namespace Zephrun;
using Criteria = Scoring::ScoreCriteria;

class RunScore : public RunTest {
protected:
    static int64_t Points(Criteria criteria) { return Score().GetTotalScoreFromCriteria(criteria); }
    static Combo& Chain() { return *Combo::Instance(); }
    static Dashing& Dash() { return *Dashing::Instance(); }
    void DoubleTap() {
        for (int tap = 0; tap < 2; ++tap) TapAt(Screen::Size() / 2);
    }
};

TEST_F(RunScore, TheDataSetsThePointsByNameAndAnABTestCanChangeOneOfThem) {
    Start();
    const auto points = [](Criteria criteria) { return Score().GetBaseScoreValue(criteria); };
    Score().SetBaseScores("BossMine 500,\n  NearMiss 2.5");
    EXPECT_EQ(points(Criteria::BossMine), 500);
    EXPECT_EQ(points(Criteria::NearMiss), 2.5f);
    EXPECT_EQ(points(Criteria::Hoop), 0);
    for (const char* wrong : {"NearMis 50", "NearMiss", "50, 10", "NearMiss 50 Hoop 50"})
        EXPECT_THROW(Score().SetBaseScores(wrong), Error) << wrong;

    Score().SetBaseScores("NearMiss 50, Hoop 50");
    ABTesting::SetOverrides(ABFileParser::ParseUnencryptedABTestFile(R"({"Scoring": {"points": {
        "component_type": "Scoring", "component_index": 0, "m_baseScoreValues[7]": {"value": "60"}}}})"));
    EXPECT_EQ(points(Criteria::NearMiss), 60);
    EXPECT_EQ(points(Criteria::Hoop), 50);
}

TEST_F(RunScore, AppliesTheMultipliersOfTheMomentAndKeepsFractions) {
    StartOn(PlainRoad);
    NonCriticalPlayerStateWriter().PlayerState.SetGlobalMultiplier(1.25f);
    Scoring::AddScore(Criteria::RingsCollected, 1);
    EXPECT_EQ(Points(Criteria::RingsCollected), 12);
    Scoring::AddScore(Criteria::RingsCollected, 1);
    EXPECT_EQ(Points(Criteria::RingsCollected), 25);
    Runner().SetScoreDoublerMode(true);
    Scoring::AddScore(Criteria::RingsCollected, 2);
    EXPECT_EQ(Points(Criteria::RingsCollected), 75);
    EXPECT_EQ(Score().CurrentHeldRings(), 4);

    Scoring::AddScore(Criteria::Smash, 1);
    Scoring::AddScore(Criteria::Mine, 1);
    EXPECT_EQ(Points(Criteria::ObstacleDestroyed), 250);
    EXPECT_EQ(Points(Criteria::Smash) + Points(Criteria::Mine), 0);
    EXPECT_EQ(Score().GetCharacterScore(CharacterDefines::Type::Velko), Score().GetTotalScore());
    EXPECT_EQ(Score().GetCharacterScore(CharacterDefines::Type::Fenlo), 0);
}

TEST_F(RunScore, AppliesTheStageBonusFromTheTunnelsExit) {
    StartOn(PlainRoad);
    const StageScoreMultiplier& stage = *StageScoreMultiplier::Instance();
    PQEventDispatch::GenerateEvent(EventNames::EnterTunnel);
    const Criteria criteria = *stage.GetNextCriteria();
    const float bonus = stage.GetNextMultiplierValue();
    const auto gain = [&] { return Score().AddSpecificScoreBeforeMultipliers(criteria, 1, 1000); };
    const int32_t gainBefore = gain();
    PQEventDispatch::GenerateEvent(EventNames::ExitTunnel);
    EXPECT_GT(bonus, 1);
    EXPECT_EQ(gain(), gainBefore * bonus);
}

TEST_F(RunScore, CountsDistanceAndTimeExceptOnSuppressedSegmentsAndDuringASwap) {
    StartOn(R"(<segment name="A-1"/><segment name="A-2" m_suppressScoring="true"/><segment name="A-3"/>)",
            15);
    RunTo(0);
    const int64_t distance = GetStat(Stat::DistanceRun_Run), time = GetStat(Stat::TimeRun_Run);
    RunTo(90);
    EXPECT_NEAR(GetStat(Stat::DistanceRun_Run) - distance, 60, 2);
    EXPECT_NEAR(GetStat(Stat::TimeRun_Run) - time, 4000, 100);
    EXPECT_NEAR(Points(Criteria::DistanceCovered), 1.1 * GetStat(Stat::DistanceRun_Run),
                1.5); // Velko's bonus

    const int64_t score = Score().GetTotalScore();
    PQEventDispatch::GenerateEvent(EventNames::StartTeamSwap);
    RunFor(0.5);
    EXPECT_EQ(Score().GetTotalScore(), score);

    Movement().ForceDeath();
    WaitForResults();
    StartRun();
    EXPECT_GT(Score().GetTotalScore(), 0) << "the swap ended with the last run";
}

TEST_F(RunScore, AnEqualOrLowerScoreIsNoNewBestAndASecondRunStartsClean) {
    StartOn(PlainRoad);
    Scoring::AddScore(Criteria::RingsCollected, 30);
    Dash().IncreaseCharge(50);
    Movement().ForceDeath();
    WaitForResults();
    const int64_t best = Score().GetTotalScore();
    EXPECT_TRUE(Score().NewBestScore());
    Scoring::AddScore(Criteria::RingsCollected, 1); // too late to be banked

    StartRun();
    EXPECT_EQ(Score().GetTotalScore(), Points(Criteria::DistanceCovered));
    EXPECT_EQ(Score().CurrentHeldRings(), 0);
    EXPECT_EQ(Dash().GetChargeProgress(), 0);
    Movement().ForceDeath();
    RunUntil([] { return Movement().IsDeadState(); });
    Score().AddSpecificScoreBeforeMultipliers(Criteria::Combo, 1,
                                              static_cast<float>(best - Score().GetTotalScore()));
    WaitForResults();
    EXPECT_TRUE(Score().CurrentScoreIsBestScore());
    EXPECT_FALSE(Score().NewBestScore());
}

TEST_F(RunScore, BankingMultipliesTheHeldRingsByTheStageUpToFive) {
    StartOn(PlainRoad);
    int64_t banked = 0;
    for (const int multiplier : {1, 2, 3, 4, 5, 5}) {
        Scoring::AddScore(Criteria::RingsCollected, 7);
        PQEventDispatch::GenerateEvent(EventNames::StartBankRings);
        EXPECT_EQ(GetStat(Stat::RingsBanked_Run), banked += 7 * multiplier);
        PQEventDispatch::GenerateEvent(EventNames::ExitTunnel);
    }
    Scoring::AddScore(Criteria::RingsCollected, 7);
    Runner().KillPlayer();
    EXPECT_EQ(PlayerState::Instance()->Rings, banked + 7) << "the last rings are paid without the multiplier";
}

TEST_F(RunScore, AProfileWithoutAMultiplierOrCharactersStillPlaysARun) {
    SetRoad(PlainRoad);
    Start();
    PlayerStateWriter writer("Clear");
    writer.PlayerState.SetGlobalMultiplier(0);
    writer.PlayerState.SetCharacterUnlocks(0);
    writer.PlayerState.SetCharacterSlots(std::array<CharacterDefines::Type, Team::Slots>{});
    writer.Dispose();
    Restart();
    StartRun();
    Scoring::AddScore(Criteria::EnemiesDestroyed, 1);
    Movement().ForceDeath();
    WaitForResults();
    EXPECT_EQ(Score().GetTotalScore(), 0);
}

TEST_F(RunScore, AComboRaisesItsBonusEveryFiveEventsAndEndsWithItsWindow) {
    StartOn(PlainRoad);
    Scoring::AddScore(Criteria::RingsCollected, 1);
    EXPECT_EQ(Chain().ComboCount(), 0);
    for (int event = 0; event < 6; ++event) {
        Scoring::AddScore(Criteria::Hoop, 1);
        RunFor(Chain().MaxComboTimer() - 0.1);
    }
    EXPECT_EQ(Chain().ComboLevel(), 1);
    EXPECT_EQ(Points(Criteria::Combo), 5 * 20 + 25);
    RunFor(0.2);
    EXPECT_EQ(Chain().ComboCount(), 0);
    EXPECT_EQ(Chain().MaxComboAmountThisRun(), 6);
}

TEST_F(RunScore, AnABTestCanChangeWhichEventsExtendACombo) {
    StartOn(PlainRoad);
    ABTesting::SetOverrides(ABFileParser::ParseUnencryptedABTestFile(R"({"Scoring": {"combo": {
        "component_type": "Combo", "component_index": 0,
        "m_isComboCriteria[1]": {"value": "True"}, "m_isComboCriteria[9]": {"value": "False"}}}})"));
    Scoring::AddScore(Criteria::Hoop, 1);
    EXPECT_EQ(Chain().ComboCount(), 0);
    Scoring::AddScore(Criteria::RingsCollected, 1);
    Scoring::AddScore(Criteria::NearMiss, 1);
    EXPECT_EQ(Chain().ComboCount(), 2);
}

TEST_F(RunScore, AFrozenComboIsRefilledAndRunsAgainAfterItsDelay) {
    StartOn(PlainRoad);
    Scoring::AddScore(Criteria::Hoop, 1);
    RunFor(0.5);
    Chain().PauseTimer();
    RunFor(5);
    Chain().ResumeTimer(0);
    RunFor(3.9);
    EXPECT_EQ(Chain().ComboTimer(), Chain().MaxComboTimer());
    RunFor(0.2 + Chain().MaxComboTimer());
    EXPECT_EQ(Chain().ComboCount(), 0);
}

TEST_F(RunScore, AComboKeepsItsTimeFromTheBankingUntilThreeSecondsAfterTheSwap) {
    StartOn(PlainRoad);
    Scoring::AddScore(Criteria::Hoop, 1);
    RunFor(0.7);
    PQEventDispatch::GenerateEvent(EventNames::StartBankRings);
    RunFor(2);
    PQEventDispatch::GenerateEvent(EventNames::EndTeamSwap);
    RunFor(2.9);
    EXPECT_NEAR(Chain().ComboTimer(), 0.3, 0.04);
    RunFor(0.5);
    EXPECT_EQ(Chain().ComboCount(), 0);
}

TEST_F(RunScore, AComboThatIsFrozenAtTheEndOfARunDoesNotFreezeTheNext) {
    StartOn(PlainRoad);
    Scoring::AddScore(Criteria::Hoop, 1);
    Chain().PauseTimer();
    Runner().KillPlayer();
    WaitForResults();
    StartRun();
    EXPECT_EQ(Chain().ComboCount(), 0);
    Scoring::AddScore(Criteria::Hoop, 1);
    RunFor(Chain().MaxComboTimer() + 0.1);
    EXPECT_EQ(Chain().ComboCount(), 0);
}

TEST_F(RunScore, ANewTrackEndsTheDisplayOfAChainButNotTheChain) {
    StartOn(PlainRoad);
    Scoring::AddScore(Criteria::Hoop, 1);
    Chain().PauseTimer();
    PQEventDispatch::GenerateEvent(EventNames::ResetRunning);
    EXPECT_EQ(Chain().ComboCount(), 1);
    EXPECT_EQ(Chain().MaxComboAmountThisRun(), 0);
    RunFor(Chain().MaxComboTimer() + 0.1);
    EXPECT_EQ(Chain().ComboCount(), 0);
}

TEST_F(RunScore, ADoubleTapStartsADashOnlyWithAFullMeterWhichThenLastsItsDuration) {
    StartOn(PlainRoad);
    Dash().IncreaseCharge(99.9f);
    DoubleTap();
    EXPECT_FALSE(Dashing::IsDashing());
    EXPECT_EQ(Dash().IncreaseCharge(10), 100);
    RunFor(1);
    DoubleTap();
    ASSERT_TRUE(Dashing::IsDashing());
    RunFor(Runner().DashDuration() - 0.2);
    EXPECT_LT(Dash().IncreaseCharge(50), 10) << "orbs do not extend a dash";
    EXPECT_TRUE(Dashing::IsDashing());
    RunFor(0.3);
    EXPECT_FALSE(Dashing::IsDashing());
    EXPECT_EQ(GetStat(Stat::UsedDash_Run), 1);
    EXPECT_EQ(Dash().IncreaseCharge(10), 10) << "what the full meter could not take is lost";
}

TEST_F(RunScore, ADashThatComesTooLateForACrashKeepsTheMeter) {
    StartOn(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>)");
    Dash().FillDashMeter();
    SetFrameRate(240); // so that there are frames between the contact and the next physics step
    RunUntil([] { return Movement().IsDeathPending(); });
    ASSERT_FALSE(Movement().IsDeadState());
    Dash().RequestDash();
    RunFor(0.1);
    EXPECT_TRUE(Movement().IsDeadState());
    EXPECT_TRUE(Dashing::IsCharged());
}

TEST_F(RunScore, AnEmptyDashGoesOnUntilTheGroundIsSafe) {
    StartOn(R"(<segment name="A-1" Lanes="Gap, Gap, Gap"/><segment name="A-2" Lanes="Gap, Gap, Gap"/>
               <segment name="A-3"/><segment name="A-4"/>)");
    RunTo(-3);
    Dash().RequestInstantDash();
    RunFrame();
    Dash().DepleteDashMeter();
    RunUntil([] { return !Dashing::IsDashing(); });
    EXPECT_NEAR(Distance(), 60, 2);
    EXPECT_FALSE(Movement().IsDeadState());
}

TEST_F(RunScore, ADashPausesInATunnelWithARefund) {
    StartOn(R"(<segment name="A-1"/><segment name="A-2"/>
               <segment name="A-3" m_type="Tunnel" Lanes="Tunnel, Tunnel, Tunnel"/>)");
    RunTo(0);
    Dash().RequestInstantDash();
    RunTo(58);
    const float charge = Dash().GetChargeProgress();
    RunTo(88);
    EXPECT_TRUE(Dashing::IsDashing());
    EXPECT_NEAR(Dash().GetChargeProgress(), charge + 0.15f, 0.04f);
    RunTo(110);
    EXPECT_LT(Dash().GetChargeProgress(), charge);
}

TEST_F(RunScore, ATunnelDropsADashRequestAndADashThatEndsThereDoesNotResume) {
    StartOn(R"(<segment name="A-1"/><segment name="A-2" m_type="Tunnel" Lanes="Tunnel, Tunnel, Tunnel"/>
               <segment name="A-3"/>)");
    RunTo(20);
    Dash().RequestInstantDash();
    RunTo(35);
    ASSERT_TRUE(Dashing::IsDashing());
    Dash().DepleteDashMeter();
    RunTo(40);
    Dash().FillDashMeter();
    Dash().RequestDash();
    RunTo(75);
    EXPECT_EQ(Dash().CurrentState(), Dashing::State::Charged);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Following));
}

} // namespace
