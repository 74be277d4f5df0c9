#include "runner/input/SimpleGestureMonitor.h"

#include "platform/input/Input.h"
#include "platform/window/Screen.h"
#include "runner/input/InputController.h"
#include "shell/time/TimeDelta.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {
namespace {

class GestureTest : public EngineTest {
protected:
    static constexpr glm::vec2 Center{500, 900};

    GestureTest() {
        Screen::Set({1080, 1920}, 320); // a swipe is 37.8 pixels
        Object& input = Object::Make("input");
        input.Add<TimeDelta>();
        input.Add<InputController>();
        RunFrames(2);
    }

    static SimpleGestureMonitor& Monitor() { return SimpleGestureMonitor::Instance(); }

    // Runs frames and notes each reading as a letter: L, R, U, D, t for a tap and 2 for a double tap.
    void Watch(int frames = 1) {
        for (int i = 0; i < frames; ++i) {
            RunFrames(1);
            const SimpleGestureMonitor& monitor = Monitor();
            if (monitor.SwipeLeftDetected()) m_seen += 'L';
            if (monitor.SwipeRightDetected()) m_seen += 'R';
            if (monitor.SwipeUpDetected()) m_seen += 'U';
            if (monitor.SwipeDownDetected()) m_seen += 'D';
            if (monitor.TapDetected()) m_seen += 't';
            if (monitor.DoubleTapDetected()) m_seen += '2';
        }
    }
    std::string TakeSeen() { return std::exchange(m_seen, {}); }

    // Puts a finger down and moves it by each step in one frame. It stays down.
    void Drag(const std::vector<glm::vec2>& steps, int finger = 0) {
        glm::vec2 position = Center;
        Input::Device().Press(finger, position);
        Watch();
        for (const glm::vec2& step : steps) {
            Input::Device().Move(finger, position += step);
            Watch();
        }
    }
    void Lift(int finger = 0) {
        Input::Device().Lift(finger);
        Watch(3);
    }
    void TapOnce() {
        Drag({});
        Lift();
    }

private:
    std::string m_seen;
};

TEST_F(GestureTest, ASwipeIsThreeMillimetresOrATenthOfTheWidth) {
    const SimpleGestureMonitor dense(1, 2);
    EXPECT_NEAR(dense.GestureActivationLengthInPixelsHorizontal(), 37.8f, 0.05f);
    EXPECT_NEAR(dense.GestureActivationLengthInPixelsVertical(), 75.6f, 0.05f);
    EXPECT_NEAR(dense.TapDeactivationLengthInPixels(), 34.0f, 0.05f);
    Screen::Set({1080, 1920}, 0);
    EXPECT_FLOAT_EQ(SimpleGestureMonitor().GestureActivationLengthInPixelsVertical(), 108);
}

TEST_F(GestureTest, RecognisesDrags) {
    const glm::vec2 left(-50, 0), up(0, 50), right(50, 0), rest(0, 0);
    const std::pair<std::vector<glm::vec2>, const char*> cases[] = {
        {{{40, 40}}, "R"},
        {{{-40, 40}}, "L"},
        {{{0, -40}}, "D"},
        {{{30, 30}}, ""},
        {{{10, 10}}, "t"},
        {{{0, 15}, {0, 15}, {0, 15}}, "U"},
        {{left, left, left, left, left}, "L"},
        {{left, rest, up, rest, right, right}, "LU"}, // at most two without lifting
    };
    for (const auto& [steps, expected] : cases) {
        Drag(steps);
        Lift();
        EXPECT_EQ(TakeSeen(), expected) << "first step " << steps[0].x << " " << steps[0].y;
    }
}

TEST_F(GestureTest, TheSecondSwipeOfATouchStartsWhereTheFingerTurns) {
    const std::tuple<glm::vec2, glm::vec2, const char*> cases[] = {
        {{-50, 10}, {50, 10}, "LR"}, // drifts to the side on its way there and back
        {{10, 50}, {10, -50}, "UD"}, // the same upwards
        {{-50, 10}, {0, 20}, "LU"},  // much shorter than the first
        {{-50, 10}, {30, 0}, "L"},   // does not return to where it went down
        {{-50, 0}, {41, 0}, "L"},    // ends 10 pixels beyond, in frames that are longer than a swipe
    };
    for (const auto& [there, back, expected] : cases) {
        std::vector<glm::vec2> steps(8, there);
        steps.insert(steps.end(), 10, back);
        steps.insert(steps.end(), 8, there);
        Drag(steps);
        Lift();
        EXPECT_EQ(TakeSeen(), expected);
    }
}

TEST_F(GestureTest, ASwipeCountsOnceWhileAnotherFingerComesAndGoes) {
    glm::vec2 position = Center;
    const auto goOn = [&] {
        for (int frame = 0; frame < 3; ++frame) {
            Input::Device().Move(1, position += glm::vec2(-50, 0));
            Watch();
        }
    };
    Drag({}, 1);
    goOn();
    Drag({{5, 0}}, 2); // the first finger does not move in these frames
    goOn();
    Input::Device().Lift(2);
    goOn();
    EXPECT_EQ(TakeSeen(), "Lt");
}

TEST_F(GestureTest, ASwipeWithTwoFingersCountsOnce) {
    Input::Device().Press(0, Center);
    Input::Device().Press(1, Center);
    Watch();
    for (int frame = 1; frame <= 15; ++frame) {
        if (frame == 14) Input::Device().Lift(0);
        // Each finger is the faster one in turn. Then both return.
        Input::Device().Move(frame % 2, Center - glm::vec2(50 * std::min(frame, 20 - frame), 0));
        Watch();
    }
    EXPECT_EQ(TakeSeen(), "L");
}

TEST_F(GestureTest, AVerySlowDragTimesOutBeforeItIsASwipe) {
    Drag(std::vector(300, glm::vec2(0.25f, 0)));
    Lift();
    EXPECT_EQ(TakeSeen(), "");
}

TEST_F(GestureTest, BackToBackSwipesCountOnceEach) {
    const std::vector<glm::vec2> longSwipe(5, {-50, 0});
    for (const int framesBetween : {0, 1, 2}) {
        Drag(longSwipe, 1);
        Input::Device().Lift(1);
        Watch(framesBetween);
        Drag(longSwipe, 2);
        Lift(2);
        EXPECT_EQ(TakeSeen(), "LL") << framesBetween << " frames between them";
    }
}

TEST_F(GestureTest, FollowsTheFastestFingerUnlessToldNotTo) {
    for (const bool dontSwap : {false, true}) {
        Monitor().DontSwapTouches = dontSwap;
        Drag({}, 1);
        Drag({{0, 60}}, 2);
        EXPECT_EQ(TakeSeen(), dontSwap ? "" : "U");
        Lift(2);
        Lift(1);
        TakeSeen();
    }
}

TEST_F(GestureTest, TheDoubleTapWindowStartsAtTheFirstTap) {
    for (const int framesAfter : {20, 10, 0}) {
        TapOnce();
        Watch(framesAfter);
    }
    EXPECT_EQ(TakeSeen(), "tt2t");
}

TEST_F(GestureTest, ARestingFingerIsAHoldAndThenATap) {
    Drag({});
    Watch(12);
    EXPECT_FALSE(Monitor().HoldDetected());
    EXPECT_NEAR(Monitor().TapDuration(), 0.2f, 0.001f);
    Watch(6);
    EXPECT_TRUE(Monitor().HoldDetected());
    EXPECT_NEAR(Monitor().HoldDuration(), 0.3f, 0.001f);
    Lift();
    EXPECT_EQ(TakeSeen(), "t");
    EXPECT_EQ(glm::vec2(Monitor().TapX(), Monitor().TapY()), Center);
}

TEST_F(GestureTest, ConsumedTapsStayHiddenForTheGivenUpdates) {
    Monitor().ConsumeTaps(3);
    TapOnce();
    EXPECT_EQ(TakeSeen(), "");
    Watch(60);
    TapOnce();
    EXPECT_EQ(TakeSeen(), "t");
}

TEST_F(GestureTest, KeysActAtOnceAndInOrderEvenDuringADrag) {
    Drag({{50, 0}});
    for (const Key key : {Key::Left, Key::Left, Key::Up, Key::Space, Key::Space}) Input::PressKey(key);
    Watch();
    EXPECT_EQ(TakeSeen(), "RL");
    Input::PressKey(Key::Down);
    Watch(20);
    Lift();
    EXPECT_EQ(TakeSeen(), "LUtt2D");
}

TEST_F(GestureTest, AHeldKeyOrDragTiltsTheDevice) {
    constexpr float fullSwing = 0.67f; // of the tether
    Input::SetTilt(-1);
    Watch();
    EXPECT_LT(Monitor().Tilt().x, -fullSwing);
    Input::SetTilt(0);

    Drag({{200, 0}, {200, 0}});
    Watch(30);
    EXPECT_GT(Monitor().Tilt().x, fullSwing);
    // A quarter of the width back is enough for the other side, however far the finger had gone.
    Input::Device().Move(0, Center + glm::vec2(130, 0));
    Watch(30);
    EXPECT_LT(Monitor().Tilt().x, -fullSwing);
    Lift();
    EXPECT_EQ(Monitor().Tilt().x, 0);
}

} // namespace
} // namespace Zephrun
