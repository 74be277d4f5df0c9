#include "platform/files/Files.h"
#include "platform/interface/Image.h"
#include "platform/text/Format.h"
#include "platform/window/Screen.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "profile/inbox/InboxManager.h"
#include "runner/character/CharacterLoader.h"
#include "screens/events/EventInfo.h"
#include "server/ServerDispatchEvents.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "ui/dialogs/ReviveDialog.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

class EventRunPages : public RunTest {
protected:
    // A runner who keeps to the middle dies after 15 seconds.
    void StartOnFatalRoad() {
        SetReviveChoice(ReviveChoice::Leave);
        SetRoad(
            std::string(
                R"(<segment name="A-1"/><segment name="A-2"/><segment name="A-3"/><segment name="A-4"/>)") +
            R"(<segment name="A-5"/><segment name="A-6"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>)");
        Start();
        SetRunSpeed(14);
    }
    void HideForAMoment() {
        SetHidden(true);
        RunFor(0.5);
        SetHidden(false);
        RunFor(0.5);
    }
    static bool Shows(const std::string& text) {
        return ("|" + ScreenText()).find("|" + text + "|") != std::string::npos;
    }
    static std::shared_ptr<Event> FindEvent(Event::Classification kind) {
        for (int32_t i = 0; i < EventsController::GetNumEvents(); ++i) {
            std::shared_ptr<Event> event = EventsController::GetEvent(i);
            if (event->EventClassification() == kind && event->HasStarted()) return event;
        }
        return nullptr;
    }
};

TEST_F(EventRunPages, FollowTheRankingAndLeadBackToTheEvent) {
    OfferEvents();
    StartOnFatalRoad();
    TapAndWait("start");
    const std::shared_ptr<Event> event = FindEvent(Event::Classification::Ranking);
    ASSERT_TRUE(event);
    EventInfo::SetEvent(event);
    StartEventRun(event);
    RunUntil([] { return IsVisible("eventPanel"); }, 5);
    RunFor(0.5);
    EXPECT_TRUE(Shows(event->Title()) && Shows(event->Info())) << ScreenText();
    RunFor(3.5);
    EXPECT_FALSE(IsVisible("eventPanel"));
    EXPECT_TRUE(IsVisible("eventScore"));

    RunUntil([] { return IsVisible("cancelRevive"); });
    RunFor(0.3); // until it has popped in
    const std::string score = ToText(event->Progress(), "N0");
    EXPECT_TRUE(Shows("你的得分：" + score)) << ScreenText();
    TapAndWait("cancelRevive");
    WaitForResults();
    RunUntil([&] { return Shows(score); }, 5);
    EXPECT_TRUE(Shows(event->Info()) && IsVisible("eventRank")) << ScreenText();
    EXPECT_TRUE(IsVisible("typeRanking") && !IsVisible("typeDaily"));

    // The button leads to the friends, also after an event's run.
    TapAndWait("leaderboards");
    EXPECT_TRUE(Shows("排行榜") && IsVisible("addFriend") && !Shows(event->Title())) << ScreenText();
    BackAndWait();

    RunFor(0.5); // until the player has seen the buttons
    const auto find = [](std::string_view name) {
        const std::vector<VisibleButton> buttons = VisibleButtons();
        return std::ranges::find(buttons, name, &VisibleButton::Name)->Center;
    };
    const glm::vec2 wayOn = find("continue");
    TapAt(wayOn);
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::Events_Info);
    RunFor(1);
    EXPECT_TRUE(Shows(ToText(event->GetLocalPlayerScore(), ","))) << ScreenText();
    const float distance = find("continue").x - find("back").x;
    const glm::ivec2 screen = Screen::Size();
    Screen::Set({2 * screen.x, screen.y});
    RunFrame();
    EXPECT_EQ(find("continue").x - find("back").x, distance) << "it must stay with the page";
    Screen::Set(screen);
    RunFor(0.5);
    TapAt(wayOn); // not on the button that costs a ticket
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

TEST_F(EventRunPages, TheWayOnStaysInItsPlaceInATallWindow) {
    const glm::ivec2 screen = Screen::Size();
    Screen::Set({screen.x, screen.x * 21 / 9});
    Start();
    StartEventRun(MakeEvent());
    Runner().KillPlayer();
    WaitForResults();
    const auto findWayOn = [&] {
        RunFor(1); // until it has popped in
        const std::vector<VisibleButton> buttons = VisibleButtons();
        return std::ranges::find(buttons, "continue", &VisibleButton::Name)->Center;
    };
    const glm::vec2 place = findWayOn();
    TapAndWait("continue");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::Events_Info);
    EXPECT_LT(glm::distance(findWayOn(), place), 1);
    Screen::Set(screen);
}

TEST_F(EventRunPages, TheWinnerOfALeagueGetsTheRewardAndIsPromoted) {
    const TestFolder folder;
    Files::WriteWhole(folder / "events.xml", R"(<server>
        <event id="1" class="Ranking" period="168" length="168" title="联赛" info="得分" criterion="score" cost="1"
               promoted="1">
          <rankingReward at="1" product="GoldRing" quantity="500"/>
          <rivals count="5" lowest="1" highest="9"/>
        </event></server>)");
    SetSetting("standInServer.events", folder / "events.xml");
    SetRoad(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>)");
    Start();
    SetRunSpeed(14);
    FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_Events, true);
    TapAndWait("start");
    RunUntil([] { return EventsController::GetNumEvents() == 1; });
    TapAndWait("events");
    TapAndWait("eventBanner");
    Tap("run");
    WaitForResults();
    TapAndWait("continue");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::Events_Info);
    const std::shared_ptr<Event> event = EventInfo::Event();
    RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); });
    EXPECT_TRUE(Shows("1|我|" + ToText(event->GetLocalPlayerScore(), ","))) << ScreenText();

    PassTime(std::chrono::days(8));
    RunUntil([] { return InboxManager::NumItems() >= 2; });
    EXPECT_EQ(ServerDispatchEvents::PlayerRank(), 1);
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::inbox);
    WaitForPages();
    TapAndWait("open");
    EXPECT_EQ(Scenes::FindObject("rankIcon")->Get<Image>()->sprite, EventsController::RankSprite(1));
    TapAndWait("close");
    const int32_t rings = PlayerState::Instance()->Rings;
    Tap("claim");
    EXPECT_EQ(PlayerState::Instance()->Rings, rings + 500);
}

// The server does not list this event, as if it had withdrawn it.
TEST_F(EventRunPages, ShowTheEventAfterItsEndAndNothingOfItInAFreeRun) {
    StartOnFatalRoad();
    const auto change = [](EventDef& data) {
        data.m_type = EventDef::Ranking;
        data.m_title = "Umbrik's night";
        data.m_scoringStat = "score";
        data.m_specialLineUp = "Umbrik"; // not the player's own
        EventRewardDef& firstPlace = data.m_rewards.emplace_back();
        firstPlace.m_threshold = 1;
        firstPlace.m_rewardList.push_back({.m_productId = "GoldRing", .m_quantity = 300});
    };
    const std::shared_ptr<Event> event = MakeEvent(change);
    EventInfo::SetEvent(event);
    StartEventRun(event);
    EXPECT_EQ(Team::Instance()->CurrentCharacterType(), Courier::Umbrik);
    TapAndWait("pause");
    event->CloseEvent();
    HideForAMoment();
    EXPECT_TRUE(Shows(event->Title()) && Shows(event->TimeStatus())) << ScreenText();
    TapAndWait("resume");
    RunUntil([] { return IsVisible("cancelRevive"); });
    HideForAMoment();
    TapAndWait("cancelRevive");
    WaitForResults();
    HideForAMoment();
    EXPECT_TRUE(Shows(event->Title()) && IsVisible("prizeGoldRings") && Shows("300")) << ScreenText();
    TapAndWait("continue");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::Events_Info);

    StartEventRun(MakeEvent(change));
    TapAndWait("pause");
    TapAndWait("quit");
    TapAndWait("confirmQuit");
    WaitForResults();
    TapAndWait("continue");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
    EXPECT_EQ(CharacterLoader::PendingCharacter(1), Courier::Velko);

    const auto showsEvent = [&] { return ScreenText().find(event->Title()) != std::string::npos; };
    StartRun();
    RunFor(4.5);
    EXPECT_FALSE(showsEvent() || IsVisible("eventScore"));
    TapAndWait("pause");
    EXPECT_FALSE(showsEvent());
    TapAndWait("resume");
    RunUntil([] { return IsVisible("cancelRevive"); });
    RunFor(0.3);
    EXPECT_FALSE(showsEvent());
    TapAndWait("cancelRevive");
    WaitForResults();
    EXPECT_FALSE(showsEvent());
}

TEST_F(EventRunPages, ShowOnlyTheScoreDuringALeaguesRun) {
    Start();
    const std::shared_ptr<Event> event = MakeEvent([](EventDef& data) { data.m_type = EventDef::Ranking; });
    event->SetLeaderboard(std::vector<EventLeaderboardEntry>(3), 0, false);
    StartEventRun(event);
    RunUntil([] { return IsVisible("eventScore"); });
    EXPECT_TRUE(Shows("活动得分")) << ScreenText();
}

TEST_F(EventRunPages, OpenABossRunWithItsNameAndTheSwipeLegend) {
    Start();
    EquipSprite("ember");
    StartEventRun(MakeEventWith("boss", "vorbek"));
    RunUntil([] { return IsVisible("swipeLegend"); }, 5);
    RunUntil([] { return IsVisible("eventPanel"); }, 5);
    EXPECT_TRUE(IsVisible("bossCompanion")); // it raises the damage
}

} // namespace
