#include "platform/text/Format.h"
#include "screens/events/EventInfo.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"
#include "tests/RunTest.h"
#include "ui/dialogs/ReviveDialog.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

class EventRunPages : public RunTest {
protected:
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
    SetReviveChoice(ReviveChoice::Leave);
    SetRoad(
        std::string(
            R"(<segment name="A-1"/><segment name="A-2"/><segment name="A-3"/><segment name="A-4"/>)") +
        R"(<segment name="A-5"/><segment name="A-6"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>)");
    Start();
    SetRunSpeed(14);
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
    RunFor(2);
    EXPECT_TRUE(Shows(score) && IsVisible("eventRank")) << ScreenText();

    TapAndWait("continue");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::Events_Info);
    RunFor(1);
    EXPECT_TRUE(Shows(ToText(event->GetLocalPlayerScore()))) << ScreenText();
}

} // namespace
