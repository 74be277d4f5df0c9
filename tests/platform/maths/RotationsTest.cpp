#include "platform/maths/Rotations.h"

#include <gtest/gtest.h>

namespace {

using namespace platform;

void ExpectAlmostEqual(const glm::vec3& value, const glm::vec3& expected, float tolerance = 1e-4f) {
    EXPECT_LT(glm::length(value - expected), tolerance)
        << value.x << " " << value.y << " " << value.z << " instead of " << expected.x << " " << expected.y
        << " " << expected.z;
}

const glm::vec3 right(1, 0, 0), up(0, 1, 0), forward(0, 0, 1);

TEST(Rotations, EulerAnglesRotateZThenXThenY) {
    ExpectAlmostEqual(FromEuler({0, 90, 0}) * forward, right);
    ExpectAlmostEqual(FromEuler({90, 0, 0}) * forward, -up);
    ExpectAlmostEqual(FromEuler({0, 0, 90}) * right, up);
    ExpectAlmostEqual(FromEuler({90, 90, 0}) * up, right);
    ExpectAlmostEqual(FromEuler({90, 0, 90}) * right, forward);
}

TEST(Rotations, ToEulerReturnsAnglesFrom0To360) {
    const std::pair<glm::vec3, glm::vec3> cases[] = {
        {{0, 0, 0}, {0, 0, 0}},        {{10, 20, 30}, {10, 20, 30}},  {{-10, 200, 350}, {350, 200, 350}},
        {{100, 0, 0}, {80, 180, 180}}, // the same rotation, with x within 90 degrees
        {{90, 30, 0}, {90, 30, 0}},    {{-90, 30, 20}, {270, 50, 0}},
    };
    for (const auto& [degrees, expected] : cases)
        ExpectAlmostEqual(ToEuler(FromEuler(degrees)), expected, 0.05f);
}

TEST(Rotations, LooksAlongADirection) {
    const glm::quat rotation = LookRotation({1, 1, 0});
    ExpectAlmostEqual(rotation * forward, glm::normalize(glm::vec3(1, 1, 0)));
    ExpectAlmostEqual(rotation * right, {0, 0, -1});
    EXPECT_EQ(LookRotation({0, 0, 0}), glm::quat(1, 0, 0, 0));
    for (const glm::vec3& alongHint : {up, -up})
        ExpectAlmostEqual(LookRotation(alongHint) * forward, alongHint);
    ExpectAlmostEqual(LookRotation(forward, right) * up, right);
}

TEST(Rotations, TakeTheShortestPath) {
    const glm::quat from = FromEuler({0, 350, 0});
    const glm::quat to = -FromEuler({0, 30, 0}); // the negated quaternion is the same rotation
    EXPECT_NEAR(AngleBetween(from, to), 40, 1e-3f);
    ExpectAlmostEqual(ToEuler(Slerp(from, to, 0.25f)), {0, 0, 0}, 0.01f);
    ExpectAlmostEqual(ToEuler(Nlerp(from, to, 0.5f)), {0, 10, 0}, 0.01f);
    ExpectAlmostEqual(ToEuler(Slerp(from, to, 3)), {0, 30, 0}, 0.01f);
    ExpectAlmostEqual(ToEuler(TurnTowards(from, to, 15)), {0, 5, 0}, 0.01f);
    EXPECT_EQ(TurnTowards(from, to, 50), to);
}

TEST(Rotations, SplitIntoAngleAndAxis) {
    const AngleAxis split = ToAngleAxis(FromAngleAxis(200, {0, 3, 0}));
    EXPECT_NEAR(split.Degrees, 200, 1e-3f);
    ExpectAlmostEqual(split.Axis, up);
    EXPECT_EQ(ToAngleAxis(glm::quat(1, 0, 0, 0)).Degrees, 0);
}

} // namespace
