#pragma once

#include "track/splines/BaseSpline.h"

namespace Zephrun {

// A cursor that moves along a spline by distance and continues on the next spline at the end. Position it
// with Reset(), then advance it once per physics step.
class Tracker {
public:
    Tracker() = default;
    explicit Tracker(const BaseSpline::SplinePosition& position) { Reset(position); }

    // `position.m_spline` must be set, as it is in the valid results of a spline's Find methods.
    void Reset(const BaseSpline::SplinePosition& position);
    // Moves by `speed` (never negative) times the step's delta time. Returns true on reaching the end of the
    // spline. If there is no next spline, the caller must then reposition the tracker.
    bool AdvanceAlongSpline(float speed, BaseSpline* nextSpline);
    // Jumps to the start of the next curve. Returns true if that curve is on `nextSpline`.
    bool AdvanceToNextKnot(BaseSpline* nextSpline);

    // The rotation faces forwards along the spline, even when moving in reverse.
    void GetTransform(glm::vec3& position, glm::quat& rotation) const;

    // The result's m_position is only updated by Reset() and AdvanceToNextKnot().
    const BaseSpline::SplinePosition& GetSplinePosition() const { return m_position; }
    BaseSpline* GetSpline() const { return m_position.m_spline.Get(); }
    int KnotIndex() const { return m_position.m_knotIndex; }
    float T() const { return m_position.m_t; }
    // Both are measured from the start of the spline, also when moving in reverse.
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
    // Both positions must be on the same spline.
    static bool IsInFront(const Tracker& tracker0, int knotIndex1, float t1);

private:
    void UpdateSplineDistance();
    void UpdateCurveControls();
    // Crosses at most one knot, and returns the length of the curve that the tracker is then on.
    float HandleEndOfSplineSegment(bool& end, BaseSpline* nextSpline);
    float MoveToKnot(int knotIndex);
    float MoveOnto(BaseSpline& nextSpline);

    BaseSpline::SplinePosition m_position;
    float m_segmentDistance = 0; // from the curve's first knot
    bool m_reverse = false;
    Bezier::BezierControls m_curveControls;
};

} // namespace Zephrun
