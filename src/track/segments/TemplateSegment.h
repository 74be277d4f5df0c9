#pragma once

#include "track/segments/TrackSegment.h"

namespace Zephrun {

// The authored description of one segment: a piece per lane, and the obstacles and objects on them.
//
//     <segment name="Hurdle-01">
//       <obstacle m_type="Low" m_lane="Left" Distance="15"/>
//       <use template="track/rings" m_lane="Right" Distance="5"/>
//     </segment>
//
// Lanes: All three are straight unless `Lanes` lists the pieces from left to right, each a TrackPiece::Type
// with an optional level, or "None": Lanes="Straight 2, Gap, None". They are rail pieces in a segment with
// m_type="Rail", and grapplex pieces with m_type="Energy". A <piece m_lane="Left" m_isRail="true"/> child
// replaces the piece of its lane, for cases that `Lanes` cannot express.
//
// Obstacles and objects: `Distance` is measured from the start of the segment, which is 30 long. The x
// position follows from the lane, and the height from the level at which the lane's piece starts. For an
// offset from there, such as on a slope, write position="x y distance" instead of `Distance`. With
// m_lane="Any", the default of the "track/" templates, the position is relative to the segment itself.
//
// The name must contain a "-". The part before it appears in the names of the laid segments.
class TemplateSegment : public Component {
    REFLECTED
public:
    void SetLanes(const std::string& pieces);
    // Called by the scene reader. Creates the lanes' pieces, collects the children and positions them.
    static void CollectChildren(Object& segment);
    // Where a piece of this lane and level starts, relative to its segment.
    static glm::vec3 LaneStart(TrackPiece::Lane lane, int level);

    TrackSegment::Type SegmentType() const { return m_type; }
    bool SuppressScoring() const { return m_suppressScoring; }
    const TrackPiece* Piece(TrackPiece::Lane lane) const {
        return lane == TrackPiece::Lane::Any ? nullptr : m_pieces[static_cast<std::size_t>(lane)].Get();
    }
    const std::vector<Ref<TrackObstacle>>& Obstacles() const { return m_obstacles; }
    const std::vector<Ref<Object>>& Objects() const { return m_objects; }
    // Where the lanes end, as a note of the author. A laid segment ends where its pieces end.
    const std::vector<glm::vec3>& EndPositions() const { return m_endPositions; }
    const std::vector<glm::quat>& EndRotations() const { return m_endRotations; }
    bool GoingToTunnel(TrackPiece::Lane lane) const {
        return std::ranges::find(m_goingToTunnels, lane) != m_goingToTunnels.end();
    }

private:
    // One entry of `Lanes`.
    struct LaneShape {
        bool HasPiece = true;
        TrackPiece::Type Type = TrackPiece::Type::Straight;
        int Level = 0;
    };

    LaneShape ParseLane(std::string_view text) const;
    void AddMissingPieces();
    void MoveIntoLane(Object& object, TrackPiece::Lane lane) const;

    TrackSegment::Type m_type = TrackSegment::Type::Normal;
    bool m_suppressScoring = false;
    std::vector<TrackPiece::Lane> m_goingToTunnels; // lanes that lead into a tunnel
    std::vector<glm::vec3> m_endPositions = std::vector<glm::vec3>(TrackSegment::LanesPerSegment);
    std::vector<glm::quat> m_endRotations = std::vector<glm::quat>(TrackSegment::LanesPerSegment);

    std::array<LaneShape, TrackSegment::LanesPerSegment> m_lanes;
    std::array<Ref<TrackPiece>, TrackSegment::LanesPerSegment> m_pieces;
    std::vector<Ref<TrackObstacle>> m_obstacles;
    std::vector<Ref<Object>> m_objects;
};

} // namespace Zephrun
