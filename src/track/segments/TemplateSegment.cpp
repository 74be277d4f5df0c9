/*
 * Builds a segment template from its scene element. SetLanes first turns the text of the Lanes
 * attribute into one shape per lane. CollectChildren then sorts the written children into pieces,
 * obstacles and other objects, creates pieces for lanes that have none, and shifts everything that
 * has a lane to its place.
 */
#include "track/segments/TemplateSegment.h"

#include "core/objects/Visitable.h"
#include "platform/Errors.h"
#include "platform/data/SceneReader.h"
#include "platform/text/Format.h"
#include "track/builder/TracksManager.h"
#include "track/supply/MissingContent.h"

namespace Zephrun {
namespace {

[[maybe_unused]] const bool areKindsRegistered =
    SceneReader::AddKind({"segment", {&TemplateSegment::s_class}, {}, &TemplateSegment::CollectChildren}) &&
    SceneReader::AddKind({"obstacle", {&TrackObstacle::s_class}});

} // namespace

DESCRIBE(TemplateSegment, Component, m_type, m_suppressScoring, m_goingToTunnels, m_endPositions,
         m_endRotations, SetLanes)

void TemplateSegment::SetLanes(const std::string& pieces) {
    std::string_view rest = pieces;
    for (LaneShape& lane : m_lanes) {
        // The last piece has no comma after it, and the minimum then makes it reach to the end of
        // the text.
        const std::size_t end = std::min(rest.find(','), rest.size());
        lane = ParseLane(Trim(rest.substr(0, end)));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    // Text left over here means too many pieces, which fails the load, whereas a misspelled piece
    // is only reported.
    if (!rest.empty()) throw FormatError("\"" + pieces + "\" lists more pieces than there are lanes");
}

TemplateSegment::LaneShape TemplateSegment::ParseLane(std::string_view text) const {
    if (text == "None") return {.HasPiece = false};
    const std::string_view name = text.substr(0, text.find(' '));
    // "Gap 1" splits into the name "Gap" and the level text " 1". The space stays, so ParseNumber
    // must accept it.
    const std::string_view level = text.substr(name.size());
    const std::optional<TrackPiece::Type> type = ParseEnum<TrackPiece::Type>(name);
    const std::optional<int> number = level.empty() ? 0 : ParseNumber<int>(level);
    if (type && number) return {.Type = *type, .Level = *number};
    ReportMissingContent(Format("The segment \"{0}\" has the invalid piece \"{1}\" (expected a type "
                                "with an optional level, or \"None\"); using a straight piece",
                                Name(), text));
    return {};
}

void TemplateSegment::CollectChildren(Object& segment) {
    TemplateSegment& self = *segment.Get<TemplateSegment>();
    for (const auto& child : segment.Children()) {
        TrackPiece* piece = child->Get<TrackPiece>();
        TrackObstacle* obstacle = child->Get<TrackObstacle>();
        // If two pieces name the same lane, the later one takes the slot.
        if (piece && piece->PieceLane() != TrackPiece::Lane::Any)
            self.m_pieces[static_cast<std::size_t>(piece->PieceLane())] = piece;
        else if (obstacle)
            self.m_obstacles.push_back(obstacle);
        else if (Visitable::Find(*child))
            self.m_objects.push_back(child.get());
    }
    // Must come before the second loop: the new pieces are children that need moving too, and
    // MoveIntoLane reads the height from the lane's piece.
    self.AddMissingPieces();
    for (const auto& child : segment.Children()) {
        if (const auto* piece = child->Get<TrackPiece>())
            self.MoveIntoLane(*child, piece->PieceLane());
        else if (const auto* placeable = child->Get<TrackPlaceable>())
            self.MoveIntoLane(*child, placeable->m_lane);
    }
}

void TemplateSegment::AddMissingPieces() {
    for (std::size_t lane = 0; lane < m_lanes.size(); ++lane) {
        const LaneShape& shape = m_lanes[lane];
        // A piece written as a child wins over the lane's shape, and "None" leaves the lane empty.
        if (m_pieces[lane] || !shape.HasPiece) continue;
        TrackPiece& piece = Object::Make(std::string(EnumName(shape.Type)), &Owner()).Add<TrackPiece>();
        piece.SetPieceType(shape.Type);
        piece.SetPieceLane(static_cast<TrackPiece::Lane>(lane));
        piece.SetLevel(shape.Level);
        piece.SetIsRail(m_type == TrackSegment::Type::Rail);
        piece.SetIsGrapplex(m_type == TrackSegment::Type::Energy);
        m_pieces[lane] = &piece;
    }
}

void TemplateSegment::MoveIntoLane(Object& object, TrackPiece::Lane lane) const {
    if (lane == TrackPiece::Lane::Any) return;
    const TrackPiece* piece = Piece(lane);
    // Adds to the written position, so it must run once per object. At height 1 in a lane whose
    // piece has level 2, an object ends at 1 + 2 * 2 = 5. A lane without a piece counts as level
    // 0.
    object.SetLocalPosition(object.LocalPosition() + LaneStart(lane, piece ? piece->Level() : 0));
}

glm::vec3 TemplateSegment::LaneStart(TrackPiece::Lane lane, int level) {
    return {TrackPiece::LaneOffset(lane), TracksManager::TrackLevelHeight * static_cast<float>(level), 0};
}

} // namespace Zephrun
