/*
 * Checks which telemetry events come with a start, a restart, a pause and the steps of the
 * tutorial, and which are held back. The tests drive a whole game and read its events through one
 * SentTelemetry, whose Take uses up what it returns, so each check sees what has happened since
 * the one before.
 */
#include "analytics/Telemetry.h"
#include "platform/window/SystemDialogs.h"
#include "store/Vendor.h"
#include "tests/GameTest.h"
#include "tests/analytics/SentTelemetry.h"

namespace {

using namespace Zephrun;

class TelemetryTest : public GameTest {
protected:
    // The game needs a frame while hidden to notice the pause, and some time afterwards to report
    // its return.
    void Hide() {
        SetHidden(true);
        RunFrame();
        SetHidden(false);
        RunFor(0.1);
    }

    // The types of the events since the last call, each followed by a blank.
    std::string TakeTypes() {
        std::string types;
        for (const SentEvent& event : m_log.Take()) types += event.Type + " ";
        return types;
    }

    SentTelemetry m_log{DataFolder()};
};

TEST_F(TelemetryTest, EachStartReportsTheSessionAndTheFirstOneTheTutorialsFirstStep) {
    Start();
    const std::vector<SentEvent> events = m_log.Take();
    ASSERT_EQ(events.size(), 3);
    EXPECT_EQ(events[0].Value("StepID") + " " + events[0].Value("EventPriority"), "1.005.000 0");

    EXPECT_EQ(events[1].Keys(),
              "LoadingTime XP PlaysTotal MissionsCompletedTotal RunDistanceTotal RunDurationTotal ");
    float beforeBootScreen = 0, sinceThen = 0;
    // The value is two numbers with a bar between them. Both must be read, and together they
    // should come within a second of the game's real time.
    ASSERT_EQ(std::sscanf(events[1].Value("LoadingTime").c_str(), "%f|%f", &beforeBootScreen, &sinceThen), 2);
    EXPECT_GT(beforeBootScreen, 0);
    EXPECT_NEAR(beforeBootScreen + sinceThen, Time::Real(), 1);

    const std::string sessionKeys = "XP PlaysTotal MissionsCompletedTotal RunDistanceTotal RunDurationTotal "
                                    "CurrentLeague SessionIndex GRBalance KRRBalance IAPTotal "
                                    "SpriteInventoryState ";
    EXPECT_EQ(events[2].Value("PlayerID"), "-1") << "the server is first asked later";
    EXPECT_EQ(events[2].Keys(), "PlayerID " + sessionKeys);

    Restart();
    const std::vector<SentEvent> next = m_log.Take();
    // One event fewer than at the first start, as the tutorial's first step is not reported again.
    ASSERT_EQ(next.size(), 2);
    EXPECT_EQ(next[0].Type + next[1].Type, "BootTimeSessionInfo");
    EXPECT_EQ(next[1].Keys(), "PlayerID FacebookID GamecenterID " + sessionKeys);
}

TEST_F(TelemetryTest, APauseBeginsANewSessionUnlessThePlayerWasPaying) {
    const auto secondsOfSession = [] {
        return PlayerStats::GetStat(PlayerStats::Stat::TimeGameOpen_Session) / 1000;
    };
    Start();
    RunFor(5);
    m_log.Take();
    Vendor::AttemptPurchase("KorrinRingPack1", 0, true, [](auto...) { return true; });
    // The payment asks in a system dialog, which has to be open before "yes" can be tapped.
    RunUntil([] { return platform::SystemDialogs::Get().Current() != nullptr; });
    Tap("yes");
    RunFor(1);
    EXPECT_EQ(TakeTypes().find("SessionInfo"), std::string::npos);
    // The session's time has run on through the payment. After Hide below it is back at 0.
    EXPECT_GE(secondsOfSession(), 5);

    Hide();
    EXPECT_EQ(TakeTypes(), "SessionInfo ");
    EXPECT_EQ(secondsOfSession(), 0);
}

TEST_F(TelemetryTest, StepsOfTheTutorialNeedThePriorityAndFixedStepsAreSentOnce) {
    Start();
    m_log.Take();
    // Priority 1 holds this step back, while the next one is sent with 0.
    Telemetry::A1_LogFTUEEvent("9.1", "Minor", 1);
    Telemetry::A1_LogFTUEEvent("9.2", "Major", 0);
    Telemetry::A1_LogVIPBuyButtonClicked();
    // The second click must add nothing: the step appears once in the expected text.
    Telemetry::A1_LogVIPBuyButtonClicked();
    std::string steps;
    for (const SentEvent& event : m_log.Take())
        steps += event.Value("StepID") + " " + event.Value("StepName") + "|";
    EXPECT_EQ(steps, "9.2 Major|5.070.000 VIP Buy Button Clicked|");
}

} // namespace
