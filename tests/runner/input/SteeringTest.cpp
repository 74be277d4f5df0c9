#include "content/scoring/Dashing.h"
#include "platform/input/Input.h"
#include "shell/flow/PauseSystem.h"
#include "tests/RunTest.h"

namespace Zephrun {
namespace {

using SteeringTest = RunTest;

TEST_F(SteeringTest, AKeyShowsInTheMotionWithinFourFrames) {
    StartOn(PlainRoad);
    for (const Key key : {Key::Left, Key::Up}) {
        RunFor(1);
        const glm::vec2 before = Runner().CurrentPosition();
        Input::PressKey(key);
        for (int frame = 0; frame < 4; ++frame) RunFrame();
        EXPECT_GT(glm::distance(glm::vec2(Runner().CurrentPosition()), before), 0.1f);
    }
}

TEST_F(SteeringTest, TwoKeysInOneFrameMakeTwoMovesAtAnyFrameRate) {
    StartOn(PlainRoad);
    Input::PressKey(Key::Left);
    for (const int rate : {20, 30, 60, 61}) {
        SetFrameRate(rate);
        for (const auto& [key, lane] :
             {std::pair(Key::Right, TrackPiece::Lane::Right), {Key::Left, TrackPiece::Lane::Left}}) {
            RunFor(0.5);
            Input::PressKey(key);
            Input::PressKey(key);
            RunFor(0.8);
            EXPECT_EQ(Runner().CurrentLane(), lane) << rate << " fps";
        }
        Input::PressKey(Key::Up);
        Input::PressKey(Key::Down);
        RunUntil([] { return Movement().IsJumping(); }, 0.2);
        RunUntil([] { return Movement().IsSlamming() || Movement().IsRolling(); }, 0.2);
        RunFor(1);
    }
}

TEST_F(SteeringTest, SpaceTwiceOrADoubleClickStartsTheDash) {
    StartOn(PlainRoad);
    const std::function<void()> taps[] = {[] { Input::PressKey(Key::Space); }, [&] { TapAt({360, 640}); }};
    for (const auto& tap : taps) {
        Dashing::Instance()->FillDashMeter();
        tap();
        RunFor(0.7); // children click slowly
        EXPECT_FALSE(Dashing::IsDashing());
        tap();
        RunUntil(Dashing::IsDashing, 0.1);
        Dashing::Instance()->DepleteDashMeter();
        RunUntil([] { return !Dashing::IsDashing(); });
        RunFor(0.5);
    }
}

TEST_F(SteeringTest, InputDuringAPauseIsForgotten) {
    StartOn(PlainRoad);
    Back();
    WaitForPages();
    ASSERT_EQ(Time::Scale(), 0);
    Swipe(Direction::Left);
    Input::PressKey(Key::Right);
    PauseSystem::Instance()->RequestUnpause();
    RunFor(1);
    Input::PressKey(Key::Up);
    RunUntil([] { return Time::Scale() > 0; });
    RunFor(0.3);
    EXPECT_EQ(Movement().CurrentState(), State::Running);
    EXPECT_NEAR(Runner().CurrentPosition().x, 0, 0.01f);
}

} // namespace
} // namespace Zephrun
