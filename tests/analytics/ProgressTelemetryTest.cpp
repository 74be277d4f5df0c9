#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "platform/files/Files.h"
#include "platform/text/Unicode.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "publisher/plugin/PQPluginController.h"
#include "server/friends/BXPluginSocial.h"
#include "shell/flow/PauseSystem.h"
#include "store/ProvideContentSource.h"
#include "store/RateUs.h"
#include "store/events/Event.h"
#include "store/notifications/NotificationManager.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "tests/analytics/SentTelemetry.h"
#include "tests/platform/EngineTest.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

class ProgressTelemetry : public RunTest {
protected:
    // The tracking events since the last call, one per line: "name key=value|key=value|".
    std::string TakeTracked() {
        const std::string log = Files::ReadWhole(DataFolder() / "tracking_log.txt").value_or("");
        std::istringstream lines(log.substr(m_trackedSize));
        m_trackedSize = log.size();
        std::string events, line;
        while (std::getline(lines, line)) {
            if (const std::size_t separator = line.find(" : "); separator != line.npos)
                events += line.substr(0, separator) + "=" + line.substr(separator + 3) + "|";
            else if (line.starts_with("====") && std::getline(lines, line))
                events += (events.empty() ? "" : "\n") + line + " ";
        }
        return events;
    }

    SentTelemetry m_telemetry{DataFolder()};

private:
    std::size_t m_trackedSize = 0;
};

TEST_F(ProgressTelemetry, ASkippedMissionReportsItsPriceAndItsReward) {
    Start();
    StartRun();
    PauseSystem::Instance()->RequestQuit();
    WaitForResults();
    SetPremiumRings(12);
    MissionManager& missions = *MissionManager::Instance();
    {
        PlayerStateWriter writer("The tutorial missions are over");
        missions.SetFTUEMission(-1, writer);
    }
    missions.UpdateIndicies(MissionManager::BothChains);
    EventLog::Flush();
    TakeTracked();
    m_telemetry.Take();
    Mission& mission = *missions.GetCurrentMission(true);
    Vendor::PurchaseContext purchase(mission.SkipProductID());
    Vendor::AttemptPurchase(purchase, [&](bool, PlayerStateWriter* writer, Vendor::VendorContext*) {
        mission.SetComplete(true);
        missions.Skipped(mission);
        missions.StoreCompletedMissionProgress(writer);
        return true;
    });
    const std::vector<SentEvent> sent = m_telemetry.Take("MissionCompleted");
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].Keys(),
              "MissionType MissionID CompletionState MissionRuns CurrentRunStageIndex CurrentCharacter "
              "CurrentCharacterLevel MissionIndex XP MissionsCompletedTotal PlaysTotal RunDistanceTotal "
              "RunDurationTotal CurrentLeague RewardItem RewardQuantity SkipCurrency SkipCost ");
    EXPECT_EQ(sent[0].Get({"MissionType", "MissionID", "CompletionState", "MissionRuns", "MissionIndex",
                           "PlaysTotal", "RewardItem", "RewardQuantity", "SkipCurrency", "SkipCost"}),
              "Temporary|Distance500|Skipped|1|1|1|GoldRing|150|KorrinRings|12|");
    EXPECT_EQ(TakeTracked(), "af_achievement_unlocked af_content_type=temporary|af_content_id=distance500|"
                             "rewards=goldring|totalMissionsCompleted=0|\n"
                             "af_spent_credits af_price=12|af_currency=korrinrings|"
                             "af_content_type=ingameproduct|af_content_id=skipmission1|");
    EXPECT_EQ(sent[0].Get({"CurrentCharacter", "CurrentCharacterLevel"}), "CharacterVelko|0|");
}

TEST_F(ProgressTelemetry, ALevelReportsItsRewardsAndTheRaisedMultiplier) {
    Start();
    const int32_t xp = ProgressLadderManager::GetStartOfLevel(1);
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState.AddXP(xp);
    }
    m_telemetry.Take();
    ProgressLadderManager::Instance()->ProgressLevelAchieved(xp, 0, 1);
    const float multiplier = ProgressLadderManager::GetGlobalMultiplierForLevel(1);
    const std::vector<SentEvent> sent = m_telemetry.Take("PlayerLevelUp");
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].Keys(),
              "NewLevel BestScore CharactersUnlocked GRBankedTotal KRRCollectedTotal NewGlobalMultiplier "
              "GlobalMultiplierDelta GRBalance KRRBalance LevelUpRewardItem LevelUpRewardQuantity XP "
              "PlaysTotal MissionsCompletedTotal RunDistanceTotal RunDurationTotal CurrentLeague ");
    EXPECT_EQ(sent[0].Get({"NewLevel", "NewGlobalMultiplier", "GlobalMultiplierDelta", "XP"}),
              Format("2|{0}|{1}|{2}|", multiplier, multiplier - 1, xp));
    EXPECT_EQ(TakeTracked(), Format("af_level_achieved af_level=2|af_score={0}|", xp));

    struct Case {
        std::vector<bool> ShouldNotify;
        const char* Expected;
    };
    for (const Case& c :
         {Case{{true, false, true}, "GoldBox|Events|2|0.5|"}, {{false, false, false}, "||"}}) {
        const std::string ids[] = {"GoldBox", "x1.5", "Events"};
        const float quantities[] = {2, 1.5f, 0.5f};
        Telemetry::A27_PlayerLevelUp(1, 2, ids, quantities, c.ShouldNotify);
        EXPECT_EQ(m_telemetry.Take()[0].Get({"LevelUpRewardItem", "LevelUpRewardQuantity"}), c.Expected);
    }
}

TEST_F(ProgressTelemetry, AdvertsAndPromptsAreReported) {
    Start();
    const auto& adverts = MarovoADRewardLogic::Instance();
    Vendor::PurchaseContext purchase(Vendor::ProductNames::GoldRingProductName);
    purchase.PayWithIncentivisedAd = true;
    for (const bool isWatched : {false, true}) {
        RunUntil([&] { return adverts.IsADReady(); }, 120);
        m_telemetry.Take();
        Vendor::AttemptPurchase(purchase, nullptr);
        RunFrame();
        if (isWatched)
            RunFor(3.2);
        else
            Tap("no"); // closes it early
        RunFor(0.1);
        const std::string advert = "af_content_view adProvider=marovo|adType=incent|adLocation=splash|";
        EXPECT_EQ(TakeTracked(),
                  Format("{0}sessionViewCount={1}|adInitialize=true|\n"
                         "{0}sessionViewCount={2}|af_success={3}|",
                         advert, isWatched ? 1 : 0, isWatched ? 2 : 1, isWatched ? "true" : "false"));
        const std::vector<SentEvent> sent = m_telemetry.Take("AdShown");
        ASSERT_EQ(sent.size(), 1u);
        EXPECT_EQ(sent[0].Keys(), "AdProvider RewardType Skipped Location ");
        EXPECT_EQ(sent[0].Get({"AdProvider", "RewardType", "Skipped", "Location"}),
                  Format("marovo|Incenticised|{0}|splash|", isWatched ? 0 : 1));
    }

    const std::string progress =
        "XP PlaysTotal MissionsCompletedTotal RunDistanceTotal RunDurationTotal Location ";
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::TimeRun, 1500);
    m_telemetry.Take();
    RateUs::Instance()->UserRequest_DontRate();
    NotificationManager::Instance()->NotificationResult(true);
    const std::vector<SentEvent> sent = m_telemetry.Take();
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0].Type + " " + sent[0].Keys(),
              "RateMeDialogShown ButtonClicked DialogShownTimes " + progress);
    EXPECT_EQ(sent[0].Get({"ButtonClicked", "DialogShownTimes", "RunDurationTotal", "Location"}),
              "NEVER|0|1500|splash|");
    EXPECT_EQ(sent[1].Type + " " + sent[1].Keys(),
              "NotificationDialogShown DialogID ButtonClicked " + progress);
    EXPECT_EQ(sent[1].Get({"DialogID", "ButtonClicked"}), "CatchAll|YES|");

    // The adverts after a run come before its results open.
    MenuSystem::Instance()->CloseAllPagesAndRequests();
    RunFor(1);
    TakeTracked();
    PQPluginController::OnShown("Marovo", "Interstitial");
    EXPECT_EQ(TakeTracked(), "af_content_view adProvider=marovo|adType=interstitial|adLocation=none|"
                             "sessionViewCount=0|adInitialize=true|");
}

TEST_F(ProgressTelemetry, PurchasesLoginsAndRunsAreTracked) {
    Start();
    TakeTracked();
    PQEventDispatch::GenerateEvent(EventNames::ProvideContent, std::string("zephrun.korrin_rings_1"), 1,
                                   ProvideContentSource::Purchase, std::string("1"),
                                   std::string("transaction"), std::string("RECEIPT"), std::string("6"),
                                   std::string("CNY"), int64_t{0}, std::string("signature"));
    EXPECT_EQ(TakeTracked(),
              "af_purchase af_revenue=6|af_content_type=korrinring|af_content_id=korrinringpack1|"
              "af_price=6|af_currency=cny|af_validated=false|af_receipt_id=receipt|");
    {
        PlayerStateWriter writer("Test");
        for (const char* product : {"TurboCharge", "ConsumeableSprite"})
            Vendor::RewardContent(Vendor::RewardContext(product, 1), writer, nullptr, "Test");
    }
    const std::string sprite = ToLower(SpriteInventory::GetSprite(0)->Parent().Name());
    EXPECT_EQ(TakeTracked(), Format("zr_spin af_content_type=ingameproduct|af_content_id=turbocharge|\n"
                                    "zr_gacha af_content_type=consumable|af_content_id={0}|af_price=0|"
                                    "af_currency=korrinrings|",
                                    sprite));
    BXPluginSocial::Login();
    EXPECT_EQ(TakeTracked(), "af_complete_registration af_registration_method=facebook|");
    FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_Inbox_First_Prize, true);
    EXPECT_EQ(TakeTracked(), "af_tutorial_completion af_content_id=ftue_inbox_first_prize|");

    StartRun();
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::EnemiesDestroyed, 3);
    EventLog::Flush();
    TakeTracked();
    PauseSystem::Instance()->RequestQuit();
    WaitForResults();
    EventLog::Flush();
    const std::string run = TakeTracked();
    const auto distance = GetStat(Stat::DistanceRun_Run);
    const std::string start = Format(
        "zr_pve_runend characterID=|characterLevel=1|character2ID=velko|character2Level=1|character3ID=|"
        "character3Level=|endState=cancelled|bestScore={0}|enemyKillCount=3|runStatsDistance={1}|"
        "runStatsDuration=",
        PlayerState::Instance()->BestScore, distance);
    EXPECT_EQ(run.substr(0, start.size()), start);
    const std::string end = "|eventID=|eventRewardsRewardID=|spritesUsedSpriteID=|spritesUsedSpriteLevel=|"
                            "spritesUsedSprite2ID=|spritesUsedSprite2Level=|spritesUsedSprite3ID=|"
                            "spritesUsedSprite3Level=|";
    EXPECT_TRUE(run.ends_with(end)) << run;
}

// Classes are also used on their own, for example in tools and tests.
class TelemetryWithoutManagers : public EngineTest {};

TEST_F(TelemetryWithoutManagers, ReportsNeutralValues) {
    const TestFolder folder;
    Files::SetDataFolder(folder.Path());
    SentTelemetry telemetry(folder);
    Mission& mission = Object::Make("FirstRun").Add<Mission>();
    Telemetry::A8_LogMissionComplete(mission);
    Telemetry::A27_PlayerLevelUp(0, 1, {}, {}, {});
    Telemetry::A21_AdShown("marovo", false, false);
    Telemetry::A25_NotificationDialogShown(false);
    Telemetry::A26_RateMeDialogShown("YES");
    Telemetry::A15_RankingEventAction(*MakeEvent(), "Event End");
    Telemetry::A16_GlobalEventAction(*MakeEvent(), "Event Reward");
    Telemetry::GridAdView("poster");
    const std::vector<SentEvent> sent = telemetry.Take();
    Files::SetDataFolder({});
    ASSERT_EQ(sent.size(), 8u);
    EXPECT_EQ(sent[0].Get({"MissionID", "MissionRuns", "CurrentCharacter", "CurrentCharacterLevel", "XP",
                           "RewardItem"}),
              "FirstRun|0|None|-1|0|-|");
    EXPECT_EQ(sent[1].Get({"NewLevel", "BestScore", "LevelUpRewardItem", "CurrentLeague"}), "2|0|||");
    EXPECT_EQ(sent[2].Get({"RewardType", "Skipped", "Location"}), "None|0|Unknown|");
    EXPECT_EQ(sent[3].Get({"ButtonClicked", "Location"}), "NO||");
    EXPECT_EQ(sent[5].Get({"NewLeague", "LeaderboardPosition"}), "0|0|");
    EXPECT_EQ(sent[6].Get({"CurrentBracket"}), "0|");
    EXPECT_EQ(sent[7].Type + " " + sent[7].Get({"adname"}), "gridadview poster|");
}

} // namespace
} // namespace Zephrun
