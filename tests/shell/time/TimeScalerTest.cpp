#include "shell/time/TimeScaler.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "shell/EventNames.h"
#include "shell/time/FrameTime.h"
#include "shell/time/TimeDelta.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class GameTime : public EngineTest {
protected:
    GameTime() {
        Object::Make("time").Add<TimeDelta>();
        Object::Make("scaler").Add<TimeScaler>();
        RunFrames(1);
    }
};

TEST_F(GameTime, ScaleIsTheProductOfItsFactors) {
    TimeScaler::SetGame(0.5f);
    EXPECT_EQ(Time::Scale(), 0.5f);
    TimeScaler::SetPause(0);
    EXPECT_EQ(Time::Scale(), 0);
    TimeScaler::SetPause(1);
    TimeScaler::FreezeGame();
    EXPECT_EQ(Time::Scale(), 0.5f);
    RunFrames(1);
    EXPECT_EQ(Time::Scale(), 0);
    TimeScaler::UnfreezeGame();
    RunFrames(1);
    EXPECT_EQ(Time::Scale(), 0.5f);
}

TEST_F(GameTime, IndependentDeltaKeepsRunningWhilePaused) {
    TimeScaler::SetPause(0);
    RunFrames(1, 0.05);
    EXPECT_EQ(TimeDelta::Delta(), 0);
    EXPECT_FLOAT_EQ(TimeDelta::Independent(), 0.05f);
    RunFrames(1, 0.5);
    EXPECT_FLOAT_EQ(TimeDelta::Independent(), 0.1f);
}

TEST_F(GameTime, TargetFrameRateDependsOnDeviceAndMenus) {
    auto& rates = Object::Make("rates").Add<FrameTime>();
    EXPECT_EQ(Time::TargetFrameRate(), 30); // no feature table, so 60 FPS is not supported
    EXPECT_FLOAT_EQ(Time::StepLength(), 1.0f / 30);
    RunFrames(1);
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemOpened);
    EXPECT_EQ(Time::TargetFrameRate(), 60);
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemClosed);
    EXPECT_EQ(Time::TargetFrameRate(), 30);
    rates.DebugOverrideTargetFrameRates(20);
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemOpened);
    EXPECT_EQ(Time::TargetFrameRate(), 20);
    EXPECT_FLOAT_EQ(Time::StepLength(), 1.0f / 30);
    rates.ResetTargetFrameRates();
    EXPECT_EQ(Time::TargetFrameRate(), 30);
}

} // namespace
