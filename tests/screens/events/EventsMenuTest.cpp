#include "screens/events/EventsMenu.h"

#include "platform/animation/Animator.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/prizes/PrizeManager.h"
#include "screens/events/EventBanner.h"
#include "screens/events/EventInfo.h"
#include "screens/events/EventThemeController.h"
#include "screens/events/EventsButtonContentHandler.h"
#include "store/events/EventsController.h"
#include "tests/EventFixtures.h"
#include "tests/GameTest.h"
#include "ui/popups/InterstitialTriggerController.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <set>

namespace Zephrun {
namespace {

using namespace std::chrono_literals;

constexpr int64_t minute = 60'000;

class EventsPage : public GameTest {
protected:
    // Shows the landing page once the events are known.
    void StartWithEvents() {
        OfferEvents();
        Start();
        FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_Events, true);
        TapAndWait("start");
        RunUntil([] { return EventsController::GetNumEvents() > 0; });
    }
    void StartAfterTwoRuns() {
        StartWithEvents();
        WaitForPages();
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 2);
        TapAndWait("settings"); // every new page checks which event may announce itself
    }
    void OpenList() {
        StartWithEvents();
        TapAndWait("events");
    }
    // The first banner of the list, which then shows another event.
    EventBanner& ShowInBanner(std::shared_ptr<Event> event) {
        auto& banner = *EventsMenu::Instance()->Owner().GetInSubtree<EventBanner>();
        banner.Setup(std::move(event));
        RunFrame();
        return banner;
    }
    static MenuPageIdentifier CurrentPage() {
        for (const auto page :
             {MenuPageIdentifier::events, MenuPageIdentifier::Events_Info, MenuPageIdentifier::landing})
            if (MenuSystem::Instance()->CurrentPageID() == page) return page;
        return MenuPageIdentifier::None;
    }
};

TEST_F(EventsPage, ListsTheServersEventsAndOpensThem) {
    OpenList();
    for (const char* text : {"今日速递", "活动券：", "解锁"})
        EXPECT_TRUE(Shows(text)) << text << " in " << ScreenText();
    EXPECT_TRUE(Shows("当前名次|--|剩余")) << "a league without players in " << ScreenText();
    EXPECT_TRUE(IsVisible("tickets"));
    EXPECT_FALSE(IsVisible("inbox"));
    EXPECT_EQ(EventsController::GetNewEventCount(), 0);
    RunFor(10); // draws each digit of the countdowns for the first time
    EXPECT_LE(CountAllocations(1), 40) << "only the texts that change with each second";

    TapAndWait("eventBanner");
    EXPECT_EQ(CurrentPage(), MenuPageIdentifier::Events_Info);
    EXPECT_TRUE(EventInfo::Event());
    BackAndWait();
    EXPECT_EQ(CurrentPage(), MenuPageIdentifier::events);
    TapAndWait("rings");
    EXPECT_TRUE(IsVisible("inbox") && !IsVisible("tickets")) << "only the event pages show the tickets";
    BackAndWait();
    EXPECT_TRUE(IsVisible("tickets") && !IsVisible("inbox"));
}

TEST_F(EventsPage, TheLandingPagesBadgeCountsTheNewEvents) {
    StartWithEvents();
    TapAndWait("settings");
    BackAndWait();
    const std::string badge =
        MenuSystem::Instance()->CurrentPage()->Owner().FindDescendant("count")->Get<Text>()->text;
    EXPECT_EQ(badge, std::to_string(EventsController::GetNewEventCount()));
}

TEST_F(EventsPage, AnOpenPageFollowsTheEventsPastMidnight) {
    OpenList();
    BackAndWait();
    EXPECT_FALSE(IsVisible("badge"));
    PassTime(11h + 58min);
    RunUntil([] { return IsVisible("badge"); }); // the server has announced the next day's events
    EXPECT_TRUE(Shows("活动|" + ToText(EventsController::GetNewEventCount()) + "|")) << ScreenText();

    TapAndWait("events");
    const std::shared_ptr<Event> today = EventsMenu::ListedEvents().front();
    RunUntil([&] { return today->HasFinished(); }, 180);
    RunFor(0.1);
    EXPECT_FALSE(Shows(today->Info()));
    EXPECT_TRUE(Shows(EventsMenu::ListedEvents().front()->Info())) << ScreenText();
}

TEST_F(EventsPage, ABannerShowsTheStateOfItsEvent) {
    OpenList();
    const struct {
        std::string_view Visible;
        int64_t StartsIn; // minutes
        int64_t EndsIn;
        int32_t Level = 0;
        bool IsClosed = false;
        bool IsEntered = false;
    } cases[] = {
        {"run", -60, 61},
        {"run", -60, 59},
        {"comingSoon", 60, 120},
        {"locked", -60, 120, 10},
        {"finished", -60, 120, 0, true},
        {"run", -60, -1},
        {"calculating", -60, -1, 0, false, true},
    };
    for (const auto& test : cases) {
        const int32_t id = test.IsEntered ? 100 : 200;
        PlayerStateWriter writer("The test's event");
        if (test.IsEntered) writer.PlayerState.AddEnteredEvent(id);
        writer.Dispose();
        const EventBanner& banner = ShowInBanner(MakeEvent([&](EventDef& data) {
            data.m_eventId = id;
            data.m_startTimeUTC += (60 + test.StartsIn) * minute;
            data.m_endTimeUTC += (test.EndsIn - 48 * 60) * minute;
            data.m_requiredXP = test.Level;
            if (test.IsClosed) data.m_state = EventDef::Closed;
        }));
        for (const std::string_view part : {"run", "comingSoon", "locked", "finished", "calculating"}) {
            EXPECT_EQ(banner.Owner().FindDescendant(part)->IsActiveInHierarchy(), part == test.Visible)
                << part << " of an event that ends in " << test.EndsIn << " minutes";
        }
        EXPECT_EQ(Shows("10级解锁"), test.Level > 0);
        EXPECT_TRUE(banner.Owner().FindDescendant("prizeImage")->Get<Image>()->sprite) << "rings are no box";
    }
}

TEST_F(EventsPage, ThemesFallBackToTheDefaultTheme) {
    Start();
    const EventThemeController& themes = *EventThemeController::Instance();
    const EventStateThemeSetting* const standard = themes.GetThemeSettings("active", "default");
    ASSERT_TRUE(standard);
    EXPECT_NE(themes.GetThemeSettings("active", "storm"), standard);
    EXPECT_EQ(themes.GetThemeSettings("active", ""), standard);
    EXPECT_EQ(themes.GetThemeSettings("active", "unknown"), standard);
    EXPECT_EQ(themes.GetThemeSettings("locked", "storm"), themes.GetThemeSettings("locked", "default"));
    EXPECT_EQ(themes.GetThemeSettings("unknown", "storm"), nullptr);
}

TEST_F(EventsPage, TheLandingPagesButtonCallsOutAndCyclesAlsoAfterItWasHidden) {
    StartWithEvents();
    const auto& button = Scenes::FindFirst<EventsButtonContentHandler>()->Owner();
    EXPECT_EQ(button.GetInAncestors<Animator>()->CurrentState(), "callout");
    const std::string title = EventsController::GetEventForLandingScreenEventButton()->Title();
    for (int round = 0; round < 2; ++round) {
        RunUntil([&] { return Shows(title); });
        RunUntil([&] { return Shows("剩余"); });
        RunUntil([&] { return Shows("赢取大奖"); });
        TapAndWait("settings");
        BackAndWait();
    }
    RunUntil([&] { return Shows(title); });
    Scenes::FindFirst<EventsButtonContentHandler>()->ChooseNextMode();
    RunFrame();
    EXPECT_TRUE(Shows("剩余")) << ScreenText();
}

TEST_F(EventsPage, ADialogInvitesToTheStormAndShowsItsPrizes) {
    StartAfterTwoRuns();
    EXPECT_FALSE(InterstitialTriggerController::TryToShowDialog("storm_teaser")) << "the storm has begun";
    EXPECT_TRUE(InterstitialTriggerController::TryToShowDialog("storm"));
    RunUntil([] { return DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::event_advert); });
    WaitForPages();
    std::set<std::shared_ptr<Picture>> paid, shown;
    const EventDefinition& storm = EventsController::GetEventWithInterstitialById("storm")->Def();
    for (const EventRewards* rewards : {&storm.ProgressRewards(), &storm.RankingRewards()})
        for (const EventReward& reward : *rewards)
            for (int32_t i = 0; i < reward.NumRewards(); ++i)
                paid.insert(PrizeManager::FindPicture(reward.GetReward(i)));
    const Object& invitation = DialogSystem::Instance()->CurrentPage()->Owner();
    for (const Image* prize : invitation.FindDescendant("prizes")->GetAllInSubtree<Image>())
        shown.insert(prize->sprite);
    EXPECT_EQ(shown, paid);
    TapAndWait("battle");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(CurrentPage(), MenuPageIdentifier::Events_Info);
    EXPECT_EQ(EventInfo::Event()->Def().ContentId(), "storm");
}

TEST_F(EventsPage, NoDialogInvitesToAStormThatHasEnded) {
    StartAfterTwoRuns();
    EventsController::GetEventWithInterstitialById("storm")->CloseEvent();
    EXPECT_FALSE(InterstitialTriggerController::TryToShowDialog("storm"));
}

TEST_F(EventsPage, NoDialogInvitesToAStormInWhichThePlayerHasRun) {
    StartAfterTwoRuns();
    PlayerStateWriter writer("A run in the storm");
    writer.PlayerState.AddEnteredEvent(EventsController::GetEventWithInterstitialById("storm")->EventId());
    writer.Dispose();
    EXPECT_FALSE(InterstitialTriggerController::TryToShowDialog("storm"));
}

TEST_F(EventsPage, ADialogAnnouncesTheNextStorm) {
    PassTime(37h); // to a moment between two storms
    StartAfterTwoRuns();
    EXPECT_FALSE(InterstitialTriggerController::TryToShowDialog("storm"));
    EXPECT_TRUE(InterstitialTriggerController::TryToShowDialog("storm_teaser"));
    RunUntil([] { return Shows("后开始"); });
    WaitForPages();
    TapAndWait("close");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
} // namespace Zephrun
