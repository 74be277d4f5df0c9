#include "analytics/Telemetry.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/MissionManager.h"
#include "tests/EventFixtures.h"
#include "tests/SwapTest.h"
#include "tests/analytics/TelemetryLog.h"

namespace {

using namespace Zephrun;

class RunTelemetry : public SwapTest {
protected:
    // Returns the events with this name that were logged since the last call, and drops the others.
    std::vector<LoggedEvent> Take(std::string_view name) {
        std::vector<LoggedEvent> events = m_log.Take();
        std::erase_if(events, [&](const LoggedEvent& event) { return event.Name != name; });
        return events;
    }

    TelemetryLog m_log{DataFolder()};
};

// The analysts' reports rely on the keys and their order.
constexpr std::string_view EndRunKeys =
    "RunID Characters CharacterLevels Sprites SpriteLevels SpriteTypes RunStatus RunType PersistentMissionID "
    "PersistentMissionAction TemporaryMissionID TemporaryMissionAction CurrentLeague RunScore "
    "RunScorePerCharacter RunJunctions TunnelsMissed RunDistance RunDistancePerCharacter HeadstartUsed "
    "DashUsedTimes DashUsedTimesPerCharacter FinalDashUsed RunDeaths RunDeathsPerCharacter LastCharacter "
    "LastCharacterSpeed LastObstacle LastDifficulty LastSectionID LastSegmentID LastLane GlobalMultiplier "
    "XPBeforeRun FreeRevivesUsed PaidRevivesUsed PaidRevivesKRRSpent GoldRingsCollected GoldRingsBanked "
    "KorrinRingsCollected OrbsCollected PowerupsTriggeredTimes RunDistanceTotal PlaysTotal "
    "MissionsCompletedTotal MissionsSkippedTotal RunDuration RunDurationTotal SpriteInventoryState "
    "GoldRingsBalanceStart KorrinRingsBalanceStart GoldRingsMissed KorrinRingsMissed EnemiesDestroyed "
    "RailsDistance Avoidances HoopsEntered FPS MaxCombos Tickets ";
constexpr std::string_view StageKeys =
    "RunID Character CharacterLevel CharacterSlotIndex Sprites SpriteLevels SpriteTypes StageIndex "
    "StageBonus RunState RunType PersistentMissionID PersistentMissionAction TemporaryMissionID "
    "TemporaryMissionAction CurrentLeague StageScore StageDuration StageDistance PlaysTotal "
    "NextStageCharacter XPBeforeRun "
    "StageGoldRingsCollected StageGoldRingsBanked StageKorrinRingsCollected StageOrbsCollected "
    "StagePowerupsTriggeredTimes StageDeaths StageFreeRevivesUsed StagePaidRevivesUsed StageHeadstartUsed "
    "StageDashUsedTimes StageFinalDashUsed GoldRingsMissed KorrinRingsMissed ";

TEST_F(RunTelemetry, ARunAndItsStagesAreLoggedWhenTheResultsOpen) {
    PrepareTeam(None, Velko, Fenlo);
    EquipSprite("dart", SpriteType::Durable, 2);
    EquipSprite("penny", SpriteType::Consumable);
    {
        PlayerStateWriter writer("Skipping the tutorial missions");
        MissionManager::Instance()->SetFTUEMission(-1, writer);
        writer.Dispose();
        MissionManager::Instance()->UpdateIndicies(MissionManager::BothChains);
    }
    StartRun();
    m_log.Take();
    SwapTo(0);
    LeaveTunnel();
    RunFor(1);
    EXPECT_EQ(m_log.TakeNames(), "") << "writing a file could delay a frame of the run";
    const int64_t firstDistance = PlayerStats::GetStatForCharacter(Stat::DistanceRun_Run, Velko);
    Runner().KillPlayer();
    WaitForResults();

    std::vector<LoggedEvent> events = m_log.Take();
    std::erase_if(events, [](const LoggedEvent& event) { return event["RunID"].starts_with("("); });
    ASSERT_EQ(events.size(), 3);
    const LoggedEvent &stage = events[0], &run = events[1], &lastStage = events[2];
    EXPECT_EQ(stage.Name + run.Name + lastStage.Name, "RunStageEndEndRunRunStageEnd");

    EXPECT_EQ(run.Keys(), EndRunKeys);
    EXPECT_EQ(run["RunID"].size(), 36);
    EXPECT_EQ(run["Characters"], "Velko|Fenlo|");
    EXPECT_EQ(run["Sprites"], "penny|dart|");
    EXPECT_EQ(run["SpriteTypes"], "Consumable|Durable|");
    EXPECT_TRUE(run["SpriteLevels"].ends_with("|3|")) << run["SpriteLevels"];
    EXPECT_EQ(run["RunStatus"] + " " + run["RunType"], "Completed FreeRun");
    EXPECT_EQ(run["LastCharacter"], "Fenlo");
    EXPECT_EQ(run["RunScore"], ToText(Score().GetTotalScore()));
    EXPECT_EQ(run["RunDistancePerCharacter"],
              Format("{0}|{1}|", firstDistance, GetStat(Stat::DistanceRun_Run) - firstDistance));
    EXPECT_EQ(run["LastSectionID"], "Section: Exit");
    EXPECT_NEAR(std::stof(run["FPS"]), 60, 2);

    EXPECT_EQ(stage.Keys(), StageKeys);
    EXPECT_EQ(stage["Character"] + stage["CharacterSlotIndex"], "Velko1");
    EXPECT_EQ(stage["StageIndex"] + stage["RunState"] + stage["NextStageCharacter"], "1RunningFenlo");
    EXPECT_EQ(lastStage["StageIndex"] + lastStage["RunState"] + lastStage["NextStageCharacter"],
              "2Ended(no NextStageCharacter)");
    EXPECT_EQ(std::stoll(stage["StageScore"]) + std::stoll(lastStage["StageScore"]), Score().GetTotalScore());
    EXPECT_EQ(stage["RunID"], run["RunID"]);

    StartRun();
    Runner().KillPlayer();
    WaitForResults();
    const LoggedEvent next = Take("EndRun").at(0);
    EXPECT_NE(next["RunID"], run["RunID"]);
    EXPECT_EQ(next["Sprites"], "dart||") << "the first run used up the other one";
}

TEST_F(RunTelemetry, RevivesAreLoggedWhenTheGameIsSuspendedAndAnEventRunsEndWhenItQuits) {
    SetRoad(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-2"/>)");
    Start();
    SetRunSpeed(14);
    SetPremiumRings(2);
    EquipSprite("mercy");
    SetReviveChoice(ReviveChoice::Pay);
    const auto event = MakeEvent([](EventDef& data) { data.m_eventId = 31; });
    Telemetry::SetRunEvent(event);
    StartEventRun(event);
    RunUntil([] { return GetStat(Stat::PaidRevive_Run) == 1; }, 60);
    EXPECT_TRUE(Take("RunRevive").empty());

    SetHidden(true);
    RunFrame();
    std::string revives;
    for (const LoggedEvent& revive : Take("RunRevive")) {
        revives += Format("{0}. {1}, {2}: {3}\n", revive["ReviveIndex"], revive["ReviveType"],
                          revive["ReviveSource"], revive["ReviveCost"]);
        EXPECT_EQ(revive["LastLane"], "Middle");
        EXPECT_FALSE(revive["LastObstacle"].empty());
    }
    EXPECT_EQ(revives, "1. Free, Sprite Ability: 0\n2. Paid, Korrin Rings: 2\n");

    SetHidden(false);
    RunFrame();
    Runner().KillPlayer();
    Stop(); // before the menus open
    const std::vector<LoggedEvent> ends = Take("EndRun");
    ASSERT_EQ(ends.size(), 1);
    EXPECT_EQ(ends[0]["RunType"] + " " + ends[0]["EventID"], "Event 31");
    EXPECT_EQ(ends[0]["PersistentMissionID"], "(no PersistentMissionID)");
    EXPECT_EQ(ends[0]["FreeRevivesUsed"] + " " + ends[0]["PaidRevivesKRRSpent"], "0|1|0|0 2");
}

} // namespace
