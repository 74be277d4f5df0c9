#pragma once

#include "core/geometry/LightweightTransform.h"
#include "track/splines/Bezier.h"
#include "track/splines/KnotTrackType.h"

namespace Zephrun {

// A path through a row of knots, one cubic curve from each to the next. Every knot brings the length of its
// curve and a table that turns shares of that length into curve parameters, so that moving along at constant
// speed is a look-up.
class BaseSpline : public Component {
    REFLECTED
public:
    static constexpr std::string_view Space = "Zephrun.Splines";

    // A place on a spline.
    struct SplinePosition {
        bool m_valid = false;
        glm::vec3 m_position{0};
        glm::vec3 m_offset{0}; // beside the curve, in the spline object's own axes
        Ref<BaseSpline> m_spline;
        int m_knotIndex = 0; // where the curve starts; -1 when there was none
        float m_t = 0;
        float m_segmentRatio = 0; // share of the curve's length
        float m_splineDistance = 0;
        float m_splineRatio = 0;
    };

    // The pose at a place; in reverse it looks back along the curve.
    static void GetTransform(glm::vec3& position, glm::quat& rotation, const SplinePosition& place,
                             bool reverse);

    // Knots beyond the spline raise OutOfRangeError.
    virtual int KnotCount() const = 0;
    virtual float TotalLength() const = 0;
    virtual LightweightTransform GetKnotTransform(int index) const = 0;
    virtual KnotTrackType::Type GetKnotType(int index) const = 0;
    virtual float GetKnotLength(int index) const = 0;
    // The curve parameter at so many of a knot's `Knot::numDiv` equal parts of its length.
    virtual float GetKnotLUTValue(int knotIndex, int lutIndex) const = 0;
    virtual Bezier::BezierControls GetBezierControlsForKnots(int knot0Index, int knot1Index) const = 0;
    // Takes the knots along after their object has moved, where they do not follow by themselves.
    virtual void RecalulatePositions() = 0;

    // All zero when there is no knot.
    LightweightTransform GetTailKnot() const;
    // Valid even when there is no curve to look at.
    SplinePosition FindNearestPointOnSpline(const glm::vec3& position);
    // Where the plane through the position, across the direction, cuts the spline; invalid when it does not.
    SplinePosition FindAdjacentPointOnSpline(const glm::vec3& position, const glm::vec3& forward);
    float PointAndTangentAlongSpline(glm::vec3& point, glm::vec3& tangent, int knot, float t) const;
    // The share of a curve's length before t, down to a whole part.
    float FindRatio(int knot, float t) const;
    // The curve parameter at a share of a curve's length.
    float FindParameter(int knot, float ratio) const;

    glm::vec3 PointOnSegmentUsingLinearTime(int segmentStartKnot, const Bezier::BezierControls& curveControls,
                                            float ratio) const;
    static float FindAdjacentPointOnSegment(const glm::vec3& forward, const glm::vec3& pointOnPlane,
                                            const Bezier::BezierControls& curveControls);
};

} // namespace Zephrun
