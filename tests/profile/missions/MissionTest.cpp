#include "profile/missions/Mission.h"

#include "core/events/PQEventDispatch.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/Team.h"
#include "tests/GameTest.h"

namespace {

using namespace Zephrun;
using enum PlayerStats::GenericStat;

// Plays missions without a run: the tests report the statistics themselves.
class Missions : public GameTest {
protected:
    void StartWith(std::string_view missions) {
        ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
            <item m_key="jump" m_type="CriteriaJump" m_playerStat="JumpedInTheAir_Run"/>
            <item m_key="distance" m_type="CriteriaDistance" m_playerStat="DistanceRun_Run"/>
            <item m_key="lanes" m_type="CriteriaChangeLanes" m_playerStat="ChangedLane_Run"/>
            <item m_key="level" m_type="CriteriaCharacterLevel" m_usePlayerStat="false"/>
            </m_criteria></MissionManager>)" + std::string(missions) +
                                                 "</object></scene>");
        Start();
    }
    void Count(PlayerStats::GenericStat what, int64_t amount) {
        PlayerStats::IncreaseStatBy(what, amount);
        RunFrame();
    }
    static void StartRunWithMissions() {
        PlayerStats::Instance()->ResetStatsPerRun();
        Manager().StartMissions();
    }
    static void EndRun() {
        PlayerStateWriter writer("End of the test's run");
        Manager().EndMissions(writer);
        writer.Dispose();
        Manager().ProcessEndRun(3);
    }
    static void PutInTheMiddle(Courier character) {
        Object* standIn = &Object::Make("runner");
        Team::Instance()->InitialiseCharacters({nullptr, standIn, nullptr},
                                               {Courier::None, character, Courier::None});
    }

    static MissionManager& Manager() { return *MissionManager::Instance(); }
    static Mission& Current(bool isChainA = true) { return *Manager().GetCurrentMission(isChainA); }
    static const PlayerState& Profile() { return *PlayerState::Instance(); }
    static std::string Prizes() {
        std::string prizes;
        for (const InboxManager::InboxItem& item : Profile().LocalInboxItems)
            prizes += Format("{0} {1}|", item.RewardInteger, item.ProductId);
        return prizes;
    }
};

TEST_F(Missions, CountWithinARunOrOverSeveralRuns) {
    StartWith(R"(
        <object name="short"><Mission m_primaryCriteria="CriteriaJump" m_NumericalTarget="10"/></object>
        <object name="long"><Mission m_IsChainA="false" m_InOneRun="false" m_primaryCriteria="CriteriaDistance"
                                     m_NumericalTarget="100"/></object>)");
    PlayerStats::IncreaseStatBy(JumpedInTheAir, 4);
    Manager().StartMissions();
    Count(JumpedInTheAir, 9);
    Count(DistanceRun, 30);
    EXPECT_EQ(Current().CalculateProgress(), 9);
    EXPECT_FALSE(Current().IsComplete());
    EndRun();

    Restart();
    StartRunWithMissions();
    EXPECT_EQ(Current().CalculateProgress(), 0);
    Count(DistanceRun, 25);
    EXPECT_FLOAT_EQ(Current(false).CalculateProgressFactor(), 0.55f);
    EndRun();
    EXPECT_EQ(Profile().ChainBMissionProgress, 55);
    EXPECT_EQ(Profile().ChainBMissionRuns, 2);

    StartRunWithMissions();
    Count(JumpedInTheAir, 10);
    EXPECT_TRUE(Current().IsComplete());
    EXPECT_EQ(Manager().LastComplete, &Current());
}

TEST_F(Missions, CompleteWithTheNextCountIfAnUpdateLoweredTheTarget) {
    StartWith(R"(<object name="A0"><Mission m_InOneRun="false" m_primaryCriteria="CriteriaDistance"
                                           m_NumericalTarget="100"/></object>
                 <object name="A1"><Mission m_ID="1" m_NumericalTarget="10"/></object>)");
    PlayerStateWriter writer("Test");
    writer.PlayerState.SetChainAMissionProgress(200);
    writer.Dispose();
    Current().GetProgressFromPlayerState();
    EXPECT_LT(Current().CalculateProgressFactor(), 1) << "the player could buy a completed mission";
    StartRunWithMissions();
    Count(DistanceRun, 1);
    EXPECT_TRUE(Current().IsComplete());
    EndRun();
    EXPECT_EQ(Current().Name(), "A1");
    EXPECT_EQ(Profile().ChainAMissionProgress, 0);
}

TEST_F(Missions, StartAgainWhenTheSecondaryCriterionFails) {
    StartWith(R"(
        <object name="lane"><Mission m_primaryCriteria="CriteriaDistance" m_NumericalTarget="50"
            m_secondaryFunction="MustBeEqualToSecondaryCriteria" m_secondaryCriteria="CriteriaChangeLanes"/></object>
        <object name="level"><Mission m_IsChainA="false" m_primaryCriteria="CriteriaDistance" m_NumericalTarget="50"
            m_secondaryFunction="MustBeAtLeastSecondaryCriteria" m_secondaryCriteria="CriteriaCharacterLevel"
            m_secondaryTarget="3"/></object>)");
    StartRunWithMissions();
    Count(DistanceRun, 40);
    Count(ChangedLane, 1);
    Count(DistanceRun, 49);
    EXPECT_EQ(Current().CalculateProgress(), 49);
    EXPECT_EQ(Current(false).CalculateProgress(), 0);
    Count(DistanceRun, 1);
    EXPECT_TRUE(Current().IsComplete());
    EXPECT_FALSE(Current(false).IsComplete());
}

TEST_F(Missions, CountOnlyWhileTheRequiredCharacterRuns) {
    StartWith(R"(<object name="pella"><Mission m_RequiredCharacter="Pella" m_primaryCriteria="CriteriaJump"
                                               m_NumericalTarget="10" m_descriptionId="MISSION_JUMPING"/></object>)");
    EXPECT_EQ(Current().Description(), "跳跃10次");
    const auto swapTo = [](Courier character) {
        PutInTheMiddle(character);
        PQEventDispatch::GenerateEvent(EventNames::TeamSwapCharacterSelected);
    };
    PutInTheMiddle(Courier::Pella);
    StartRunWithMissions();
    Count(JumpedInTheAir, 6);
    swapTo(Courier::Velko);
    Count(JumpedInTheAir, 20);
    EXPECT_EQ(Current().CalculateProgress(), 6);
    swapTo(Courier::Pella);
    Count(JumpedInTheAir, 3);
    EXPECT_EQ(Current().CalculateProgress(), 9);
    Count(JumpedInTheAir, 1);
    EXPECT_TRUE(Current().IsComplete());
}

TEST_F(Missions, PayOnceAndMoveOnToTheNext) {
    StartWith(R"(
        <object name="B1"><Mission m_ID="1" m_IsChainA="false" m_NumericalTarget="10"/></object>
        <object name="B0"><Mission m_IsChainA="false" m_NumericalTarget="10"/></object>
        <object name="A0"><Mission m_NumericalTarget="10"/><Reward m_productId="XP" m_integer="5"/></object>
        <object name="tutorial"><Mission m_IsFTUEMission="true" m_InOneRun="false" m_NumericalTarget="10"/>
            <Reward m_productId="KorrinRing" m_integer="25"/><Reward m_productId="SilverBox" m_integer="2"/></object>)");
    const auto name = [](const Mission* mission) { return mission ? mission->Name() : "none"; };
    const auto current = [&] {
        return name(Manager().GetCurrentMission(true)) + " " + name(Manager().GetCurrentMission(false));
    };
    StartRunWithMissions();
    EXPECT_EQ(current(), "tutorial none");
    Count(DistanceRun, 4);
    EndRun();
    EXPECT_EQ(Profile().ChainAMissionProgress, 4);

    StartRunWithMissions();
    Count(DistanceRun, 6);
    Manager().StoreCompletedMissionProgress(nullptr); // the player pauses
    Manager().StoreCompletedMissionProgress(nullptr);
    EXPECT_TRUE(Manager().PrepareForResults());
    EndRun();
    EXPECT_EQ(Prizes(), "25 KorrinRing|1 SilverBox|1 SilverBox|");
    EXPECT_EQ(Profile().ChainAMissionProgress, 0) << "the tutorial's progress counts for chain A";
    EXPECT_EQ(Profile().ChainAMissionRuns, 0);
    EXPECT_EQ(current(), "A0 B0");

    for (const char* const expected : {"A0 B1", "A0 B0"}) {
        StartRunWithMissions();
        Current(false).SetComplete(true);
        Manager().Skipped(Current(false));
        Manager().Skipped(Current(false)); // a second tap
        EndRun();
        EXPECT_EQ(current(), expected);
        EXPECT_FALSE(Current(false).IsComplete());
    }
    int32_t completed = 0, total = 0;
    Manager().GetOverallMissionProgress(completed, total);
    EXPECT_EQ(std::pair(completed, total), std::pair(2, 4));
}

TEST_F(Missions, StopWhenTheProfileIsReplacedDuringTheRun) {
    StartWith(R"(<object name="A0"><Mission m_NumericalTarget="10"/></object>
                 <object name="A1"><Mission m_ID="1" m_NumericalTarget="10"/></object>
                 <object name="B0"><Mission m_IsChainA="false" m_NumericalTarget="5"/>
                     <Reward m_productId="XP" m_integer="5"/></object>
                 <object name="B1"><Mission m_ID="1" m_IsChainA="false" m_NumericalTarget="5"/></object>
                 <object name="B2"><Mission m_ID="2" m_IsChainA="false" m_NumericalTarget="5"/></object>)");
    StartRunWithMissions();
    const Mission& started = Current();
    Count(DistanceRun, 5);
    EXPECT_TRUE(Current(false).IsComplete());
    PlayerState otherDevice = Profile();
    otherDevice.ChainAMission = otherDevice.ChainBMission = 1;
    PlayerStateManager::Instance()->OnDownloadedNewState(PlayerStateDictionary::FromPlayerState(otherDevice),
                                                         2);
    Count(DistanceRun, 5);
    EndRun();
    EXPECT_FALSE(started.IsComplete());
    EXPECT_EQ(Current().Name(), "A1");
    EXPECT_EQ(Current(false).Name(), "B1") << "B0 was paid on the other device";
    EXPECT_EQ(Prizes(), "");
}

TEST_F(Missions, AreOpenAgainWhenAnOlderProfileReplacesTheirCompletion) {
    StartWith(R"(<object name="A0"><Mission m_NumericalTarget="10"/></object>
                 <object name="A1"><Mission m_ID="1" m_NumericalTarget="10"/></object>)");
    const PlayerStateDictionary older = PlayerStateManager::Instance()->CurrentDictionary();
    StartRunWithMissions();
    Count(DistanceRun, 10);
    EndRun();
    ASSERT_EQ(Current().Name(), "A1");
    PlayerStateManager::Instance()->OnDownloadedNewState(older, 2);
    EXPECT_EQ(Current().Name(), "A0");
    EXPECT_FALSE(Current().IsComplete());
    EXPECT_FALSE(Manager().PrepareForResults());
}

TEST_F(Missions, BearBrokenIndicesInTheProfile) {
    StartWith(R"(<object name="A0"><Mission m_NumericalTarget="10"/></object>
                 <object name="tutorial"><Mission m_IsFTUEMission="true" m_NumericalTarget="10"/></object>)");
    for (const int32_t index : {-1, 7, INT32_MAX, INT32_MIN}) {
        PlayerStateWriter writer("Breaking the indices");
        writer.PlayerState.SetFTUEMission(index);
        writer.PlayerState.SetChainAMission(index);
        writer.Dispose();
        StartRunWithMissions();
        RunFrame();
        EXPECT_FALSE(Manager().GetCurrentMission(true));
        EXPECT_EQ(Manager().GetNextMissionIndex(true), 0) << index;
        EndRun();
    }
}

} // namespace
