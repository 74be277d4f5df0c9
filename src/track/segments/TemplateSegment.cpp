#include "track/segments/TemplateSegment.h"

#include "core/objects/Visitable.h"
#include "platform/Errors.h"
#include "platform/data/SceneReader.h"
#include "platform/text/Format.h"
#include "track/builder/TracksManager.h"
#include "track/supply/MissingContent.h"

namespace Zephrun {
namespace {

[[maybe_unused]] const bool areKinds =
    SceneReader::AddKind({"segment", {&TemplateSegment::s_class}, {}, &TemplateSegment::Gather}) &&
    SceneReader::AddKind({"obstacle", {&TrackObstacle::s_class}});

} // namespace

DESCRIBE(TemplateSegment, Component, m_type, m_suppressScoring, m_goingToTunnels, SetLanes)

void TemplateSegment::SetLanes(const std::string& pieces) {
    std::string_view rest = pieces;
    for (const TrackPiece::Lane lane :
         {TrackPiece::Lane::Left, TrackPiece::Lane::Middle, TrackPiece::Lane::Right}) {
        const std::size_t end = std::min(rest.find(','), rest.size());
        AddPiece(lane, Trim(rest.substr(0, end)));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    if (!rest.empty()) throw FormatError("\"" + pieces + "\" names more pieces than there are lanes");
}

void TemplateSegment::AddPiece(TrackPiece::Lane lane, std::string_view text) {
    if (text == "None") return;
    const std::string_view name = text.substr(0, text.find(' '));
    const std::string_view level = text.substr(name.size());
    const std::optional<TrackPiece::Type> type = ParseEnum<TrackPiece::Type>(name);
    const std::optional<int> number = level.empty() ? 0 : ParseNumber<int>(level);
    if (!type || !number) {
        ReportMissingContent(Format("The segment \"{0}\" names the piece \"{1}\", which is neither a type "
                                    "with its level nor \"None\"; a straight one takes its place",
                                    Name(), text));
        return AddPiece(lane, "Straight");
    }
    Object& object = Object::Make(std::string(name), &Owner());
    object.SetLocalPosition(
        {TrackPiece::Across(lane), TracksManager::TrackLevelHeight * static_cast<float>(*number), 0});
    TrackPiece& piece = object.Add<TrackPiece>();
    piece.SetPieceType(*type);
    piece.SetPieceLane(lane);
    piece.SetLevel(*number);
}

void TemplateSegment::Gather(Object& segment) {
    TemplateSegment& gathering = *segment.Get<TemplateSegment>();
    for (const auto& child : segment.Children()) {
        TrackPiece* piece = child->Get<TrackPiece>();
        TrackObstacle* obstacle = child->Get<TrackObstacle>();
        if (piece && piece->PieceLane() != TrackPiece::Lane::Any)
            gathering.m_pieces[static_cast<std::size_t>(piece->PieceLane())] = piece;
        else if (obstacle)
            gathering.m_obstacles.push_back(obstacle);
        else if (Visitable::Find(*child))
            gathering.m_objects.push_back(child.get());
    }
}

} // namespace Zephrun
