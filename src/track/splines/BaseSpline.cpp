/*
 * Finds places on a chain of cubic curves and turns them into poses, reaching the knots through
 * the virtual accessors. The two searches walk the curves in order and return a SplinePosition
 * that names a curve by its first knot, and GetTransform computes the pose at such a place.
 * FindRatio and FindParameter use a knot's lookup table in opposite directions, to convert between
 * the curve parameter and the fraction of the curve's length.
 */
#include "track/splines/BaseSpline.h"

#include "platform/maths/Rotations.h"
#include "platform/objects/Object.h"
#include "track/splines/Knot.h"

namespace Zephrun {
namespace {

// How near a point must be, along the plane's normal, to count as on the plane. It is a true
// distance only if the normal has unit length.
constexpr float onPlane = 0.01f;

} // namespace

DESCRIBE(BaseSpline, Component)

void BaseSpline::GetTransform(glm::vec3& position, glm::quat& rotation, const SplinePosition& place,
                              bool reverse) {
    const BaseSpline& spline = *place.m_spline;
    const int knot = place.m_knotIndex;
    glm::vec3 point, tangent;
    spline.PointAndTangentAlongSpline(point, tangent, knot, place.m_t);
    // The up axis is blended by the fraction of length, not by the parameter. The searches below
    // leave m_segmentRatio at 0, which gives the first knot's up axis.
    const glm::vec3 up = glm::mix(spline.GetKnotTransform(knot).Up(), spline.GetKnotTransform(knot + 1).Up(),
                                  glm::clamp(place.m_segmentRatio, 0.0f, 1.0f));
    position = point + spline.Owner().Rotation() * place.m_offset;
    rotation = LookRotation(reverse ? -tangent : tangent, up);
}

LightweightTransform BaseSpline::GetTailKnot() const {
    return KnotCount() > 0 ? GetKnotTransform(KnotCount() - 1) : LightweightTransform();
}

BaseSpline::SplinePosition BaseSpline::FindNearestPointOnSpline(const glm::vec3& position) {
    SplinePosition nearest{.m_valid = true, .m_spline = this, .m_knotIndex = -1};
    float minDistance = std::numeric_limits<float>::max();
    for (int knot = 0; knot + 1 < KnotCount(); ++knot) {
        const Bezier::BezierControls controls = GetBezierControlsForKnots(knot, knot + 1);
        const float t = Bezier::FindNearestPointOnSpline(position, controls);
        const glm::vec3 point = Bezier::PointAlongBezier(t, controls);
        const float distance = glm::dot(point - position, point - position);
        if (distance >= minDistance) continue;
        minDistance = distance;
        nearest.m_position = point;
        nearest.m_knotIndex = knot;
        nearest.m_t = t;
    }
    return nearest;
}

BaseSpline::SplinePosition BaseSpline::FindAdjacentPointOnSpline(const glm::vec3& position,
                                                                 const glm::vec3& forward) {
    const int last = KnotCount() - 1;
    if (last < 1) return {};
    const auto placeAt = [&](int knot, const glm::vec3& point) {
        return SplinePosition{.m_valid = true, .m_position = point, .m_spline = this, .m_knotIndex = knot};
    };
    glm::vec3 from = GetKnotTransform(0).m_location;
    float before = glm::dot(position - from, forward);
    if (std::abs(before) <= onPlane) return placeAt(0, from);
    for (int knot = 0; knot < last; ++knot) {
        const glm::vec3 to = GetKnotTransform(knot + 1).m_location;
        const float after = glm::dot(position - to, forward);
        if (std::abs(after) <= onPlane) return placeAt(knot + 1, to);
        // The two knots lie on opposite sides of the plane. With forward along +z, a position at z
        // = 5 and knots at z = 0, 4 and 10, the distances are 5, 1 and -5, so the curve from knot
        // 1 is searched.
        if ((before >= 0) != (after >= 0)) {
            const Bezier::BezierControls controls = GetBezierControlsForKnots(knot, knot + 1);
            const float t = FindAdjacentPointOnSegment(forward, position, controls);
            SplinePosition place = placeAt(knot, Bezier::PointAlongBezier(t, controls));
            place.m_t = t;
            return place;
        }
        before = after;
    }
    return {};
}

// Finds the crossing by bisection.
float BaseSpline::FindAdjacentPointOnSegment(const glm::vec3& forward, const glm::vec3& pointOnPlane,
                                             const Bezier::BezierControls& curveControls) {
    const auto toPlane = [&](float t) {
        return glm::dot(pointOnPlane - Bezier::PointAlongBezier(t, curveControls), forward);
    };
    float t = 0.5f;
    // Each pass tests the middle and both ends of the remaining interval: first 0.5, 0 and 1, then
    // perhaps 0.75, 0.5 and 1. There are at most 23 passes.
    for (float half = 0.5f; half > 0.0000001f; half /= 2) {
        const float here = toPlane(t);
        if (std::abs(here) <= onPlane) return t;
        if (std::abs(toPlane(t - half)) <= onPlane) return t - half;
        if (std::abs(toPlane(t + half)) <= onPlane) return t + half;
        // A positive value means that the curve has not reached the plane yet, so the search moves
        // up. This relies on a curve that runs in the direction of `forward`.
        t += here <= 0 ? -half / 2 : half / 2;
    }
    return t;
}

float BaseSpline::PointAndTangentAlongSpline(glm::vec3& point, glm::vec3& tangent, int knot, float t) const {
    return Bezier::PointAndTangentAlongBezier(point, tangent, t, GetBezierControlsForKnots(knot, knot + 1));
}

float BaseSpline::FindRatio(int knot, float t) const {
    int first = 0;
    int end = Knot::numDiv;
    if (t >= GetKnotLUTValue(knot, end)) return 1;
    // Keeps t below the entry at `end`. If t falls between entries 3 and 4, the result is 3 /
    // numDiv.
    while (end - first > 1) {
        const int middle = (first + end) / 2;
        (t < GetKnotLUTValue(knot, middle) ? end : first) = middle;
    }
    return static_cast<float>(first) / Knot::numDiv;
}

float BaseSpline::FindParameter(int knot, float ratio) const {
    const float part = ratio * Knot::numDiv;
    const int whole = static_cast<int>(part);
    // A `part` of 3.25 gives the value a quarter of the way from entry 3 to entry 4. At ratio 1
    // the second index is numDiv + 1, with weight 0, so the accessor has to accept it.
    return glm::mix(GetKnotLUTValue(knot, whole), GetKnotLUTValue(knot, whole + 1),
                    part - static_cast<float>(whole));
}

glm::vec3 BaseSpline::PointOnSegmentUsingLinearTime(int segmentStartKnot,
                                                    const Bezier::BezierControls& curveControls,
                                                    float ratio) const {
    return Bezier::PointAlongBezier(FindParameter(segmentStartKnot, ratio), curveControls);
}

} // namespace Zephrun
