/*
 * Evaluates, measures, splits, joins and bounds single cubic curves given by four control points,
 * without keeping any state. The other routines build on the point and derivative functions: the
 * nearest-point search compares squared distances, the length functions add up chords, and the
 * bounds look for extrema by Newton's method. CalculateBounds turns the curve into the frame of
 * its chord, lets CalculateBoundsAxisAligned measure it there and turns the corners back.
 */
#include "track/splines/Bezier.h"

#include "platform/maths/Rotations.h"

namespace Zephrun {
namespace {

// A third of the first derivative.
glm::vec3 UnnormalisedTangent(float t, const Bezier::BezierControls& c) {
    const float a = 1 - t;
    return (c.controlPt1 - c.controlPt0) * (a * a) + (c.controlPt2 - c.controlPt1) * (2 * t * a) +
           (c.controlPt3 - c.controlPt2) * (t * t);
}

float FindExtremum(float t, const Bezier::BezierControls& controls, int axis) {
    constexpr int maxSteps = 11;
    for (int i = 0; i < maxSteps; ++i) {
        // A zero second derivative makes `next` infinite or NaN, which fails the test below until
        // the steps run out. The coordinates 0, 1, 1, 0 have derivative 3 and second derivative -6
        // at t = 0, so one step reaches the maximum at 0.5.
        const float next = t - Bezier::DerivativeAlongBezier(t, controls)[axis] /
                                   Bezier::SecondDerivativeAlongBezier(t, controls)[axis];
        if (std::abs(next - t) < 0.001f) return t;
        t = next;
    }
    return 0;
}

} // namespace

glm::vec3 Bezier::PointAlongBezier(float t, const BezierControls& c) {
    const float a = 1 - t;
    return c.controlPt0 * (a * a * a) + c.controlPt1 * (3 * a * a * t) + c.controlPt2 * (3 * a * t * t) +
           c.controlPt3 * (t * t * t);
}

float Bezier::PointAndTangentAlongBezier(glm::vec3& point, glm::vec3& tangent, float t,
                                         const BezierControls& controls) {
    point = PointAlongBezier(t, controls);
    const glm::vec3 raw = UnnormalisedTangent(t, controls);
    const float length = glm::length(raw);
    // A handle that lies on its end makes the derivative there zero, and dividing by its length
    // would give NaN.
    tangent = length > 0.00001f ? raw / length : glm::vec3(0);
    return length;
}

glm::vec3 Bezier::TangentAlongBezier(float t, const BezierControls& controls) {
    const glm::vec3 raw = UnnormalisedTangent(t, controls);
    const float length = glm::length(raw);
    return length > 0.00001f ? raw / length : glm::vec3(0);
}

glm::vec3 Bezier::DerivativeAlongBezier(float t, const BezierControls& controls) {
    return UnnormalisedTangent(t, controls) * 3.0f;
}

glm::vec3 Bezier::SecondDerivativeAlongBezier(float t, const BezierControls& c) {
    return (c.controlPt2 - c.controlPt1 * 2.0f + c.controlPt0) * (6 * (1 - t)) +
           (c.controlPt3 - c.controlPt2 * 2.0f + c.controlPt1) * (6 * t);
}

float Bezier::FindNearestPointOnSpline(const glm::vec3& point, const BezierControls& controls,
                                       float epsilon) {
    constexpr int maxPasses = 1000; // ends the search if epsilon is negative
    const auto distance = [&](float t) {
        const glm::vec3 offset = PointAlongBezier(t, controls) - point;
        return glm::dot(offset, offset);
    };
    float t = 0.5f;
    float here = epsilon < 0.5f ? distance(t) : 0;
    float step = 0.5f;
    for (int pass = 0; pass < maxPasses && step > epsilon; ++pass) {
        // With the default epsilon, nine passes take the step from 0.25 to about 0.001. These
        // steps add up to less than 0.5, so t stays between 0 and 1 and does not quite reach
        // either end.
        step *= 0.5f;
        const float before = distance(t - step);
        const float after = distance(t + step);
        if (here <= before && here <= after) continue;
        t += before < after ? -step : step;
        here = std::min(before, after);
    }
    return t;
}

float Bezier::CalculateSegmentLengthRecursive(float start, float end, const BezierControls& controls) {
    // The chord is compared with the two chords through the middle. A chord of 3 against 2 + 2
    // differs too much, so each half is then measured by itself.
    const float middle = (start + end) / 2;
    const glm::vec3 from = PointAlongBezier(start, controls);
    const glm::vec3 over = PointAlongBezier(middle, controls);
    const glm::vec3 to = PointAlongBezier(end, controls);
    const float polyline = glm::distance(from, over) + glm::distance(to, over);
    // The comparisons are written so that a NaN ends the recursion.
    if (!(polyline > 0.1) || !(std::abs(glm::distance(from, to) - polyline) > 0.000001)) return polyline;
    return CalculateSegmentLengthRecursive(start, middle, controls) +
           CalculateSegmentLengthRecursive(middle, end, controls);
}

float Bezier::CalculateLengthBruteForce(const BezierControls& controls, int iterations) {
    float length = 0;
    glm::vec3 from = controls.controlPt0;
    for (int i = 1; i <= iterations; ++i) {
        const glm::vec3 to =
            PointAlongBezier(static_cast<float>(i) / static_cast<float>(iterations), controls);
        length += glm::distance(from, to);
        from = to;
    }
    return length;
}

void Bezier::SplitSpline(BezierControls& first, BezierControls& second, const BezierControls& controls,
                         float ratio) {
    const BezierControls c = controls; // a copy, because `first` or `second` may alias it
    // Repeated blending gives the new handles. For the coordinates 0, 1, 2, 3 and ratio 0.5, `cut`
    // is 1.5 and the halves are 0, 0.5, 1, 1.5 and 1.5, 2, 2.5, 3.
    const glm::vec3 a = glm::mix(c.controlPt0, c.controlPt1, ratio);
    const glm::vec3 b = glm::mix(c.controlPt1, c.controlPt2, ratio);
    const glm::vec3 d = glm::mix(c.controlPt2, c.controlPt3, ratio);
    const glm::vec3 ab = glm::mix(a, b, ratio);
    const glm::vec3 bd = glm::mix(b, d, ratio);
    const glm::vec3 cut = glm::mix(ab, bd, ratio);
    first = {c.controlPt0, a, ab, cut};
    second = {cut, bd, d, c.controlPt3};
}

// The combined curve passes through the joint at t = 0.5. The start's handle sets its direction there.
Bezier::BezierControls Bezier::CombineSplines(const BezierControls& first, const BezierControls& second) {
    const glm::vec3 start = first.controlPt0;
    const glm::vec3 joint = first.controlPt3;
    const glm::vec3 end = second.controlPt3;
    // At t = 0.5 a cubic is a quarter the midpoint of its ends plus three quarters the midpoint of
    // its handles, here `apex`. Hence the factor 4/3: with both ends at 0 and the joint at 1,
    // `apex` is 4/3.
    const glm::vec3 apex = glm::mix((start + end) * 0.5f, joint, 4.0f / 3);
    const glm::vec3 aside = (first.controlPt1 - start) * 0.25f;
    // Reverses SplitSpline at ratio 0.5: these are the midpoints between each end and its handle,
    // so doubling them and subtracting the end yields the handles.
    const glm::vec3 before = 2.0f * (joint - aside) - apex;
    const glm::vec3 after = 2.0f * (joint + aside) - apex;
    return {start, 2.0f * before - start, 2.0f * after - end, end};
}

float Bezier::NewtonRaphsonIterationX(float start, const BezierControls& controls) {
    return FindExtremum(start, controls, 0);
}
float Bezier::NewtonRaphsonIterationZ(float start, const BezierControls& controls) {
    return FindExtremum(start, controls, 2);
}

void Bezier::CalculateBoundsAxisAligned(glm::vec3& min, glm::vec3& max, int steps,
                                        const BezierControls& controls) {
    min = glm::min(controls.controlPt0, controls.controlPt3);
    max = glm::max(controls.controlPt0, controls.controlPt3);
    const auto widen = [&](float t) {
        // Also rejects NaN and the 0 that stands for a failed search. The ends are already in the
        // box.
        if (!(t > 0 && t < 1)) return;
        const glm::vec3 point = PointAlongBezier(t, controls);
        min = glm::min(min, point);
        max = glm::max(max, point);
    };
    for (int i = 0; i <= steps; ++i) {
        // Each derivative is quadratic and can have two roots, so the seeds are spread over the
        // curve to let the iteration reach both.
        const float seed = static_cast<float>(i) / static_cast<float>(steps);
        widen(NewtonRaphsonIterationX(seed, controls));
        widen(NewtonRaphsonIterationZ(seed, controls));
    }
}

void Bezier::CalculateBounds(std::array<glm::vec3, 8>& box, int steps, const BezierControls& controls) {
    const glm::vec3 origin = controls.controlPt0;
    const glm::quat back = LookRotation(controls.controlPt3 - origin);
    // The conjugate of a unit quaternion is its inverse. Turning the control points turns the
    // whole curve, so no sample has to be turned separately.
    const glm::quat along = glm::conjugate(back);
    glm::vec3 min, max;
    CalculateBoundsAxisAligned(min, max, steps,
                               {glm::vec3(0), along * (controls.controlPt1 - origin),
                                along * (controls.controlPt2 - origin),
                                along * (controls.controlPt3 - origin)});
    box = {glm::vec3(min.x, min.y, min.z), {min.x, min.y, max.z}, {max.x, min.y, max.z},
           {max.x, min.y, min.z},          {min.x, max.y, min.z}, {min.x, max.y, max.z},
           {max.x, max.y, max.z},          {max.x, max.y, min.z}};
    for (glm::vec3& corner : box) corner = origin + back * corner;
}

} // namespace Zephrun
