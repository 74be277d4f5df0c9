#include "analytics/Telemetry.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/MissionManager.h"
#include "tests/EventFixtures.h"
#include "tests/SwapTest.h"
#include "tests/analytics/SentTelemetry.h"

namespace {

using namespace Zephrun;

class RunTelemetry : public SwapTest {
protected:
    // "-" if the event does not have the key.
    static std::string ValueOf(const SentEvent& event, std::string_view key) {
        std::string value = event.Get({key});
        value.pop_back();
        return value;
    }
    SentTelemetry m_log{DataFolder()};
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
    EXPECT_TRUE(m_log.Take().empty()) << "writing a file could delay a frame of the run";
    const int64_t firstDistance = PlayerStats::GetStatForCharacter(Stat::DistanceRun_Run, Velko);
    Runner().KillPlayer();
    WaitForResults();

    std::vector<SentEvent> events = m_log.Take();
    std::erase_if(events, [](const SentEvent& event) { return event.Get({"RunID"}) == "-|"; });
    ASSERT_EQ(events.size(), 3);
    const SentEvent &stage = events[0], &run = events[1], &lastStage = events[2];
    EXPECT_EQ(stage.Type + run.Type + lastStage.Type, "RunStageEndEndRunRunStageEnd");

    EXPECT_EQ(run.Keys(), EndRunKeys);
    EXPECT_EQ(run.Get({"RunID"}).size(), 37);
    EXPECT_EQ(ValueOf(run, "Characters"), "Velko|Fenlo|");
    EXPECT_EQ(ValueOf(run, "Sprites"), "penny|dart|");
    EXPECT_EQ(ValueOf(run, "SpriteTypes"), "Consumable|Durable|");
    EXPECT_TRUE(ValueOf(run, "SpriteLevels").ends_with("|3|")) << ValueOf(run, "SpriteLevels");
    EXPECT_EQ(ValueOf(run, "RunStatus") + " " + ValueOf(run, "RunType"), "Completed FreeRun");
    EXPECT_EQ(ValueOf(run, "LastCharacter"), "Fenlo");
    EXPECT_EQ(ValueOf(run, "RunScore"), ToText(Score().GetTotalScore()));
    EXPECT_EQ(ValueOf(run, "RunDistancePerCharacter"),
              Format("{0}|{1}|", firstDistance, GetStat(Stat::DistanceRun_Run) - firstDistance));
    EXPECT_EQ(ValueOf(run, "LastSectionID"), "Section: Exit");
    EXPECT_NEAR(std::stof(ValueOf(run, "FPS")), 60, 2);

    EXPECT_EQ(stage.Keys(), StageKeys);
    EXPECT_EQ(ValueOf(stage, "Character") + ValueOf(stage, "CharacterSlotIndex"), "Velko1");
    EXPECT_EQ(ValueOf(stage, "StageIndex") + ValueOf(stage, "RunState") +
                  ValueOf(stage, "NextStageCharacter"),
              "1RunningFenlo");
    EXPECT_EQ(ValueOf(lastStage, "StageIndex") + ValueOf(lastStage, "RunState") +
                  ValueOf(lastStage, "NextStageCharacter"),
              "2Ended-");
    EXPECT_EQ(std::stoll(ValueOf(stage, "StageScore")) + std::stoll(ValueOf(lastStage, "StageScore")),
              Score().GetTotalScore());
    EXPECT_EQ(ValueOf(stage, "RunID"), ValueOf(run, "RunID"));

    StartRun();
    Runner().KillPlayer();
    WaitForResults();
    const SentEvent next = m_log.Take("EndRun").at(0);
    EXPECT_NE(ValueOf(next, "RunID"), ValueOf(run, "RunID"));
    EXPECT_EQ(ValueOf(next, "Sprites"), "dart||") << "the first run used up the other one";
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
    EXPECT_TRUE(m_log.Take("RunRevive").empty());

    SetHidden(true);
    RunFrame();
    std::string revives;
    for (const SentEvent& revive : m_log.Take("RunRevive")) {
        revives +=
            Format("{0}. {1}, {2}: {3}\n", ValueOf(revive, "ReviveIndex"), ValueOf(revive, "ReviveType"),
                   ValueOf(revive, "ReviveSource"), ValueOf(revive, "ReviveCost"));
        EXPECT_EQ(ValueOf(revive, "LastLane"), "Middle");
        EXPECT_FALSE(ValueOf(revive, "LastObstacle").empty());
    }
    EXPECT_EQ(revives, "1. Free, Sprite Ability: 0\n2. Paid, Korrin Rings: 2\n");

    SetHidden(false);
    RunFrame();
    Runner().KillPlayer();
    Stop(); // before the menus open
    const std::vector<SentEvent> ends = m_log.Take("EndRun");
    ASSERT_EQ(ends.size(), 1);
    EXPECT_EQ(ValueOf(ends[0], "RunType") + " " + ValueOf(ends[0], "EventID"), "Event 31");
    EXPECT_EQ(ValueOf(ends[0], "PersistentMissionID"), "-");
    EXPECT_EQ(ValueOf(ends[0], "FreeRevivesUsed") + " " + ValueOf(ends[0], "PaidRevivesKRRSpent"),
              "0|1|0|0 2");
}

} // namespace
