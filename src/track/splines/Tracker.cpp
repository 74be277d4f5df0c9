/*
 * Turns travelled distance into a position on a chain of curves. Each step is added to two
 * distances, one within the current curve and one along the whole spline; crossing a knot corrects
 * the first, and entering another spline recomputes the second. The ratio and curve parameter then
 * follow from the distance within the curve. GetTransform() uses curve controls cached at the last
 * knot change, so whatever changes the knot index must refresh them too.
 */
#include "track/splines/Tracker.h"

#include "platform/maths/Rotations.h"
#include "platform/objects/Time.h"
#include "track/splines/Knot.h"

namespace Zephrun {
namespace {

// FindRatio() rounds down to a table entry. This returns the fraction of the curve's length that it drops.
float RatioPastEntry(const BaseSpline& spline, int knot, float entryRatio, float t) {
    // An entry ratio of 0.25 is entry 32. A `t` halfway between entries 32 and 33 then adds 0.5 /
    // 128, about 0.004.
    const int entry = static_cast<int>(entryRatio * Knot::numDiv);
    const float from = spline.GetKnotLUTValue(knot, entry);
    const float to = spline.GetKnotLUTValue(knot, entry + 1);
    return to > from ? (t - from) / (to - from) / Knot::numDiv : 0;
}

} // namespace

// Movement is forwards again after this, so SetIsReverse() has to come after it.
void Tracker::Reset(const BaseSpline::SplinePosition& position) {
    m_position = position;
    m_reverse = false;
    const BaseSpline& spline = *m_position.m_spline;
    // No curve starts at the last knot, so use the end of the previous curve.
    if (const int last = spline.KnotCount() - 1; last > 0 && m_position.m_knotIndex == last) {
        m_position.m_knotIndex = last - 1;
        m_position.m_t = 1;
    }
    m_position.m_segmentRatio = spline.FindRatio(KnotIndex(), T());
    // The distance must be exact, or the next advance falls short and the runner stutters.
    const float ratio =
        CurrentPositionRatio() + RatioPastEntry(spline, KnotIndex(), CurrentPositionRatio(), T());
    m_segmentDistance = spline.GetKnotLength(KnotIndex()) * ratio;
    UpdateSplineDistance();
    UpdateCurveControls();
}

void Tracker::UpdateSplineDistance() {
    const BaseSpline& spline = *m_position.m_spline;
    float distance = m_segmentDistance;
    // Adds up all earlier curves: on knot 2, after curves of 10 and 20, a segment distance of 5
    // gives 35.
    for (int knot = 0; knot < KnotIndex(); ++knot) distance += spline.GetKnotLength(knot);
    m_position.m_splineDistance = distance;
    m_position.m_splineRatio = distance / spline.TotalLength();
}

void Tracker::UpdateCurveControls() {
    const BaseSpline& spline = *m_position.m_spline;
    // The last knot starts no curve; the previous controls are kept there.
    if (KnotIndex() + 1 < spline.KnotCount()) {
        m_curveControls = spline.GetBezierControlsForKnots(KnotIndex(), KnotIndex() + 1);
    }
}

bool Tracker::AdvanceAlongSpline(float speed, BaseSpline* nextSpline) {
    if (!m_position.m_spline) return false;
    // In reverse the step is negative, because distances are measured from the start of the spline
    // either way.
    const float distance = Time::Delta() * (m_reverse ? -speed : speed);
    m_position.m_splineDistance += distance;
    m_position.m_splineRatio = SplineDistance() / m_position.m_spline->TotalLength();
    m_segmentDistance += distance;

    bool end = false;
    const float length = HandleEndOfSplineSegment(end, nextSpline);
    // Two knots at the same point mark a change of ground. The curve between them has zero length.
    const float ratio = length > 0 ? m_segmentDistance / length : 1;
    m_position.m_segmentRatio = ratio;
    // The lookup is only needed strictly inside the curve. At its ends or beyond them, the
    // parameter is the clamped ratio.
    m_position.m_t = ratio > 0 && ratio < 1 ? m_position.m_spline->FindParameter(KnotIndex(), ratio)
                                            : glm::clamp(ratio, 0.0f, 1.0f);
    return end;
}

float Tracker::HandleEndOfSplineSegment(bool& end, BaseSpline* nextSpline) {
    const BaseSpline& spline = *m_position.m_spline;
    const float length = GetCurrentSplineSegmentLength();
    if (m_segmentDistance < 0) {
        if (KnotIndex() > 0) {
            const float previousLength = MoveToKnot(KnotIndex() - 1);
            // The distance is negative here: -2 on entering a previous curve of length 10 becomes
            // 8.
            m_segmentDistance += previousLength;
            return previousLength;
        }
    } else if (m_segmentDistance > length) {
        // What remains is the overrun, which carries over to the next curve or spline.
        m_segmentDistance -= length;
        // The second to last knot is the last one that starts a curve.
        if (KnotIndex() < spline.KnotCount() - 2) return MoveToKnot(KnotIndex() + 1);
    } else {
        return length;
    }
    end = true;
    return nextSpline ? MoveOnto(*nextSpline) : length;
}

float Tracker::MoveToKnot(int knotIndex) {
    m_position.m_knotIndex = knotIndex;
    UpdateCurveControls();
    return GetCurrentSplineSegmentLength();
}

float Tracker::MoveOnto(BaseSpline& nextSpline) {
    // The spline must be switched first, since MoveToKnot() reads the controls and the length from
    // it.
    m_position.m_spline = &nextSpline;
    const float length = MoveToKnot(m_reverse ? nextSpline.KnotCount() - 2 : 0);
    const float overrun = std::abs(m_segmentDistance);
    // In reverse the next spline is entered from its end: an overrun of 2 on a last curve of
    // length 10 gives 8.
    m_segmentDistance = m_reverse ? length - overrun : overrun;
    UpdateSplineDistance();
    return length;
}

// On the last curve without a next spline, the knot index stays as it is and the result is false.
bool Tracker::AdvanceToNextKnot(BaseSpline* nextSpline) {
    const bool isLast = KnotIndex() >= m_position.m_spline->KnotCount() - 2;
    if (!isLast) {
        MoveToKnot(KnotIndex() + 1);
        m_segmentDistance = 0;
    } else if (nextSpline) {
        m_position.m_spline = nextSpline;
        MoveToKnot(0);
        // The next spline is entered at its first knot, so travel has to continue forwards.
        m_reverse = false;
        m_segmentDistance = 0;
    }
    UpdateSplineDistance();
    m_position.m_position = m_position.m_spline->GetKnotTransform(KnotIndex()).m_location;
    m_position.m_t = 0;
    return isLast && nextSpline;
}

void Tracker::GetTransform(glm::vec3& position, glm::quat& rotation) const {
    const BaseSpline& spline = *m_position.m_spline;
    glm::vec3 tangent;
    Bezier::PointAndTangentAlongBezier(position, tangent, T(), m_curveControls);
    // The position follows the curve parameter, but the up vector is blended by the share of the
    // distance covered. Both knots of the curve must exist.
    const glm::vec3 up =
        glm::mix(spline.GetKnotTransform(KnotIndex()).Up(), spline.GetKnotTransform(KnotIndex() + 1).Up(),
                 glm::clamp(CurrentPositionRatio(), 0.0f, 1.0f));
    rotation = LookRotation(tangent, up);
}

// Compares knot indices first and parameters only if they are equal, so knot 2 at 0.1 is ahead of
// knot 1 at 0.9. In reverse the order flips, by the direction of `tracker0` alone. Equal positions
// are not in front.
bool Tracker::IsInFront(const Tracker& tracker0, int knotIndex1, float t1) {
    const auto ahead = std::pair(tracker0.KnotIndex(), tracker0.T());
    const auto other = std::pair(knotIndex1, t1);
    return tracker0.m_reverse ? ahead < other : ahead > other;
}

} // namespace Zephrun
