#include "content/scoring/Combo.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "screens/hud/GameplayHud.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "store/Vendor.h"
#include "tests/EventFixtures.h"
#include "tests/SwapTest.h"

namespace {

using namespace Zephrun;

// Missions in real runs, with the game's own data.
class MissionRuns : public RunTest {
protected:
    static MissionManager& Manager() { return *MissionManager::Instance(); }
    static std::string Current() { return Manager().GetCurrentMission(true)->Name(); }
    static void WorkOnTheChains() {
        PlayerStateWriter writer("Skipping the tutorial missions");
        Manager().SetFTUEMission(-1, writer);
        writer.Dispose();
        Manager().UpdateIndicies(3);
    }
    static std::string Prizes() {
        std::string prizes;
        for (const InboxManager::InboxItem& item : PlayerState::Instance()->LocalInboxItems)
            prizes += Format("{0} {1}|", item.RewardInteger, item.ProductId);
        return prizes;
    }
};

// The texts must allow for everything that counts.
TEST_F(MissionRuns, CountRingsWithoutAMagnetAndMinesThatHurt) {
    const auto criterion = [](std::string_view key) { return *Manager().FindMissionCriteria(key); };
    StartOn(R"(<segment name="A-1"><use template="track/spring" m_lane="Middle" Distance="5"/>
            <use template="track/spring_rings" m_lane="Middle" Distance="5" m_ownerSpring="spring"/></segment>
        <segment name="P-1"/><segment name="P-2"/>
        <segment name="B-1"><obstacle m_type="Mine" m_lane="Middle" Distance="15"/></segment>)");
    RunUntil([&] { return criterion("magnet_rings").GetProgress() > 0; });
    EXPECT_FALSE(Runner().IsInMagnetMode());
    EXPECT_EQ(criterion("magnet_rings").InfoText().find("磁铁"), std::string::npos);

    RunUntil([] { return GetStat(Stat::DroppedRings_Run) == 1; });
    EXPECT_EQ(criterion("destroy_mines").GetProgress(), 1);
    EXPECT_EQ(criterion("destroy_mines").InfoText().find("清除"), std::string::npos);
}

TEST_F(MissionRuns, CompleteAnnounceAndPayTheFirstMission) {
    StartOn(PlainRoad);
    Mission& mission = *Manager().GetCurrentMission(true);
    EXPECT_EQ(mission.Name(), "FirstRun");
    EXPECT_NEAR(mission.CalculateProgress(), GetStat(Stat::DistanceRun_Run), 1);
    RunUntil([&] { return mission.IsComplete(); });
    EXPECT_EQ(GetStat(Stat::DistanceRun_Run), 100);
    RunUntil([&] { return ScreenText().find(mission.Description()) != std::string::npos; }, 5);
    EXPECT_EQ(Prizes(), "");

    PauseSystem::Instance()->RequestQuit();
    EXPECT_EQ(Prizes(), "25 KorrinRing|40 XP|");
    for (const char* const telemetryStep : {"2.020.000", "2.030.000"})
        EXPECT_EQ(std::ranges::count(PlayerState::Instance()->FTUEActionsTriggered, telemetryStep), 1);
    WaitForResults();
    TapAndWait("continue");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::mission_prize);
    BackAndWait();
    EXPECT_EQ(Current(), "FirstSwap");

    RestartAfterKill();
    EXPECT_EQ(Prizes(), "25 KorrinRing|40 XP|");
    EXPECT_EQ(Current(), "FirstSwap");
    StartRun();
    EXPECT_FALSE(Manager().GetCurrentMission(true)->IsComplete());
}

TEST_F(MissionRuns, PayASkippedMissionAtOnce) {
    Start();
    SetPremiumRings(14);
    WorkOnTheChains();
    EXPECT_EQ(Current(), "Distance500");
    Mission& mission = *Manager().GetCurrentMission(true);
    const auto pay = [&](bool success, PlayerStateWriter* writer, Vendor::VendorContext*) {
        if (!success) return false;
        mission.SetComplete(true);
        Manager().Skipped(mission);
        Manager().StoreCompletedMissionProgress(writer);
        return true;
    };
    Vendor::AttemptPurchase(Vendor::PurchaseContext(mission.SkipProductID()), pay);
    EXPECT_EQ(Prizes(), "150 GoldRing|40 XP|");
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 2);
    Restart();
    EXPECT_EQ(Current(), "Rings200");
    StartRun();
    EXPECT_EQ(Current(), "Rings200");
    EXPECT_EQ(Manager().GetCurrentMission(false)->Name(), "LaneChanges30");
}

TEST_F(MissionRuns, CountOnlyTheScoreOfTheirOwnRun) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_type="CriteriaScore" m_usePlayerStat="false"/></m_criteria></MissionManager>
        <object name="goal"><Mission m_primaryCriteria="CriteriaScore" m_NumericalTarget="5000"/></object>
        </object></scene>)");
    StartOn(PlainRoad);
    Score().AddSpecificScoreBeforeMultipliers(Scoring::ScoreCriteria::EnemiesDestroyed, 1, 4000);
    PauseSystem::Instance()->RequestQuit();
    WaitForResults();
    Manager().GetCurrentMission(true)->m_NumericalTarget = 3000;
    StartRun();
    EXPECT_FALSE(Manager().GetCurrentMission(true)->IsComplete());
}

TEST_F(MissionRuns, CountTheLongestCombo) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_type="CriteriaComboLength" m_usePlayerStat="false"/></m_criteria></MissionManager>
        <object name="goal"><Mission m_primaryCriteria="CriteriaComboLength" m_NumericalTarget="4"/></object>
        </object></scene>)");
    StartOn(PlainRoad);
    const Ref<Mission> mission = Manager().GetCurrentMission(true);
    for (const auto& [hits, expected] : {std::pair(2, 2), {3, 3}, {1, 3}, {4, 4}}) {
        for (int i = 0; i < hits; ++i) Scoring::AddScore(Scoring::ScoreCriteria::EnemiesDestroyed, 1);
        RunFrame();
        EXPECT_EQ(mission->CalculateProgress(), expected);
        EXPECT_EQ(mission->IsComplete(), expected == 4);
        Combo::Instance()->BreakCombo();
    }
}

TEST_F(MissionRuns, CountTheRingsThatAreBankedWhenTheRunEnds) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_type="CriteriaBankRings" m_playerStat="RingsBanked_Run"/></m_criteria></MissionManager>
        <object name="goal"><Mission m_primaryCriteria="CriteriaBankRings" m_NumericalTarget="10"/>
            <Reward m_productId="XP" m_integer="5"/></object></object></scene>)");
    StartOn(PlainRoad);
    Score().SetCurrentHeldRings(10);
    PauseSystem::Instance()->RequestQuit();
    EXPECT_EQ(Prizes(), "5 XP|");
}

TEST_F(MissionRuns, PayCompletedMissionsWhenTheGameIsClosedDuringTheRun) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_key="distance"/></m_criteria></MissionManager>
        <object name="first"><Mission m_NumericalTarget="10"/><Reward m_productId="XP" m_integer="5"/></object>
        <object name="second"><Mission m_ID="1" m_NumericalTarget="10"/><Reward m_productId="XP" m_integer="6"/></object>
        </object></scene>)");
    StartOn(PlainRoad);
    RunUntil([] { return Manager().GetCurrentMission(true)->IsComplete(); });
    SetHidden(true);
    RunFrame();
    RestartAfterKill();
    EXPECT_EQ(Prizes(), "5 XP|");
    EXPECT_EQ(Current(), "second");

    StartRun();
    RunUntil([] { return Manager().GetCurrentMission(true)->IsComplete(); });
    Engine::Get().Quit();
    Restart();
    EXPECT_EQ(Prizes(), "5 XP|6 XP|");
    EXPECT_EQ(Current(), "first");
}

TEST_F(MissionRuns, CompletedBeforeACrashArePaidByTheNextStart) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_key="distance"/></m_criteria></MissionManager>
        <object name="first"><Mission m_NumericalTarget="10"/><Reward m_productId="XP" m_integer="5"/></object>
        <object name="second"><Mission m_ID="1" m_NumericalTarget="10"/></object></object></scene>)");
    StartOn(PlainRoad);
    RunUntil([] { return Manager().GetCurrentMission(true)->IsComplete(); });
    PQPropertyStore::Save();
    RestartAfterKill();
    EXPECT_EQ(Prizes(), "5 XP|");
    EXPECT_EQ(Current(), "second");
}

TEST_F(MissionRuns, OfAnInterruptedRunDoNotCountForOthers) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_key="distance"/></m_criteria></MissionManager>
        <object name="long"><Mission m_NumericalTarget="1000"/></object></object></scene>)");
    StartOn(PlainRoad);
    RunUntil([] { return GetStat(Stat::DistanceRun_Run) > 10; });
    SetHidden(true);
    RunFrame();
    // An update of the game changes its missions.
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_key="distance"/></m_criteria></MissionManager>
        <object name="short"><Mission m_NumericalTarget="10"/><Reward m_productId="XP" m_integer="5"/></object>
        </object></scene>)");
    RestartAfterKill();
    EXPECT_EQ(Prizes(), "");
}

TEST_F(MissionRuns, GoOnAfterASave) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_key="bank_rings" m_type="CriteriaBankRings" m_playerStat="RingsBanked_Run"/>
        <item m_key="distance"/></m_criteria></MissionManager>
        <object name="goal"><Mission m_NumericalTarget="1000" m_secondaryCriteria="CriteriaBankRings"
            m_secondaryFunction="MustBeEqualToSecondaryCriteria"/></object></object></scene>)");
    StartOn(PlainRoad);
    Mission& mission = *Manager().GetCurrentMission(true);
    RunUntil([&] { return mission.CalculateProgress() > 10; });
    Score().SetCurrentHeldRings(5);
    PQPropertyStore::Save();
    EXPECT_GT(mission.CalculateProgress(), 10);
}

TEST_F(MissionRuns, DoNotReachIntoAnEventRun) {
    StartOn(PlainRoad);
    RunUntil([] { return Manager().GetCurrentMission(true)->IsComplete(); });
    PauseSystem::Instance()->RequestQuit();
    WaitForResults();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::landing, true);
    WaitForPages();
    ASSERT_TRUE(Manager().IsActive());
    GameFlow::Instance()->GameStartSelected(RunType::Event, MakeEvent());
    RunUntil(GameFlow::RunInProgress);
    EXPECT_FALSE(Manager().IsActive());
    EXPECT_FALSE(Manager().GetCurrentMission(true)->Owner().IsActive());
}

TEST_F(MissionRuns, CanEndTheRun) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_key="distance"/></m_criteria></MissionManager>
        <object name="goal"><Mission m_NumericalTarget="50" m_endRunOnCompletion="true"/>
            <Reward m_productId="XP" m_integer="5"/></object></object></scene>)");
    StartOn(PlainRoad);
    RunUntil([] { return !GameFlow::RunInProgress(); });
    EXPECT_EQ(GetStat(Stat::DistanceRun_Run), 50);
    EXPECT_EQ(Prizes(), "5 XP|");
    WaitForResults();
    EXPECT_EQ(GetStat(Stat::DistanceRun_Run), 50);
}

using MissionsInATeamSwap = SwapTest;

TEST_F(MissionsInATeamSwap, CountTheRequiredCharacterOnly) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager><m_criteria>
        <item m_key="distance"/></m_criteria></MissionManager><object name="goal"><Mission
            m_NumericalTarget="9000" m_InOneRun="false" m_RequiredCharacter="Velko"/></object></object></scene>)");
    StartWithTeam(Pella, Velko, None);
    const auto expectOwnDistance = [] {
        constexpr double swapFrames = 2; // the team tells of the swap a moment after it
        EXPECT_NEAR(MissionManager::Instance()->GetCurrentMission(true)->CalculateProgress(),
                    GetStat(Stat::Velko_DistanceRun_Run), swapFrames);
    };
    for (int swap = 0; swap < 2; ++swap) {
        SwapTo(0);
        RunFor(1);
        expectOwnDistance();
    }
    PauseSystem::Instance()->RequestPause(true);
    WaitForPages();
    expectOwnDistance();
}

TEST_F(MissionsInATeamSwap, AreNotAnnouncedAfterTheRun) {
    StartWithTeam(Pella, Velko, None);
    WaitFor(SwapState::Selecting);
    WaitForPages();
    std::string& announced = Scenes::FindFirst<GameplayHud>()->MissionText;
    announced.clear();
    MissionManager::Instance()->Completed(*MissionManager::Instance()->GetCurrentMission(true));
    Runner().KillPlayer();
    RunFor(5);
    EXPECT_EQ(announced, "");
}

} // namespace
