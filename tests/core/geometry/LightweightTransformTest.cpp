#include "core/geometry/LightweightTransform.h"

#include "core/geometry/QuaternionExtensions.h"
#include "core/geometry/Vector3Extensions.h"
#include "core/unused/geometry/Vector3Extensions.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

using Poses = EngineTest;

bool IsNear(const glm::vec3& a, const glm::vec3& b) { return glm::length(a - b) < 1e-4f; }

TEST_F(Poses, AreInterpolatedAndAppliedToAnObject) {
    Object& source = Object::Make("source");
    source.SetPose({1, 2, 3}, FromEuler({0, 90, 0}));
    const LightweightTransform start(source);
    EXPECT_TRUE(IsNear(start.Forwards(), {1, 0, 0}));
    EXPECT_TRUE(IsNear(start.Right(), {0, 0, -1}));

    const LightweightTransform target({1, 2, 13}, FromEuler({0, 0, 0}));
    const LightweightTransform middle = LightweightTransform::Lerp(start, target, 0.5f);
    EXPECT_TRUE(IsNear(middle.m_location, {1, 2, 8}));
    EXPECT_NEAR(AngleBetween(middle.m_orientation, target.m_orientation), 45, 0.01f);

    LightweightTransform follower = start;
    follower.SmoothTowards(target, 4, 30, false);
    EXPECT_TRUE(IsNear(follower.m_location, {1, 2, 7}));
    EXPECT_NEAR(AngleBetween(follower.m_orientation, target.m_orientation), 60, 0.01f);
    follower.SmoothTowards(target, 40, 0, true);
    follower.ApplyTo(source);
    EXPECT_TRUE(IsNear(source.Position(), {1, 2, 13}));
    EXPECT_TRUE(IsNear(source.Forward(), {0, 0, 1}));
}

TEST_F(Poses, RoundTripThroughAMatrix) {
    Object& object = Object::Make("object");
    object.SetPose({4, 5, 6}, FromEuler({20, 130, 0}));
    const glm::mat4 matrix = object.ToWorld();
    EXPECT_EQ(Vector3Extensions::ExtractTranslationFromMatrix(matrix), glm::vec3(4, 5, 6));
    EXPECT_LT(AngleBetween(QuaternionExtensions::ExtractRotationFromMatrix(matrix), object.Rotation()),
              0.05f);
    EXPECT_EQ(QuaternionExtensions::ExtractRotationFromMatrix(glm::mat4(0)), glm::quat(1, 0, 0, 0));
}

TEST_F(Poses, AreDampedPerAxis) {
    glm::vec3 velocity(0);
    const glm::vec3 current(0, 10, 350);
    const glm::vec3 target(10, 10, 10);
    EXPECT_EQ(Vector3Extensions::SmoothDampIndependentAxis(current, target, velocity, glm::vec3(1)), current);
    RunFrames(1, 0.1);
    const glm::vec3 times(0.1f, 1, 1);
    const glm::vec3 moved = Vector3Extensions::SmoothDampIndependentAxis(current, target, velocity, times);
    EXPECT_GT(moved.x, 5);
    EXPECT_EQ(moved.y, 10);
    EXPECT_LT(moved.z, 350);
    velocity = glm::vec3(0);
    EXPECT_GT(Vector3Extensions::SmoothDampAngleIndependentAxis(current, target, velocity, times).z, 350);

    velocity = {0, 5, 0};
    const glm::vec3 left =
        Corvane::Vector3Extensions::SmoothDampIndependentAxis(current, target, velocity, times);
    EXPECT_EQ(left, moved) << "the studio's form leaves an axis at its target, however fast it is";
    EXPECT_EQ(velocity.y, 5);
    EXPECT_GT(Vector3Extensions::SmoothDampIndependentAxis(current, target, velocity, times).y, 10);
}

} // namespace
