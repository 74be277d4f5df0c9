#include "content/scoring/Dashing.h"
#include "tests/Autopilot.h"
#include "tests/RunTest.h"

namespace {

using namespace Zephrun;

// How long a beginner's runs last on average.
constexpr double AverageRunSeconds = 86;

TEST_F(RunTest, TheRoadHasEnoughOrbsForADashInAnAverageRun) {
    constexpr int runs = 3;
    Start();
    SetJunctionInterval(1000);
    StartRun();
    Autopilot autopilot(*this);
    autopilot.SetSeeksPrizes(true);
    const double start = Time::Scaled();
    for (int filled = 0; filled < runs; ++filled) {
        autopilot.PlayUntil(Dashing::IsCharged, runs * AverageRunSeconds);
        Dashing::Instance()->DepleteDashMeter();
    }
    EXPECT_LT(Time::Scaled() - start, runs * AverageRunSeconds);
}

} // namespace
