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
    EXPECT_EQ(run.Value("Characters"), "Velko|Fenlo|");
    EXPECT_EQ(run.Value("Sprites"), "penny|dart|");
    EXPECT_EQ(run.Value("SpriteTypes"), "Consumable|Durable|");
    EXPECT_TRUE(run.Value("SpriteLevels").ends_with("|3|")) << run.Value("SpriteLevels");
    EXPECT_EQ(run.Value("RunStatus") + " " + run.Value("RunType"), "Completed FreeRun");
    EXPECT_EQ(run.Value("LastCharacter"), "Fenlo");
    EXPECT_EQ(run.Value("HeadstartUsed"), "0");
    EXPECT_EQ(run.Value("RunScore"), ToText(Score().GetTotalScore()));
    EXPECT_EQ(run.Value("RunDistancePerCharacter"),
              Format("{0}|{1}|", firstDistance, GetStat(Stat::DistanceRun_Run) - firstDistance));
    EXPECT_EQ(run.Value("LastSectionID"), "Section: Exit");
    EXPECT_NEAR(std::stof(run.Value("FPS")), 60, 2);

    EXPECT_EQ(stage.Keys(), StageKeys);
    EXPECT_EQ(stage.Get({"Character", "CharacterSlotIndex"}), "Velko|1|");
    EXPECT_EQ(lastStage.Get({"Character", "CharacterSlotIndex"}), "Fenlo|2|");
    EXPECT_EQ(stage.Value("StageIndex") + stage.Value("RunState") + stage.Value("NextStageCharacter"),
              "1RunningFenlo");
    EXPECT_EQ(lastStage.Value("StageIndex") + lastStage.Value("RunState") +
                  lastStage.Value("NextStageCharacter"),
              "2Ended-");
    EXPECT_EQ(std::stoll(stage.Value("StageScore")) + std::stoll(lastStage.Value("StageScore")),
              Score().GetTotalScore());
    EXPECT_EQ(stage.Value("RunID"), run.Value("RunID"));

    StartRun();
    Runner().KillPlayer();
    WaitForResults();
    const SentEvent next = m_log.Take("EndRun").at(0);
    EXPECT_NE(next.Value("RunID"), run.Value("RunID"));
    EXPECT_EQ(next.Value("Sprites"), "dart||") << "the first run used up the other one";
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
        revives += Format("{0}. {1}, {2}: {3}\n", revive.Value("ReviveIndex"), revive.Value("ReviveType"),
                          revive.Value("ReviveSource"), revive.Value("ReviveCost"));
        EXPECT_EQ(revive.Value("LastLane"), "Middle");
        EXPECT_FALSE(revive.Value("LastObstacle").empty());
    }
    EXPECT_EQ(revives, "1. Free, Sprite Ability: 0\n2. Paid, Korrin Rings: 2\n");
    Telemetry::GridAdView("poster");
    EXPECT_EQ(m_log.Take("gridadview").size(), 1) << "a component may report something after the flush";

    SetHidden(false);
    RunFrame();
    Runner().KillPlayer();
    Stop(); // before the menus open
    const std::vector<SentEvent> ends = m_log.Take("EndRun");
    ASSERT_EQ(ends.size(), 1);
    EXPECT_EQ(ends[0].Value("RunType") + " " + ends[0].Value("EventID"), "Event 31");
    EXPECT_EQ(ends[0].Value("PersistentMissionID"), "-");
    EXPECT_EQ(ends[0].Value("FreeRevivesUsed") + " " + ends[0].Value("PaidRevivesKRRSpent"), "0|1|0|0 2");
}

} // namespace
