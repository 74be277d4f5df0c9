#include "runner/motion/TrackRunner.h"

namespace Zephrun {

void TrackRunner::Trackers::SetSegment(TrackSegment* segment) {
    m_segment = segment;
    m_piece = segment ? segment->GetPiece(m_lane) : nullptr;
    m_spline = m_piece ? m_piece->Spline() : nullptr;
    m_nextSpline = nullptr;
    if (m_spline) SetPosition(m_spline->FindNearestPointOnSpline(m_position));
}

void TrackRunner::Trackers::SetPosition(const BaseSpline::SplinePosition& place) {
    m_tracker.Reset(place);
    m_tracker.GetTransform(m_position, m_orientation);
}

TrackSegment* TrackRunner::Trackers::FindNextSegment(const Track& track) const {
    return m_goingReverse ? track.GetPreviousSegment(Segment()) : track.GetNextSegment(Segment());
}

void TrackRunner::Trackers::FindNextSpline(const Track& track) {
    const TrackSegment* next = FindNextSegment(track);
    const TrackPiece* piece = next ? next->GetPiece(m_lane) : nullptr;
    m_nextSpline = piece ? piece->Spline() : nullptr;
}

// Two knots at the same point mark a change of ground, and the second one has the new type.
KnotTrackType::Type TrackRunner::Trackers::LastKnotTrackType() const {
    if (!Valid()) return KnotTrackType::Type::Track;
    const BaseSpline& spline = *m_tracker.GetSpline();
    const int knot = m_tracker.KnotIndex();
    const glm::vec3 offset =
        spline.GetKnotTransform(knot + 1).m_location - spline.GetKnotTransform(knot).m_location;
    return spline.GetKnotType(glm::dot(offset, offset) < 1e-10f ? knot + 1 : knot);
}

} // namespace Zephrun
