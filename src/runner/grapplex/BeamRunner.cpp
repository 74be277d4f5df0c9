#include "runner/grapplex/BeamRunner.h"

namespace Zephrun {

BeamRunner::BeamRunner(const glm::vec3& position, TrackSegment& segment) {
    SetSegment(&segment);
    if (m_spline) SetPosition(m_spline->FindNearestPointOnSpline(position));
}

BaseSpline* BeamRunner::BeamOf(const TrackSegment* segment) {
    const TrackPiece* piece = segment ? segment->GetPiece(TrackPiece::Lane::Middle) : nullptr;
    return piece ? piece->Spline() : nullptr;
}

void BeamRunner::SetSegment(TrackSegment* segment) {
    m_segment = segment;
    m_piece = segment ? segment->GetPiece(TrackPiece::Lane::Middle) : nullptr;
    m_spline = BeamOf(segment);
    m_nextSpline = nullptr;
}

void BeamRunner::SetPosition(const BaseSpline::SplinePosition& place) {
    m_tracker.Reset(place);
    m_tracker.GetTransform(m_position, m_orientation);
}

void BeamRunner::FindNextSpline(const Track& track) {
    m_nextSpline = BeamOf(track.GetNextSegment(Segment()));
}

void BeamRunner::Advance(const Track& track, float speed) {
    if (!Valid()) return;
    if (!m_nextSpline) FindNextSpline(track);
    const bool isAtEnd = m_tracker.AdvanceAlongSpline(speed, NextSpline());
    if (isAtEnd) SetSegment(track.GetNextSegment(Segment()));
    // Without a next spline the tracker wraps around to the start of its last curve.
    if (Valid()) m_tracker.GetTransform(m_position, m_orientation);
}

} // namespace Zephrun
