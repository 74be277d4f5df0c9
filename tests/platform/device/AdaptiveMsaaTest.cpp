#include "platform/device/AdaptiveMsaa.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

// Passes the frames of so many seconds, or until anti-aliasing is off. Returns how long that took.
double Play(AdaptiveMsaa& msaa, double seconds, double framesPerSecond, double displayRate = 60) {
    double time = 0;
    for (; time < seconds && msaa.IsOn(); time += 1 / framesPerSecond)
        msaa.AddFrame(1 / framesPerSecond, 1 / displayRate);
    return time;
}

TEST(AdaptiveMsaa, StaysOnWhereTheFrameRateIsKept) {
    // The frame rate, and that of the display or the game's own.
    const std::pair<double, double> cases[] = {{60, 60}, {54, 60}, {30, 30}, {50, 50}, {60, 59}, {118, 120}};
    for (const auto& [rate, displayRate] : cases) {
        AdaptiveMsaa msaa;
        Play(msaa, 600, rate, displayRate);
        EXPECT_TRUE(msaa.IsOn()) << rate << " of " << displayRate;
    }
}

TEST(AdaptiveMsaa, StaysOnWhenSomethingElseDelaysARunBriefly) {
    for (const double rate : {0.01, 1.0, 10.0, 20.0, 30.0}) { // from a stop in a debugger to a busy machine
        AdaptiveMsaa msaa;
        for (int i = 0; i < 20; ++i) {
            Play(msaa, 1, rate);
            Play(msaa, 9, 60);
        }
        EXPECT_TRUE(msaa.IsOn()) << rate;
    }
}

TEST(AdaptiveMsaa, ReturnsInTheNextRunAfterEachBusyTime) {
    AdaptiveMsaa msaa;
    for (int i = 0; i < 5; ++i) {
        Play(msaa, 10, 25);
        EXPECT_FALSE(msaa.IsOn());
        msaa.StartRun();
        Play(msaa, 600, 60);
        EXPECT_TRUE(msaa.IsOn()) << "after busy time " << i;
        msaa.StartRun();
    }
}

TEST(AdaptiveMsaa, TurnsOffQuicklyOnASlowMachineAndSeldomReturns) {
    for (const double rate : {5.0, 20.0, 39.0, 45.0}) {
        AdaptiveMsaa msaa;
        int runsWithRetry = 0;
        for (int run = 0; run < 50; ++run) {
            msaa.StartRun();
            runsWithRetry += msaa.IsOn();
            EXPECT_LT(Play(msaa, 60, rate), 8) << rate;
        }
        EXPECT_LE(runsWithRetry, 4) << rate;
    }
}

} // namespace
} // namespace platform
