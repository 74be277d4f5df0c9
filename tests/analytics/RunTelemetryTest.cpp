#include "analytics/Telemetry.h"
#include "platform/text/Format.h"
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
    "StageBonus "
    "RunState RunType PersistentMissionID PersistentMissionAction TemporaryMissionID TemporaryMissionAction "
    "CurrentLeague StageScore StageDuration StageDistance PlaysTotal NextStageCharacter XPBeforeRun "
    "StageGoldRingsCollected StageGoldRingsBanked StageKorrinRingsCollected StageOrbsCollected "
    "StagePowerupsTriggeredTimes StageDeaths StageFreeRevivesUsed StagePaidRevivesUsed StageHeadstartUsed "
    "StageDashUsedTimes StageFinalDashUsed GoldRingsMissed KorrinRingsMissed ";

TEST_F(RunTelemetry, ARunAndItsStagesAreLoggedWhenTheResultsOpen) {
    PrepareTeam(None, Velko, Fenlo);
    EquipSprite("dart", SpriteType::Durable, 2);
    EquipSprite("penny", SpriteType::Consumable);
    StartRun();
    m_log.Take();
    SwapTo(2);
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
    EXPECT_EQ(run["LastSegmentID"].empty() || run["LastSegmentID"] == "Unknown", false);
    EXPECT_NEAR(std::stof(run["FPS"]), 60, 2);

    EXPECT_EQ(stage.Keys(), StageKeys);
    EXPECT_EQ(stage["Character"] + stage["CharacterSlotIndex"], "Velko1");
    EXPECT_EQ(stage["StageIndex"] + stage["RunState"] + stage["NextStageCharacter"], "1RunningFenlo");
    EXPECT_EQ(lastStage["StageIndex"] + lastStage["RunState"] + lastStage["NextStageCharacter"],
              "2Ended(no NextStageCharacter)");
    EXPECT_EQ(std::stoll(stage["StageScore"]) + std::stoll(lastStage["StageScore"]), Score().GetTotalScore());
    EXPECT_EQ(stage["RunID"], run["RunID"]);

    StartRun();
    SetHidden(true);
    RunFrame();
    SetHidden(false);
    Runner().KillPlayer();
    WaitForResults();
    const LoggedEvent next = Take("EndRun").at(0);
    EXPECT_NE(next["RunID"], run["RunID"]);
    EXPECT_EQ(next["Sprites"], "dart||") << "the first run used up the other one";
}

// Quitting leaves no later moment to write the file.
TEST_F(RunTelemetry, AnEventRunNamesItsEventAndItsRevivesSurviveQuitting) {
    SetRoad(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-2"/>)");
    Start();
    SetRunSpeed(14);
    SetPremiumRings(2);
    EquipSprite("mercy");
    const auto event = MakeEvent([](EventDef& data) { data.m_eventId = 31; });
    Telemetry::SetRunEvent(event);
    StartEventRun(event);
    SetReviveChoice(ReviveChoice::Pay);
    RunUntil([] { return GetStat(Stat::PaidRevive_Run) == 1; }, 60);
    RunUntil([] { return Movement().CurrentState() == State::Running; });
    EXPECT_TRUE(Take("RunRevive").empty());
    Runner().KillPlayer();
    Stop();

    TelemetryLog log(DataFolder());
    std::string revives;
    for (const LoggedEvent& logged : log.Take()) {
        if (logged.Name == "RunRevive") {
            revives += Format("{0}. {1}, {2}: {3}\n", logged["ReviveIndex"], logged["ReviveType"],
                              logged["ReviveSource"], logged["ReviveCost"]);
            EXPECT_EQ(logged["LastLane"], "Middle");
            EXPECT_FALSE(logged["LastObstacle"].empty());
        } else if (logged.Name == "EndRun") {
            EXPECT_EQ(logged["RunType"] + logged["EventID"], "Event31");
            EXPECT_EQ(logged.Keys().find("Mission"), logged.Keys().find("MissionsCompletedTotal"));
            EXPECT_EQ(logged["FreeRevivesUsed"] + " " + logged["PaidRevivesKRRSpent"], "0|1|0|0 2");
            revives += "end";
        }
    }
    EXPECT_EQ(revives, "1. Free, Sprite Ability: 0\n2. Paid, Korrin Rings: 2\nend");
}

} // namespace
