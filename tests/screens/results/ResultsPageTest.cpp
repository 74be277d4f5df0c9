#include "screens/results/ResultsPage.h"
#include "core/events/PQEventDispatch.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "screens/results/DistanceBarHandler.h"
#include "screens/results/ResultsRunState.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/Vendor.h"
#include "store/events/EventsController.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class Results : public RunTest {
protected:
    Results() {
        SetSetting("gameServer.host", "none"); // an event run then leads to the landing page
        // Stands in for any page that covers the results.
        ReplaceData("scenes/pages/s_menu_leaderboards.xml", R"(<page kind="Menu" id="leaderboards"/>)");
        StartOn(PlainRoad);
        // Completing it would add its prizes and its page.
        MissionManager::Instance()->GetCurrentMission(true)->m_NumericalTarget =
            std::numeric_limits<int32_t>::max();
    }

    static void EndRunNow() {
        PlayerStateWriter writer("Test");
        PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, "Completed");
        writer.Dispose();
    }
    void EndRun(float enemyPoints, int32_t rings = 0) {
        Score().AddSpecificScoreBeforeMultipliers(Scoring::ScoreCriteria::EnemiesDestroyed, 1, enemyPoints);
        Score().SetCurrentHeldRings(rings);
        EndRunNow();
        WaitForResults();
    }
    static void SetTotalDistance(int64_t distance) {
        const int64_t rest = distance - GetStat(Stat::DistanceRun_TotalProfile);
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::DistanceRun, rest);
    }
    void EndRunAt(int64_t totalDistance) {
        SetTotalDistance(totalDistance);
        EndRun(0);
    }
    void FinishCounting() { RunFor(1.5); }
    void VisitLeaderboards() {
        Page().ShowFriendsLeaderboard();
        WaitForPages();
        ASSERT_FALSE(Scenes::FindFirst<ResultsPage>());
        Back();
        WaitForPages();
    }

    static ResultsPage& Page() { return *Scenes::FindFirst<ResultsPage>(); }
    // The first text in or below the page's object of this name.
    static std::string TextOf(std::string_view name) {
        for (const Text* text : Page().Owner().GetAllInSubtree<Text>()) {
            for (const Object* object = &text->Owner(); object; object = object->Parent()) {
                if (object->Name() == name) return text->text;
            }
        }
        return "no such text";
    }
    static std::string InboxPrizes() {
        std::string prizes;
        for (const InboxManager::InboxItem& item : PlayerState::Instance()->LocalInboxItems)
            prizes += Format("{0} {1}|", item.RewardInteger, item.ProductId);
        return prizes;
    }
    static void SetEventRun() { EventsController::SetEventRunEnded(MakeEvent()); }
    static std::string Grouped(int64_t number) { return ToText(number, "N0"); }
};

TEST_F(Results, CountTheScoreAndTheRingsUp) {
    Score().AddSpecificScoreBeforeMultipliers(Scoring::ScoreCriteria::OrbsCollected, 1, 700);
    EndRun(50000, 120);
    EXPECT_LT(Page().ScoreCounterValue, 10000);
    EXPECT_LT(std::stoi(TextOf("goldBalance")), 20);
    EXPECT_FALSE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingameHUD));
    // The enemy started a chain in the run's last frame.
    EXPECT_FALSE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::combo));

    FinishCounting();
    const int64_t total = Score().GetTotalScore();
    EXPECT_EQ(TextOf("score"), Grouped(total));
    EXPECT_EQ(TextOf("best"), Grouped(total));
    const std::string parts =
        Format("|其中|距离得分|{0}|+10%|敌人得分|50,000|连击得分|{1}|金环和其他|700|",
               Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::DistanceCovered),
               Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::Combo));
    EXPECT_NE(ScreenText().find(parts), std::string::npos) << ScreenText();
    EXPECT_TRUE(ScreenText().starts_with("总得分|")) << "an overlay of the run is left: " << ScreenText();
    EXPECT_NE(ScreenText().find("|得分倍率|x1|存入的金环|"), std::string::npos) << ScreenText();
    EXPECT_EQ(TextOf("banked"), "120");
    EXPECT_EQ(TextOf("goldBalance"), "120");
}

TEST_F(Results, ATapFinishesTheCountingAndStartsNoVideo) {
    const bool& hasWatched = ResultsRunState::Instance().m_watchedAdvertToDoubleRings;
    EndRun(50000, 120);
    RunFor(0.4); // until the button has popped in
    Tap("doubleRings");
    EXPECT_FALSE(hasWatched);
    RunFor(0.3);
    EXPECT_EQ(TextOf("score"), Grouped(Score().GetTotalScore()));
    EXPECT_EQ(TextOf("goldBalance"), "120");
    RunFor(0.6);
    Tap("doubleRings");
    EXPECT_TRUE(hasWatched);
}

TEST_F(Results, OfferToDoubleWhateverWasBanked) {
    for (const auto& [rings, isOffered] : {std::pair(0, false), {5, true}}) {
        if (rings != 0) StartRun();
        EndRun(0, rings);
        FinishCounting();
        EXPECT_EQ(IsVisible("doubleRings"), isOffered) << rings;
    }
}

TEST_F(Results, ShowTheLevelsBonusOnceThereIsOne) {
    PlayerStateWriter writer("A higher level");
    writer.PlayerState.SetGlobalMultiplier(1.1f);
    writer.Dispose();
    EndRun(0);
    EXPECT_TRUE(Shows("|x1.1|1级加成|+10%|")) << ScreenText();
}

TEST_F(Results, ShowTheMultiplierThatTheRunsDisplayShowed) {
    EndRun(0);
    EquipSprite("nova");
    StartRun();
    RunFrame();
    const std::string multiplier = Scenes::FindObject("multiplierText")->Get<Text>()->text;
    EXPECT_NE(multiplier, "x1");
    EndRun(0);
    EXPECT_TRUE(Shows("|得分倍率|" + multiplier + "|")) << ScreenText();
}

TEST_F(Results, ShowTheBadgeOnlyOnceTheCounterPassesTheBestScore) {
    EndRun(50000);
    const int64_t best = Score().GetTotalScore();

    StartRun();
    EndRun(20000);
    FinishCounting();
    EXPECT_FALSE(IsVisible("newBest"));
    EXPECT_EQ(TextOf("best"), Grouped(best));

    StartRun();
    EndRun(60000);
    RunFor(0.6);
    EXPECT_FALSE(IsVisible("newBest"));
    EXPECT_EQ(TextOf("best"), Grouped(best));
    FinishCounting();
    EXPECT_TRUE(IsVisible("newBest"));
    EXPECT_EQ(TextOf("best"), TextOf("score"));
}

TEST_F(Results, TheBackKeyLeadsToTheLandingPageAndOnToTheSplash) {
    EndRun(0, 7);
    Back();
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
    EXPECT_FALSE(MenuSystem::Instance()->IsPageInStack(MenuPageIdentifier::results));
    EXPECT_FALSE(IsVisible("korrinBalance"));
    BackAndWait(); // closes the question about reminders
    RunFor(1);
    EXPECT_TRUE(ScreenText().ends_with("|7|0|1|")) << ScreenText();

    Back();
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::splash);
}

TEST_F(Results, KeepTheirStateOverAVisitToTheLeaderboardsButNotIntoTheNextRun) {
    const ResultsRunState& run = ResultsRunState::Instance();
    EndRun(50000, 30);
    Page().WatchAdvertToDoubleRings();
    Page().ShowFriendsLeaderboard();
    WaitForPages();
    Back();
    RunUntil([] { return IsVisible("score"); }); // while the page still opens
    EXPECT_EQ(TextOf("score"), Grouped(Score().GetTotalScore()));
    EXPECT_EQ(TextOf("goldBalance"), "60");
    EXPECT_TRUE(run.m_watchedAdvertToDoubleRings);

    StartRun();
    EndRun(50000);
    RunFor(0.05);
    EXPECT_LT(Page().ScoreCounterValue, 10000);
    EXPECT_FALSE(run.m_watchedAdvertToDoubleRings);
}

TEST_F(Results, ShowTheLargestBonusesOfThreeCouriersWithinTheirCards) {
    EndRun(0);
    PlayerStateWriter writer("Upgrading the couriers");
    for (const Courier courier : {Courier::Umbrik, Courier::Brakka, Courier::Crocan})
        writer.PlayerState.SetCharacterState(courier, {14});
    writer.Dispose();
    SetTeam(Courier::Umbrik, Courier::Brakka, Courier::Crocan);
    StartRun();
    EndRun(9'000'000);
    FinishCounting();
    const Object& card = *Page().Owner().FindDescendant("enemiesPart");
    const auto edges = card.Get<Rectangle>()->WorldCorners();
    const float unit = (edges[2].x - edges[0].x) / card.Get<Rectangle>()->Size().x;
    const Object& number = *card.FindDescendant("number");
    const float left = number.Get<Rectangle>()->WorldCorners()[0].x + number.Get<Text>()->Width() * unit;
    int bonuses = 0;
    for (const Text* text : card.GetAllInSubtree<Text>()) {
        const Object* const bonus = text->Owner().Parent();
        if (bonus->Name() != "bonus") continue;
        ++bonuses;
        const auto corners = bonus->Get<Rectangle>()->WorldCorners();
        EXPECT_GT(corners[0].x, left) << text->text;
        EXPECT_GT(corners[0].y, edges[0].y) << text->text;
        EXPECT_LT(corners[2].x, edges[2].x) << text->text;
        EXPECT_LT(corners[2].y, edges[2].y) << text->text;
    }
    EXPECT_EQ(bonuses, 3);
}

TEST_F(Results, ShowTheBonusesToRingsOnTheCardOfTheRings) {
    EndRun(0);
    SetTeam(Courier::Wyndie, Courier::Pella, Courier::None);
    StartRun();
    EndRun(0);
    EXPECT_TRUE(Shows("|金环和其他|0|+100%|得分倍率|")) << ScreenText();
}

// The prizes are at 1, 5, 10 ... 1000 km.
TEST_F(Results, TheDistanceBarCountsEachRunOnceThroughTheThresholds) {
    const auto bar = [] {
        const Object& object = Scenes::FindFirst<DistanceBarHandler>()->Owner();
        const std::vector<Text*> texts = object.GetAllInSubtree<Text>();
        const float fill = object.FindDescendant("fill")->Get<Image>()->fillAmount;
        return Format("{0}{1}|{2:F1}", texts[0]->text, texts[1]->text, fill);
    };
    EndRunAt(999);
    FinishCounting();
    EXPECT_EQ(bar(), "1.0/1千米|1.0");

    StartRun();
    EndRunAt(3400);
    EXPECT_FALSE(IsVisible("bar0") || IsVisible("bar2"));
    RunFor(2);
    EXPECT_EQ(bar(), "3.4/5千米|0.6");

    StartRun();
    EndRunAt(6000);
    EXPECT_TRUE(bar().ends_with("5千米|0.6")) << bar();
    FinishCounting();
    EXPECT_TRUE(IsVisible("prize"));
    VisitLeaderboards();
    EXPECT_EQ(bar(), "6.0/10千米|0.2");
    EXPECT_FALSE(IsVisible("prize"));

    StartRun();
    EndRunAt(1'200'000);
    RunFor(8);
    EXPECT_EQ(bar(), "|1.0");
    const auto& prizes = PlayerState::Instance()->LocalInboxItems;
    EXPECT_EQ(prizes.size(), 9u) << InboxPrizes();
    for (const InboxManager::InboxItem& prize : prizes) {
        EXPECT_TRUE(Vendor::GetProduct(prize.ProductId)) << prize.ProductId;
        EXPECT_EQ(prize.DescriptionId, static_cast<int32_t>(LanguageStringIdentifier::INBOX_DISTANCE_PRIZE));
    }
}

TEST_F(Results, ADistancePrizeIsPaidOnceHoweverOftenItsKilometreIsSaved) {
    for (const int64_t distance : {1000, 1000, 1400, 1999}) {
        SetTotalDistance(distance);
        Runner().GenerateOnPlayerDeathEvent();
        EXPECT_EQ(InboxPrizes(), "5 KorrinRing|") << distance;
    }
}

TEST_F(Results, DistancePrizesAreSavedTogetherWithTheDistance) {
    SetTotalDistance(1500);
    // A death stores the distance before the player decides on a revive.
    Runner().GenerateOnPlayerDeathEvent();
    EXPECT_EQ(InboxPrizes(), "5 KorrinRing|");
    SetTotalDistance(5500);
    EndRunNow();
    RestartAfterKill();
    EXPECT_EQ(GetStat(Stat::DistanceRun_TotalProfile), 5500);
    EXPECT_EQ(InboxPrizes(), "5 KorrinRing|250 GoldRing|");
}

TEST_F(Results, ShowTheEventInPlaceOfTheScorePartsAfterAnEventRun) {
    EndRun(50000);
    EXPECT_FALSE(IsVisible("eventGoal"));
    SetEventRun(); // only now, because the game flow would first wait for the server
    VisitLeaderboards();
    FinishCounting();
    EXPECT_TRUE(IsVisible("eventGoal"));
    EXPECT_EQ(TextOf("score"), "0");
    for (const char* name : {"best", "newBest", "enemiesPart", "multiplier"})
        EXPECT_FALSE(IsVisible(name)) << name;

    Tap("continue");
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing)
        << "the server is offline";
}

TEST_F(Results, ShowTheRunsOwnScoreBesideTheBestOfALeague) {
    EndRun(500);
    const auto event = MakeEvent([](EventDef& data) {
        data.m_type = EventDef::Ranking;
        data.m_scoringStat = "score";
    });
    std::vector<EventLeaderboardEntry> rows(1);
    rows[0].m_playerId = ServerDispatch::SafeLocalPlayerID();
    rows[0].m_score = 9000;
    event->SetLeaderboard(rows, 4, false);
    EventsController::SetEventRunEnded(event);
    VisitLeaderboards();
    FinishCounting();
    EXPECT_EQ(TextOf("score"), "9,000");
    EXPECT_TRUE(Shows("|这一局|得分|" + Grouped(Score().GetTotalScore()) + "|")) << ScreenText();
}

TEST_F(Results, ShowThePlayersProgressForAnEventWithoutALeaderboard) {
    EndRun(0);
    for (const int32_t type : {EventDef::Progress, EventDef::Daily, EventDef::Global}) {
        const auto event = MakeEvent([type](EventDef& data) { data.m_type = type; });
        event->SetProgress(40);
        EventsController::SetEventRunEnded(event);
        Page().Show({});
        EXPECT_EQ(Page().ScoreValue(), 40) << type;
    }
}

TEST_F(Results, EventObjectsMoveUpOnceHoweverOftenThePageIsShown) {
    ReplaceData("scenes/pages/s_menu_results.xml", R"(
        <page kind="Menu" id="results" class="ResultsPage" m_eventMovingObjects="block" m_eventVerticalMovingAmount="40">
          <image name="block" rect="center 0 100 10 10"/>
        </page>)");
    EndRun(0);
    const auto heightWhenShown = [this] {
        Page().Show({});
        RunFrame();
        return Page().Owner().GetInSubtree<Image>()->Owner().LocalPosition().y;
    };
    EXPECT_EQ(heightWhenShown(), 100);
    SetEventRun();
    EXPECT_EQ(heightWhenShown(), 140);
    EXPECT_EQ(heightWhenShown(), 140);
    EventsController::SetEventRunEnded(nullptr);
    EXPECT_EQ(heightWhenShown(), 100);
}

} // namespace
