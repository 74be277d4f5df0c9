/*
 * Checks the cubic curve functions against shapes whose answers are known in other ways: a line, a
 * near quarter circle and a curve that is sampled densely. Points, tangents and lengths come
 * first, then the nearest-point search, splitting and combining, and bounds. The functions take
 * control points and return values or fill output arguments, so the tests share nothing but the
 * constant curves.
 */
#include "track/splines/Bezier.h"

#include <gtest/gtest.h>

namespace {

using namespace Zephrun;

// Evenly spaced control points make z = 3t, so a parameter can be read straight from a position.
const Bezier::BezierControls straight{{0, 0, 0}, {0, 0, 1}, {0, 0, 2}, {0, 0, 3}};
// Approximates a quarter circle around (10, 0, 0).
const Bezier::BezierControls quarter{{0, 0, 0}, {0, 0, 5.5228f}, {4.4772f, 0, 10}, {10, 0, 10}};
// A rising curve with extrema in x and z.
const Bezier::BezierControls loop{{0, 0, 0}, {8, 2, 12}, {-6, 4, 12}, {3, 5, -2}};

// A quarter of the circumference at radius 10: 10 times pi / 2.
constexpr float quarterLength = 15.708f;

void ExpectNear(const glm::vec3& a, const glm::vec3& b, float tolerance = 0.001f) {
    EXPECT_LT(glm::distance(a, b), tolerance)
        << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
}

TEST(Bezier, PointsTangentsAndLengthsFollowTheCurve) {
    glm::vec3 point, tangent;
    const float speed = Bezier::PointAndTangentAlongBezier(point, tangent, 0.5f, quarter);
    ExpectNear(point, glm::vec3(10 - 7.0711f, 0, 7.0711f), 0.01f);
    ExpectNear(tangent, glm::normalize(glm::vec3(1, 0, 1)));
    ExpectNear(tangent, Bezier::TangentAlongBezier(0.5f, quarter));
    // The returned speed leaves out the factor 3 of a cubic's derivative, so it must be tripled to
    // match.
    EXPECT_NEAR(speed * 3, glm::length(Bezier::DerivativeAlongBezier(0.5f, quarter)), 0.001f);

    EXPECT_NEAR(Bezier::CalculateLength(quarter), quarterLength, 0.01f);
    EXPECT_NEAR(Bezier::CalculateLengthBruteForce(quarter, 200), quarterLength, 0.01f);
    EXPECT_EQ(Bezier::CalculateLengthBruteForce(quarter, 0), 0);

    // With all control points in one place there is no direction. The tangent has to be a zero
    // vector, as normalising a zero derivative would give NaN.
    const Bezier::BezierControls still{{1, 2, 3}, {1, 2, 3}, {1, 2, 3}, {1, 2, 3}};
    EXPECT_EQ(Bezier::PointAndTangentAlongBezier(point, tangent, 0.3f, still), 0);
    EXPECT_EQ(tangent, glm::vec3(0));

    const Bezier::BezierControls broken{{0, 0, 0}, {0, 0, NAN}, {0, 0, 2}, {0, 0, 3}};
    EXPECT_TRUE(std::isnan(Bezier::CalculateLength(broken)));
}

TEST(Bezier, FindsTheNearestParameter) {
    // Points beyond an end give a parameter just inside it, 1/1024 or 1023/1024, and not exactly 0
    // or 1.
    EXPECT_EQ(Bezier::FindNearestPointOnSpline({0, 0, -5}, straight), 1.0f / 1024);
    EXPECT_EQ(Bezier::FindNearestPointOnSpline({1, 0, 9}, straight), 1023.0f / 1024);
    EXPECT_EQ(Bezier::FindNearestPointOnSpline({0, 0, 0}, straight, 0.5f), 0.5f);
    // Only z matters on this line, since the offset in x and y is at right angles to it: 0.6 / 3 =
    // 0.2.
    EXPECT_NEAR(Bezier::FindNearestPointOnSpline({4, 1, 0.6f}, straight), 0.2f, 0.001f);
    EXPECT_NEAR(Bezier::FindNearestPointOnSpline({4, 1, 0.6f}, straight, -1), 0.2f, 0.001f);
    // A point on the circle is its own nearest point.
    for (const float angle : {0.2f, 0.7f, 1.3f}) {
        // The angle runs from the start of the curve: 0 gives the origin and a quarter turn gives
        // (10, 0, 10).
        const glm::vec3 onCircle =
            glm::vec3(10, 0, 0) + 10.0f * glm::vec3(-std::cos(angle), 0, std::sin(angle));
        const float t = Bezier::FindNearestPointOnSpline(onCircle, quarter);
        ExpectNear(Bezier::PointAlongBezier(t, quarter), onCircle, 0.03f);
    }
}

TEST(Bezier, SplitsAndCombines) {
    Bezier::BezierControls first, second;
    Bezier::SplitSpline(first, second, loop, 0.3f);
    // Each part runs from 0 to 1 again. Halfway through the first is 0.5 * 0.3 = 0.15 of the
    // whole, and halfway through the second is 0.3 + 0.5 * 0.7 = 0.65.
    ExpectNear(Bezier::PointAlongBezier(0.5f, first), Bezier::PointAlongBezier(0.15f, loop));
    ExpectNear(Bezier::PointAlongBezier(0.5f, second), Bezier::PointAlongBezier(0.65f, loop));

    const Bezier::BezierControls whole = Bezier::CombineSplines(first, second);
    ExpectNear(Bezier::PointAlongBezier(0, whole), loop.controlPt0);
    // The combined curve passes the joint at 0.5 although the split was at 0.3. Its parameters
    // therefore differ from those of the original, and only the ends and the joint are compared.
    ExpectNear(Bezier::PointAlongBezier(0.5f, whole), first.controlPt3);
    ExpectNear(Bezier::PointAlongBezier(1, whole), loop.controlPt3);
}

TEST(Bezier, BoundsFitTheCurveTightly) {
    glm::vec3 min, max;
    Bezier::CalculateBoundsAxisAligned(min, max, 8, loop);
    // The starting values are inverted, so the first sample replaces both.
    glm::vec3 least(1e9f), most(-1e9f);
    for (int i = 0; i <= 1000; ++i) {
        const glm::vec3 point = Bezier::PointAlongBezier(static_cast<float>(i) / 1000, loop);
        least = glm::min(least, point);
        most = glm::max(most, point);
    }
    ExpectNear(min, least, 0.01f);
    ExpectNear(max, most, 0.01f);

    // The box is aligned with the chord, so its width is the height of the arc.
    std::array<glm::vec3, 8> box;
    Bezier::CalculateBounds(box, 8, quarter);
    // Corners 0 and 1 span the chord, 10 times the square root of 2. Corners 0 and 3 span the rise
    // of the arc: the radius 10 less the 7.0711 from the centre to the chord.
    EXPECT_NEAR(glm::distance(box[0], box[1]), 14.142f, 0.01f);
    EXPECT_NEAR(glm::distance(box[0], box[3]), 10 - 7.0711f, 0.02f);
}

} // namespace
