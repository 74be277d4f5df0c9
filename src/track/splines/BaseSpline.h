#pragma once

#include "core/geometry/LightweightTransform.h"
#include "track/splines/Bezier.h"
#include "track/splines/KnotTrackType.h"

namespace Zephrun {

// A path through a sequence of knots, with one cubic curve between each pair. Every knot stores the length of
// its curve and a lookup table from fractions of that length to curve parameters, so moving at constant speed
// is cheap.
class BaseSpline : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Splines";

    // A position on a spline.
    struct SplinePosition {
        bool m_valid = false;
        glm::vec3 m_position{0};
        glm::vec3 m_offset{0}; // from the curve, in the spline object's local axes
        Ref<BaseSpline> m_spline;
        int m_knotIndex = 0; // the curve's first knot; -1 if the spline has no curve
        float m_t = 0;
        float m_segmentRatio = 0; // a fraction of the curve's length
        float m_splineDistance = 0;
        float m_splineRatio = 0;
    };

    // The pose at a position. With `reverse` it faces backwards along the curve.
    static void GetTransform(glm::vec3& position, glm::quat& rotation, const SplinePosition& place,
                             bool reverse);

    // A knot index out of range throws OutOfRangeError.
    virtual int KnotCount() const = 0;
    virtual float TotalLength() const = 0;
    virtual LightweightTransform GetKnotTransform(int index) const = 0;
    virtual KnotTrackType::Type GetKnotType(int index) const = 0;
    virtual float GetKnotLength(int index) const = 0;
    // The curve parameter at `lutIndex / Knot::numDiv` of the length of the knot's curve.
    virtual float GetKnotLUTValue(int knotIndex, int lutIndex) const = 0;
    virtual Bezier::BezierControls GetBezierControlsForKnots(int knot0Index, int knot1Index) const = 0;
    // Updates the knots' cached world positions after the object has moved.
    virtual void RecalulatePositions() = 0;

    // Returns an all-zero pose if there are no knots.
    LightweightTransform GetTailKnot() const;
    // The result is marked valid even if the spline has no curve.
    SplinePosition FindNearestPointOnSpline(const glm::vec3& position);
    // Where the spline crosses the plane through `position` with the normal `forward`. The result is invalid
    // if there is no crossing.
    SplinePosition FindAdjacentPointOnSpline(const glm::vec3& position, const glm::vec3& forward);
    float PointAndTangentAlongSpline(glm::vec3& point, glm::vec3& tangent, int knot, float t) const;
    // The fraction of a curve's length before `t`, rounded down to a lookup table entry.
    float FindRatio(int knot, float t) const;
    // The curve parameter at a fraction of a curve's length.
    float FindParameter(int knot, float ratio) const;

    glm::vec3 PointOnSegmentUsingLinearTime(int segmentStartKnot, const Bezier::BezierControls& curveControls,
                                            float ratio) const;
    static float FindAdjacentPointOnSegment(const glm::vec3& forward, const glm::vec3& pointOnPlane,
                                            const Bezier::BezierControls& curveControls);
};

} // namespace Zephrun
