#include "core/motion/CurveRunner.h"

#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

using CurveRunners = EngineTest;

TEST_F(CurveRunners, AdvanceWithGameTimeAndCanBeInverted) {
    CurveRunner runner(Curve::Line(0, 0, 2, 10));
    RunFrames(1, 0.25);
    runner.Update();
    EXPECT_FLOAT_EQ(runner.Evaluate(), 1.25f);
    runner.Reset(0.5f);
    runner.Invert();
    EXPECT_EQ(runner.GetTime(), 1.5f);
    EXPECT_EQ(runner.Progress(), 0.75f);
    EXPECT_FALSE(runner.Finished());
    runner.Reset(2);
    EXPECT_TRUE(runner.Finished());
    EXPECT_TRUE(CurveRunner().Finished());
}

} // namespace
