/*
 * Checks the life of a touch from Began to its removal. Events reported to the device become
 * visible in the next frame, so the helper runs one frame before it reads the phases.
 */
#include "platform/input/Input.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;
using enum Touch::Phase;

class InputTest : public EngineTest {
protected:
    std::vector<Touch::Phase> Phases() {
        RunFrames(1);
        std::vector<Touch::Phase> phases;
        for (const Touch& touch : Input::Touches()) phases.push_back(touch.State);
        return phases;
    }
};

TEST_F(InputTest, EachFrameSeesTheEventsReportedBeforeIt) {
    using Phases = std::vector<Touch::Phase>;
    RunFrames(3);
    Input::Device().Press(0, {10, 20});
    Input::Device().Press(3, {50, 60});
    EXPECT_EQ(this->Phases(), (Phases{Began, Began}));
    Input::Device().Move(0, {15, 20});
    Input::Device().Lift(3);
    EXPECT_EQ(this->Phases(), (Phases{Moved, Ended}));
    // The finger went from x = 10 to x = 15 between two frames.
    EXPECT_EQ(Input::Touches()[0].Movement, glm::vec2(5, 0));
    // The lifted finger was reported as Ended for one frame and is now gone; the other has not
    // moved since.
    EXPECT_EQ(this->Phases(), Phases{Stationary});
    // Touches also advance in frames in which they are not read.
    Input::Device().Lift(0);
    // The first frame turns the touch to Ended and the second removes it, with no read in between.
    RunFrames(2);
    EXPECT_TRUE(Input::Touches().empty());
}

} // namespace
