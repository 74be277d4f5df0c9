#pragma once

#include "track/segments/Track.h"
#include "track/splines/Tracker.h"

namespace Zephrun {

// A position on the beam, which is the middle lane of the grapplex track.
class BeamRunner {
public:
    // Starts at the segment's point that is nearest to `position`.
    BeamRunner(const glm::vec3& position, TrackSegment& segment);

    // Does not move the tracker. The segment may be null.
    void SetSegment(TrackSegment* segment);
    void SetPosition(const BaseSpline::SplinePosition& place);
    void FindNextSpline(const Track& track);
    // Moves along the beam for one physics step. The runner is no longer valid once it has passed the end.
    void Advance(const Track& track, float speed);

    bool Valid() const { return m_segment && m_piece && m_spline; }
    const glm::vec3& Position() const { return m_position; }
    const glm::quat& Orientation() const { return m_orientation; }
    const Zephrun::Tracker& Tracker() const { return m_tracker; }
    TrackSegment* Segment() const { return m_segment.Get(); }
    TrackPiece* Piece() const { return m_piece.Get(); }
    BaseSpline* NextSpline() const { return m_nextSpline.Get(); }
    BaseSpline* CurrentSpline() const { return m_spline.Get(); }

    // Null if the segment is null or has no beam.
    static BaseSpline* BeamOf(const TrackSegment* segment);

private:
    glm::vec3 m_position{0};
    glm::quat m_orientation{1, 0, 0, 0};
    Zephrun::Tracker m_tracker;
    Ref<TrackSegment> m_segment;
    Ref<TrackPiece> m_piece;
    Ref<BaseSpline> m_nextSpline;
    Ref<BaseSpline> m_spline;
};

} // namespace Zephrun
