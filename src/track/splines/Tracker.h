#pragma once

#include "track/splines/BaseSpline.h"

namespace Zephrun {

// A cursor that moves along a spline by distance, and on to the next one at its end. Seat it with Reset();
// then advance it once a step.
class Tracker {
public:
    Tracker() = default;
    explicit Tracker(const BaseSpline::SplinePosition& position) { Reset(position); }

    // The place must name a spline, as those that a spline's own searches answer do.
    void Reset(const BaseSpline::SplinePosition& position);
    // Moves by the speed, which is never negative, times the delta of this step. True when it came to the end
    // of its spline: without a next one it is then for the owner to place it anew.
    bool AdvanceAlongSpline(float speed, BaseSpline* nextSpline);
    // To the start of the next curve; true when that is the next spline's.
    bool AdvanceToNextKnot(BaseSpline* nextSpline);

    // Looks along the spline, also in reverse.
    void GetTransform(glm::vec3& position, glm::quat& rotation) const;

    // Its point is that of the last seating or jump.
    const BaseSpline::SplinePosition& GetSplinePosition() const { return m_position; }
    BaseSpline* GetSpline() const { return m_position.m_spline.Get(); }
    int KnotIndex() const { return m_position.m_knotIndex; }
    float T() const { return m_position.m_t; }
    float SplineDistance() const { return m_position.m_splineDistance; }
    float SplineRatio() const { return m_position.m_splineRatio; }
    float CurrentPositionRatio() const { return m_position.m_segmentRatio; }
    float SegmentDistance() const { return m_segmentDistance; }
    float GetCurrentSplineSegmentLength() const { return GetSpline()->GetKnotLength(KnotIndex()); }

    bool IsReverse() const { return m_reverse; }
    void SetIsReverse(bool reverse) { m_reverse = reverse; }

    static bool IsInFront(const Tracker& tracker0, const Tracker& tracker1) {
        return IsInFront(tracker0, tracker1.KnotIndex(), tracker1.T());
    }
    // On the same spline.
    static bool IsInFront(const Tracker& tracker0, int knotIndex1, float t1);

private:
    void UpdateCurveControls();
    // Follows the distance over at most one knot, and returns the length of the curve it then stands on.
    float HandleEndOfSplineSegment(bool& end, BaseSpline* nextSpline);
    float MoveToKnot(int knotIndex);
    float MoveOnto(BaseSpline& nextSpline);

    BaseSpline::SplinePosition m_position;
    float m_segmentDistance = 0; // from the curve's first knot
    bool m_reverse = false;
    Bezier::BezierControls m_curveControls;
};

} // namespace Zephrun
