#include "analytics/Telemetry.h"
#include "platform/window/SystemDialogs.h"
#include "store/Vendor.h"
#include "tests/GameTest.h"
#include "tests/analytics/TelemetryLog.h"

namespace {

using namespace Zephrun;

class TelemetryTest : public GameTest {
protected:
    void Hide() {
        SetHidden(true);
        RunFrame();
        SetHidden(false);
        RunFor(0.1);
    }

    TelemetryLog m_log{DataFolder()};
};

TEST_F(TelemetryTest, EachStartReportsTheSessionAndTheFirstOneTheTutorialsFirstStep) {
    Start();
    const std::vector<LoggedEvent> events = m_log.Take();
    ASSERT_EQ(events.size(), 3);
    EXPECT_EQ(events[0]["StepID"] + events[0]["EventPriority"], "1.005.0000");
    EXPECT_EQ(events[1].Keys(),
              "LoadingTime XP PlaysTotal MissionsCompletedTotal RunDistanceTotal RunDurationTotal ");
    EXPECT_EQ(events[1]["LoadingTime"], "");
    EXPECT_EQ(events[2].Keys(), "PlayerID FacebookID GamecenterID XP PlaysTotal MissionsCompletedTotal "
                                "RunDistanceTotal RunDurationTotal CurrentLeague SessionIndex GRBalance "
                                "KRRBalance IAPTotal SpriteInventoryState ");
    Restart();
    Start();
    EXPECT_EQ(m_log.TakeNames(), "BootTime SessionInfo ");
}

TEST_F(TelemetryTest, APauseBeginsANewSessionUnlessThePlayerWasPaying) {
    const auto secondsOfSession = [] {
        return PlayerStats::GetStat(PlayerStats::Stat::TimeGameOpen_Session) / 1000;
    };
    Start();
    RunFor(5);
    m_log.Take();
    Vendor::AttemptPurchase("KorrinRingPack1", 0, true, [](auto...) { return true; });
    RunUntil([] { return platform::SystemDialogs::Get().Current() != nullptr; });
    Tap("yes");
    RunFor(1);
    EXPECT_EQ(m_log.TakeNames().find("SessionInfo"), std::string::npos);
    EXPECT_GE(secondsOfSession(), 5);

    Hide();
    EXPECT_EQ(m_log.TakeNames(), "SessionInfo ");
    EXPECT_EQ(secondsOfSession(), 0);
}

TEST_F(TelemetryTest, StepsOfTheTutorialNeedThePriorityAndFixedStepsAreSentOnce) {
    Start();
    m_log.Take();
    Telemetry::A1_LogFTUEEvent("9.1", "Minor", 1);
    Telemetry::A1_LogFTUEEvent("9.2", "Major", 0);
    Telemetry::A1_LogVIPBuyButtonClicked();
    Telemetry::A1_LogVIPBuyButtonClicked();
    std::string steps;
    for (const LoggedEvent& event : m_log.Take()) steps += event["StepID"] + " " + event["StepName"] + "|";
    EXPECT_EQ(steps, "9.2 Major|5.070.000 VIP Buy Button Clicked|");
}

} // namespace
