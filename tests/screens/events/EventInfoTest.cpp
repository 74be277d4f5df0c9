#include "screens/events/EventInfo.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/ScrollView.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/Character.h"
#include "runner/character/Team.h"
#include "runner/motion/MainTrackMovementController.h"
#include "screens/events/EventProgress.h"
#include "server/ServerDispatch.h"
#include "server/ServerDispatchEvents.h"
#include "server/records/EventRecords.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/GameSwipe.h"
#include "store/events/EventsController.h"
#include "tests/EventFixtures.h"
#include "tests/GameTest.h"
#include "ui/dialogs/DialogShade.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {
namespace {

using Kind = Event::Classification;

EventRewardDef Tier(int32_t threshold, const std::string& product, int32_t quantity = 1) {
    EventRewardDef tier;
    tier.m_threshold = threshold;
    RewardDef& reward = tier.m_rewardList.emplace_back();
    reward.m_productId = product;
    reward.m_quantity = quantity;
    return tier;
}

std::shared_ptr<Event> MakeEventWithTiers(const std::vector<int32_t>& thresholds, int64_t progress) {
    auto event = MakeEvent([&](EventDef& data) {
        data.m_cost = 1;
        for (const int32_t threshold : thresholds)
            data.m_progressRewards.push_back(Tier(threshold, "SilverBox", 2));
    });
    event->SetProgress(progress);
    return event;
}

class EventPage : public GameTest {
protected:
    EventPage() { OfferEvents(); }

    // Waits for the server's events, and returns the one of this kind.
    std::shared_ptr<Event> StartWithEvents(Kind kind = Kind::Daily) {
        Start();
        TapAndWait("start");
        RunUntil([] { return EventsController::GetNumEvents() > 0; });
        for (const std::shared_ptr<Event>& event : EventsController::GetVisibleEvents())
            if (event->EventClassification() == kind) return event;
        throw std::runtime_error("The server offers no such event");
    }
    void Open(std::shared_ptr<Event> event) {
        EventInfo::SetEvent(std::move(event));
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::Events_Info);
        WaitForPages();
    }
    static void SetTickets(int32_t count) {
        PlayerStateWriter writer("The test's tickets");
        writer.PlayerState.AddTickets(count - PlayerState::Instance()->Tickets);
        writer.Dispose();
    }
    static bool IsOpen(DialogPageIdentifier page) { return DialogSystem::Instance()->IsPageOpen(page); }
    static bool IsRunning() { return GameFlow::RunInProgress(); }
};

TEST_F(EventPage, TheFirstRunAsksTheServerAndEveryRunPaysItsTicketsOnce) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    SetTickets(3);
    Open(daily);
    EXPECT_TRUE(Shows(daily->Title()));
    const std::string countdown = daily->TimeStatus();
    RunUntil([&] { return !Shows(countdown); });
    EXPECT_EQ(CountAllocations(0.4), 0); // until the countdown's next second
    EXPECT_TRUE(Shows("活动中的奔跑不计入任务"));
    Tap("run");
    EXPECT_TRUE(IsOpen(DialogPageIdentifier::event_enter));
    float darkest = 0;
    RunUntil([&] {
        if (const auto* shade = Scenes::FindFirst<DialogShade>())
            darkest = std::max(darkest, shade->Get<CanvasGroup>()->alpha);
        return OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::game_swipe);
    });
    EXPECT_LT(darkest, 0.1f) << "the page flickers";
    EXPECT_TRUE(DialogSystem::Instance()->Empty()) << "the dialog lies over the curtain";
    RunUntil(IsRunning);
    EXPECT_FALSE(MissionManager::Instance()->IsActive());
    EXPECT_EQ(PlayerState::Instance()->Tickets, 3 - daily->Cost());
    EXPECT_EQ(EventsController::LastActiveEvent(), daily);

    Team::RunningCharacter()->GenerateOnPlayerDeathEvent();
    RunUntil([] { return !IsRunning() && MenuSystem::Instance()->IsOpen(); });
    WaitForPages();
    Open(daily);
    Tap("run");
    EXPECT_FALSE(IsOpen(DialogPageIdentifier::event_enter));
    EventInfo::Instance()->StartEvent(); // a second tap before the screen is covered
    RunUntil(IsRunning);
    EXPECT_EQ(PlayerState::Instance()->Tickets, 3 - 2 * daily->Cost());
}

TEST_F(EventPage, AnEntryThatCannotBeSentSaysSo) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    SetTickets(2);
    Open(daily);
    ServerDispatch::Instance()->Logout();
    TapAndWait("run");
    EXPECT_TRUE(Shows("现在不能参加")) << ScreenText();
}

TEST_F(EventPage, LeavingTheRunAsksFirstAndThenEndsIt) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    SetTickets(2);
    Open(daily);
    Tap("run");
    RunUntil(IsRunning);
    using enum MainTrackMovementController::State;
    const auto& movement = Team::RunningCharacter()->MainTrackMovementController();
    RunUntil([&] { return movement.CurrentState() == PerformingIntro; });
    RunUntil([&] { return movement.CurrentState() != PerformingIntro; });
    TapAndWait("pause");
    TapAndWait("quit");
    EXPECT_TRUE(Shows("不会计入活动"));
    TapAndWait("cancel");
    EXPECT_TRUE(IsRunning());
    TapAndWait("quit");
    Tap("confirmQuit");
    RunUntil([] { return !IsRunning(); });
    while (IsVisible("resume")) Tap("resume"); // the closing page no longer reacts
    EXPECT_FALSE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_countdown));
    EXPECT_TRUE(GameFlow::Instance()->HasQuitFromRun());
    EXPECT_FALSE(EventsController::HasEnteredEvent(daily->EventId()));
}

TEST_F(EventPage, TapsOnTheWayIntoTheRunOpenNothing) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    SetTickets(2);
    Open(daily);
    SetServerImmediate(false);
    Tap("run");
    RunFor(0.3); // the dialog that waits for the server is open
    SetServerImmediate(true);
    while (!IsRunning()) {
        if (IsVisible("tickets")) Tap("tickets");
        RunFrame();
        ASSERT_FALSE(IsOpen(DialogPageIdentifier::tickets));
    }
}

TEST_F(EventPage, WithoutTicketsTheRunButtonOffersSome) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    SetTickets(0);
    Open(daily);
    TapAndWait("run");
    EXPECT_TRUE(IsOpen(DialogPageIdentifier::tickets));
    EXPECT_TRUE(IsVisible("run"));
}

TEST_F(EventPage, TheMissingTicketMovesNothingInTheDialogThatOffersIt) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    SetTickets(daily->Cost() - 1);
    Open(daily);
    TapAndWait("run");
    RunFor(1);
    Photograph("build/tickets_missing.png");
    const auto places = [] {
        std::map<std::string, float> heights;
        for (const VisibleButton& button : VisibleButtons()) heights[button.Name] = button.Center.y;
        return heights;
    };
    const auto before = places();
    PassTime(std::chrono::minutes(7));
    RunFor(1);
    Photograph("build/tickets_arrived.png");
    EXPECT_TRUE(Shows("活动券够了"));
    EXPECT_EQ(places(), before);
}

TEST_F(EventPage, WithoutAPreviousPageTheBackButtonOpensTheListOfEvents) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    MenuSystem::Instance()->CloseAllPages();
    WaitForPages();
    Open(daily);
    TapAndWait("back");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::events);
}

TEST_F(EventPage, ExplainsWhyAnEventIsClosedAndListsThePrizesForThePlaces) {
    Start();
    TapAndWait("start");
    Open(MakeEvent([](EventDef& data) {
        data.m_type = EventDef::Ranking;
        data.m_requiredXP = 5;
        data.m_rewards = {Tier(1, "GoldBox", 2), Tier(4, "SilverBox")};
    }));
    EXPECT_TRUE(Shows("|1|黄金礼盒|x2|2-4|白银礼盒|x1|你还没有上榜|")) << ScreenText();
    EXPECT_TRUE(Shows("5级解锁"));
    EXPECT_FALSE(IsVisible("run"));
}

TEST_F(EventPage, TheRankingReplacesThePrizesAndScrollsToThePlayer) {
    const std::shared_ptr<Event> league = StartWithEvents(Kind::Ranking);
    Open(league);
    EXPECT_TRUE(Shows("|1|珂琳环|x50|2-4|珂琳环|x20|")) << ScreenText();
    ServerDispatchEvents::Instance()->EnterEvent(league->EventId());
    RunFor(2);
    EXPECT_TRUE(IsVisible("playerCard")) << ScreenText(); // the last of all
}

TEST_F(EventPage, ALateAnswerDoesNotScrollTheRewards) {
    Start();
    TapAndWait("start");
    const std::shared_ptr<Event> event = MakeEventWithTiers({10, 20, 30, 40, 50, 60}, 0);
    Open(event);
    auto& list = *EventInfo::Instance()->Owner().FindDescendant("rewards")->Get<ScrollView>();
    EXPECT_FLOAT_EQ(list.Position().y, 1);
    list.SetPosition({0, 0.5f});
    EventDataResponse answer;
    answer.m_eventDatas.emplace_back().m_eventId = event->EventId();
    PQEventDispatch::GenerateEvent(EventNames::EventDataUpdated, answer);
    RunFor(0.1);
    EXPECT_NEAR(list.Position().y, 0.5f, 0.01f);
}

TEST_F(EventPage, AnEventThatTheServerRefusesStartsNoRun) {
    StartWithEvents();
    SetTickets(2);
    Open(MakeEventWithTiers({100}, 0)); // unknown to the server
    Tap("run");
    WaitForPages();
    EXPECT_TRUE(Shows("现在不能参加"));
    TapAndWait("confirm");
    EXPECT_EQ(PlayerState::Instance()->Tickets, 2);
    EXPECT_FALSE(IsRunning());
}

TEST_F(EventPage, TheAnswerToACancelledEntryDoesNotOpenAnotherEvent) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    SetTickets(2);
    Open(MakeEventWithTiers({100}, 0)); // unknown to the server
    ServerDispatchEvents::Instance()->EnterEvent(daily->EventId());
    EventInfo::Instance()->StartEvent();
    WaitForPages();
    EXPECT_TRUE(Shows("现在不能参加"));
    EXPECT_EQ(PlayerState::Instance()->Tickets, 2);
}

TEST_F(EventPage, OfflineTheRunButtonLeadsBackToTheLandingPage) {
    SetSetting("gameServer.host", "none");
    Start();
    TapAndWait("start");
    SetTickets(2);
    Open(MakeEventWithTiers({100}, 0));
    TapAndWait("run");
    TapAndWait("confirm");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
    EXPECT_EQ(PlayerState::Instance()->Tickets, 2);
}

TEST_F(EventPage, EveryRewardHasAnEqualShareOfTheBar) {
    Start();
    const struct {
        std::vector<int32_t> Thresholds;
        int64_t Progress;
        float Fill;
    } cases[] = {
        {{100, 200, 1000}, 0, 0},        {{100, 200, 1000}, 100, 1 / 3.0f},
        {{100, 200, 1000}, 150, 0.5f},   {{100, 200, 1000}, 9'999, 1},
        {{100, 100}, 100, 0.5f},         {{0, 0}, 5, 0},
        {{2'000'000'000}, 1LL << 62, 1}, {{}, 50, 0},
    };
    for (const auto& [thresholds, progress, fill] : cases) {
        const std::shared_ptr<Event> event = MakeEventWithTiers(thresholds, progress);
        EXPECT_NEAR(EventProgress::CalculateRewardProgressBarFill(*event), fill, 1e-4f) << progress;
    }
}

TEST_F(EventPage, ListsTheRewardsAndFollowsTheEventToItsEnd) {
    StartWithEvents();
    Open(MakeEventWithTiers({400'000'000, 1'600'000'000}, 500'000'000)); // only the page keeps the event
    EXPECT_TRUE(Shows("|x2|1|白银礼盒|奖励在信箱领取|完成|")) << ScreenText();
    EXPECT_TRUE(Shows("|x2|2|白银礼盒|500,000,000/1,600,000,000|100%|")) << ScreenText();

    EventInfo::Event()->CloseEvent();
    RunFor(0.5);
    EXPECT_TRUE(Shows("时间到！"));
    EXPECT_FALSE(IsVisible("run"));
    RunFor(4);
    EXPECT_FALSE(Shows("时间到！"));
    EventInfo::SetEvent(nullptr);
    RunFor(1);
    BackAndWait();
}

TEST_F(EventPage, AGlobalRewardThatTheOthersReachedTakesOneRun) {
    const std::shared_ptr<Event> global = StartWithEvents(Kind::Global);
    RunUntil([&] { return global->PercentageComplete() > 0; }, 5);
    global->SetGlobalProgress(5'000'000, 0);
    PlayerStateWriter("The level at which the event opens").PlayerState.SetXP(1000);
    Open(global);
    EXPECT_TRUE(Shows("跑一局就能得到")) << ScreenText();
    EXPECT_FALSE(Shows("完成"));
    global->SetProgress(1);
    RunFor(0.1);
    EXPECT_FALSE(Shows("跑一局就能得到"));
    EXPECT_TRUE(Shows("奖励在信箱领取|完成|")) << ScreenText();
}

TEST_F(EventPage, ShowsResultsThatArriveWhileItIsOpen) {
    const std::shared_ptr<Event> global = StartWithEvents(Kind::Global);
    RunUntil([&] { return global->PercentageComplete() > 0; }, 5); // also before the player's first run
    global->SetGlobalProgress(0, 0);
    Open(global);
    EXPECT_TRUE(Shows("|0/5,000,000|")) << ScreenText();
    EventsController::DelayedRefreshEventData(global->EventId(), 0, false);
    RunFor(0.5);
    EXPECT_FALSE(Shows("|0/5,000,000|"));
    EXPECT_FALSE(Shows("|0%|"));
    EXPECT_TRUE(IsVisible("boardTab"));
}

TEST_F(EventPage, GoingBackReturnsToTheSameTab) {
    const std::shared_ptr<Event> global = StartWithEvents(Kind::Global);
    RunUntil([&] { return global->PercentageComplete() > 0; }, 5);
    Open(global);
    const auto shows = [](std::string_view list, std::string_view other) {
        return IsVisible(list) && !IsVisible(other);
    };
    EXPECT_TRUE(shows("rewards", "board"));
    Tap("boardTab");
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::ringstore);
    WaitForPages();
    BackAndWait();
    EXPECT_TRUE(shows("board", "rewards"));
    Tap("rewardsTab");
    EXPECT_TRUE(shows("rewards", "board"));
}

TEST_F(EventPage, ThePlayersBandInAGlobalEventShowsItsPrizeAndThePlayersStanding) {
    const std::shared_ptr<Event> global = StartWithEvents(Kind::Global);
    RunUntil([&] { return global->PercentageComplete() > 0; }, 5);
    std::vector<EventSegmentEntry> bands(2);
    bands[0].m_score = 1000;
    bands[0].m_percent = 1;
    bands[1].m_score = 0;
    bands[1].m_percent = 10;
    global->SetSegments(bands);
    global->SetGlobalProgress(999, 0); // almost among the best 1%
    Open(global);
    Tap("boardTab");
    WaitForPages();
    EXPECT_TRUE(Shows("|珂琳环|x120|前10%|珂琳环 x60|我在前2%|")) << ScreenText();
}

TEST_F(EventPage, ShowsItsEventFromTheFirstFrameOn) {
    const std::shared_ptr<Event> daily = StartWithEvents();
    EventInfo::SetEvent(daily);
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::Events_Info);
    RunUntil([] { return IsVisible("backdrop"); });
    EXPECT_TRUE(Shows(daily->Title()) && Shows(daily->Info())) << ScreenText();
}

// The server does not list this event, so the controller does not conclude it.
TEST_F(EventPage, TheRunButtonDoesNotComeBackAfterTheEnd) {
    Start();
    TapAndWait("start");
    const std::shared_ptr<Event> event =
        MakeEvent([](EventDef& data) { data.m_endTimeUTC = PQTime::GetUnixTimestampMilliseconds() + 1000; });
    Open(event);
    EXPECT_TRUE(IsVisible("run"));
    RunUntil([&] { return event->HasExpired(); });
    for (int frame = 0; frame < 3; ++frame) {
        RunFrame();
        EXPECT_FALSE(IsVisible("run"));
    }
}

TEST_F(EventPage, NamesTheLentCourierAboveThreeRewards) {
    Start();
    TapAndWait("start");
    Open(MakeEvent());
    EXPECT_TRUE(Shows("活动奖励|")) << "the player's own courier runs: " << ScreenText();
    BackAndWait();
    Open(MakeEvent([](EventDef& data) {
        data.m_specialLineUp = "Umbrik";
        data.m_progressRewards.assign(3, Tier(1, "GoldBox"));
    }));
    EXPECT_TRUE(Shows("来帮你跑的信使|安布里|")) << ScreenText();
}

TEST_F(EventPage, TheLoadingPageShowsTheLentCourier) {
    Start();
    const std::shared_ptr<Event> event = MakeEvent([](EventDef& data) { data.m_specialLineUp = "Umbrik"; });
    const auto& loadingPage = Object::Make("loadingPage").Add<GameSwipe>();
    EXPECT_EQ(loadingPage.Slot1Character(), PlayerState::Instance()->GetCharacterSlot(1));
    EventsController::SetLastActiveEvent(event);
    event->Enrol();
    EXPECT_EQ(loadingPage.Slot1Character(), CharacterDefines::Type::Umbrik);
}

TEST_F(EventPage, InvalidDataFromTheServerIsHarmless) {
    Start();
    TapAndWait("start");
    for (const auto kind : {EventDef::Progress, EventDef::Ranking, EventDef::Daily, EventDef::Global}) {
        auto event = MakeEvent([kind](EventDef& data) {
            data.m_type = kind;
            data.m_title = "{0} {7} {\n</color>";
            data.m_info = "}{";
            data.m_cost = -5;
            data.m_requiredCharacter = "Nobody";
            data.m_progressRewards.assign(60, Tier(std::numeric_limits<int32_t>::max(), "NoSuchProduct", -1));
            data.m_rewards = {Tier(-3, "", 0)};
        });
        event->SetProgress(std::numeric_limits<int64_t>::max());
        event->SetLeaderboard(std::vector<EventLeaderboardEntry>(3), -1, false);
        event->SetSegments(std::vector<EventSegmentEntry>(3));
        Open(event);
        EXPECT_TRUE(IsVisible("run"));
        BackAndWait();
    }
}

} // namespace
} // namespace Zephrun
