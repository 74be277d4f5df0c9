#include "platform/maths/Curve.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

using namespace platform;

Curve Parse(std::string_view text) {
    Curve curve;
    EXPECT_TRUE(FromText(text, curve)) << text;
    return curve;
}

TEST(Curves, PassThroughTheirKeysAndClampOutside) {
    const Curve curve = Parse("1 0, 2 10, 4 -10");
    EXPECT_EQ(curve.EndTime(), 4);
    const std::pair<float, float> cases[] = {
        {1, 0}, {1.5f, 5}, {2, 10}, {3, 0}, {4, -10}, {0, 0}, {std::numeric_limits<float>::max(), -10}};
    for (const auto& [time, value] : cases) EXPECT_FLOAT_EQ(curve.At(time), value) << time;
    EXPECT_EQ(Curve().At(1), 0);
}

TEST(Curves, FollowTheGivenSlopes) {
    const Curve jump = Parse("0 0 4, 0.5 1 0, 1 0 -4"); // 4t - 4t²
    for (const float t : {0.1f, 0.25f, 0.5f, 0.9f}) EXPECT_NEAR(jump.At(t), 4 * t - 4 * t * t, 1e-5f);
    const Curve corner = Parse("0 0 0, 1 1 0 -1, 2 0");
    EXPECT_FLOAT_EQ(corner.At(0.5f), 0.5f);
    EXPECT_FLOAT_EQ(corner.At(1.5f), 0.5f);
}

TEST(Curves, StepWhereTwoKeysShareATime) {
    const Curve step = Parse("0 0, 1 0, 1 5, 2 5");
    EXPECT_EQ(step.At(0.999f), 0);
    EXPECT_EQ(step.At(1), 5);
}

TEST(Curves, RejectInvalidText) {
    Curve curve = Curve::Line(0, 1, 2, 3);
    for (const char* text : {"", "1", "0 0, 1 x", "1 0, 0 0", "0 0 0 0 0"}) {
        EXPECT_FALSE(FromText(text, curve)) << text;
    }
    EXPECT_EQ(curve, Parse("0 1, 2 3"));
}

} // namespace
