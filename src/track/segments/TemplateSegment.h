#pragma once

#include "track/segments/TrackSegment.h"

namespace Zephrun {

// One segment as it was authored. Its object holds a piece for each lane that has one, obstacles and objects,
// each where its copy is to stand:
//
//     <segment name="Gap-01" Lanes="Straight, Gap, Straight">
//       <obstacle m_type="Low" m_lane="Left" position="-1.6 0 15"/>
//     </segment>
//
// What stands before the "-" in its name is part of the names of laid segments.
class TemplateSegment : public Component {
    REFLECTED
public:
    // The pieces of the three lanes by their types, each with its level where that is not 0 ("Straight 2"),
    // or "None". One that needs more stands below the segment as <piece>.
    void SetLanes(const std::string& pieces);
    // Takes up what stands below the segment.
    static void Gather(Object& segment);

    TrackSegment::Type SegmentType() const { return m_type; }
    bool SuppressScoring() const { return m_suppressScoring; }
    const TrackPiece* Piece(TrackPiece::Lane lane) const {
        return lane == TrackPiece::Lane::Any ? nullptr : m_pieces[static_cast<std::size_t>(lane)].Get();
    }
    const std::vector<Ref<TrackObstacle>>& Obstacles() const { return m_obstacles; }
    const std::vector<Ref<Object>>& Objects() const { return m_objects; }
    bool GoingToTunnel(TrackPiece::Lane lane) const {
        return std::ranges::find(m_goingToTunnels, lane) != m_goingToTunnels.end();
    }

private:
    void AddPiece(TrackPiece::Lane lane, std::string_view text);

    TrackSegment::Type m_type = TrackSegment::Type::Normal;
    bool m_suppressScoring = false;
    std::vector<TrackPiece::Lane> m_goingToTunnels; // lanes that lead into a tunnel

    std::array<Ref<TrackPiece>, TrackSegment::LanesPerSegment> m_pieces;
    std::vector<Ref<TrackObstacle>> m_obstacles;
    std::vector<Ref<Object>> m_objects;
};

} // namespace Zephrun
