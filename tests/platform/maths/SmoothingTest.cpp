#include "platform/maths/Smoothing.h"

#include <gtest/gtest.h>

namespace {

using namespace platform;

TEST(Smoothing, ArrivesWithoutOvershooting) {
    float value = 0, velocity = 0, previous = 0;
    for (int i = 0; i < 60; ++i) {
        value = SmoothDamp(value, 10, velocity, 0.3f, 1.0f / 60);
        ASSERT_GE(value, previous);
        ASSERT_LE(value, 10);
        previous = value;
    }
    EXPECT_GT(value, 9.8f);
    // Calculated by hand: omega = 10, x = 1, decay = 1 / 2.715, change = -10, drive = -100 * 0.1.
    velocity = 0;
    EXPECT_NEAR(SmoothDamp(0, 10, velocity, 0.2f, 0.1f), 10 - 20 / 2.715f, 1e-4f);
    EXPECT_NEAR(velocity, 100 / 2.715f, 1e-3f);
}

TEST(Smoothing, StopsAtATargetThatItWouldPass) {
    float velocity = 1000;
    EXPECT_EQ(SmoothDamp(0, 1, velocity, 0.5f, 0.1f), 1);
    EXPECT_EQ(velocity, 0);
}

TEST(Smoothing, ChangesNothingWithZeroDelta) {
    float velocity = 3;
    EXPECT_EQ(SmoothDamp(1, 10, velocity, 0.2f, 0), 1);
    EXPECT_EQ(velocity, 3);
}

TEST(Smoothing, AnglesTakeTheShortestArc) {
    float velocity = 0;
    EXPECT_GT(SmoothDampAngle(350, 10, velocity, 0.2f, 0.1f), 350);
    EXPECT_EQ(ShortestAngleDelta(0, 540), 180);
    EXPECT_EQ(ShortestAngleDelta(180, 0), 180);
    EXPECT_EQ(ShortestAngleDelta(10, 200), -170);
}

} // namespace
