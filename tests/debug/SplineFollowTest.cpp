/*
 * Runs the spline scene and samples the crab twice: near z = 8 after one second, then turned
 * towards positive x.
 */
#include "tests/GameTest.h"

namespace {

using namespace platform;

TEST_F(GameTest, TheSceneSplineFollowMovesACrabAlongABend) {
    Launch("spline_follow");
    RunFor(1);
    const Object& crab = *Scenes::FindObject("crab");
    EXPECT_NEAR(crab.Position().z, 8, 0.5f);
    RunFor(1.5);
    EXPECT_GT(crab.Position().x, 2);
    EXPECT_GT(crab.Forward().x, 0.4f);
}

} // namespace
