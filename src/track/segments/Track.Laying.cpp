/*
 * Builds the track forward, one segment at a time. StartSection() opens a section at the current
 * end. CreateNextSegmentLike() then spawns a segment into it, waits for its assembly, appends it
 * to m_segments and, on the main track, decorates the joint with the segment before. New segments
 * are placed from the end of the last listed one, so one must be finished before the next is
 * started.
 */
#include "track/segments/Track.h"

#include "content/placeables/Spring.h"
#include "content/rings/LightWeightRingStreak.h"
#include "platform/text/Format.h"
#include "track/segments/BuildingPace.h"
#include "track/segments/TemplateSection.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

using Lane = TrackPiece::Lane;

// Reuses one buffer, so that spawning a segment does not allocate.
template <class... A>
void Rename(Object& object, std::string_view format, const A&... arguments) {
    // A static in a template exists once per combination of argument types, so each kind of name
    // keeps its own buffer.
    static std::string name;
    constexpr std::size_t longName = 128;
    name.reserve(longName);
    name.clear();
    const std::array<FormatArgument, sizeof...(A)> list{FormatArgument(arguments)...};
    AppendFormat(name, format, list);
    object.SetName(name);
}

} // namespace

// The object is placed at the track's own height, even if the previous piece ends higher.
void Track::PlaceAtEnd(Object& object, Lane lane) const {
    LightweightTransform pose(Owner());
    if (!m_segments.empty()) {
        // EndPoint() supplies the position along the lane and the rotation, and only y is put
        // back. On an empty track the pose stays that of the track itself.
        const float height = pose.m_location.y;
        pose = m_segments.back()->EndPoint(lane);
        pose.m_location.y = height;
    }
    pose.ApplyTo(object);
}

// Must come before the first SpawnSegment(), which takes the last entry of m_sections without
// checking for an empty list.
void Track::StartSection(const TemplateSection& section, Lane lane) {
    Object& object = TrackResourcesManager::Instance()->SpawnSection();
    object.SetParent(&Owner(), Object::Keep::LocalPose);
    PlaceAtEnd(object, lane);
    Rename(object, "Section: {0}", section.Name());
    m_sections.push_back(object.Get<TrackSection>());
}

TrackSegment& Track::SpawnSegment(const TemplateSection& section, const TemplateSegment& prototype) {
    Object& object = TrackResourcesManager::Instance()->SpawnSegment();
    object.SetParent(&Owner(), Object::Keep::LocalPose);
    const std::string_view name = prototype.Name();
    // With m_trackLength 7, a prototype "Hurdle-01" and a section "Harbor", find() gives 6 and the
    // name becomes "7-Hurdle-Harbor".
    Rename(object, "{0}-{1}-{2}", m_trackLength, name.substr(0, name.find('-')), section.Name());
    TrackSegment& segment = *object.Get<TrackSegment>();
    segment.SetSegmentNumber(m_trackLength);
    segment.SetSection(m_sections.back().Get());
    m_sections.back()->m_segments.push_back(&segment);
    return segment;
}

// The templates are passed as Ref by value because a coroutine copies its parameters into its
// frame. A plain reference could dangle after the first wait.
Routine Track::CreateNextSegmentLike(Ref<TemplateSection> section, Ref<TemplateSegment> prototype, Lane lane,
                                     bool restrictGaps, bool blocking) {
    const Ref<TrackSegment> segment = &SpawnSegment(*section, *prototype);
    PlaceAtEnd(segment->Owner(), lane);
    if (m_segments.empty() && m_startDecorator) {
        m_startDecorator->SetPosition(segment->Owner().Position());
        m_startDecorator->SetActive(true);
    }
    Routine assembly = segment->SetSegmentLike(prototype, restrictGaps, blocking);
    co_await assembly;
    // Only after assembly does the segment have the pieces that determine its end point.
    if (m_endDecorator) {
        m_endDecorator->SetPosition(segment->EndPoint(Lane::Middle).m_location);
        m_endDecorator->SetActive(true);
    }
    // Has to precede the decoration, which finds its neighbour through GetPreviousSegment(). That
    // returns null for a segment not yet in the list.
    m_segments.push_back(segment);
    ++m_trackLength;
    if (m_trackType == Type::Main) {
        Routine decoration = DecorateLevelsAndRails(segment, blocking);
        co_await decoration;
    }
    TrackSection& newest = *m_sections.back();
    Spring::FixUp(segment->TrackObjects());
    LightWeightRingStreak::FixUp(segment->TrackObjects(), newest);
    newest.OnSegmentsMoved();
}

Routine Track::DecorateLevelsAndRails(Ref<TrackSegment> segment, bool blocking) {
    for (const Lane lane : {Lane::Left, Lane::Middle, Lane::Right}) {
        // Looked up again for each lane, since segments may be despawned during a wait. If this
        // one or its predecessor is gone, the result is null and the work ends.
        TrackSegment* previous = GetPreviousSegment(segment.Get());
        if (!previous) co_return;
        // DecorateLane() comes first in the condition, so it runs for each lane, while the budget
        // is charged only for lanes that got a decoration.
        if (DecorateLane(*previous, *segment, lane) && !blocking && BuildingPace::SpendBudget())
            co_await NextFrame();
    }
}

// Adds a decoration where the ground drops to a lower piece, or where a rail starts or ends. Returns true if
// the lane needed one.
bool Track::DecorateLane(TrackSegment& previous, TrackSegment& segment, Lane lane) {
    const TrackPiece* before = previous.GetPiece(lane);
    const TrackPiece* piece = segment.GetPiece(lane);
    if (!before || !piece) return false;
    // This case wins over the rail check below: ground that drops to a lower rail gets only the
    // fall decoration. It belongs to the previous segment, so the end point is made relative to
    // that one.
    if (segment.DiffLevelWithPrevious(previous, lane) > 0 && !before->IsRail()) {
        const glm::vec3 end = previous.EndPoint(lane).m_location - previous.Owner().Position();
        previous.AddObstacleByParametersOnRuntime(TrackObstacle::Type::DecorationNormalEndFall,
                                                  TrackObstacle::Placement::Single, lane, end, *before);
        return true;
    }
    if (before->IsRail() == piece->IsRail()) return false;
    segment.AddObstacleByParametersOnRuntime(piece->IsRail() ? TrackObstacle::Type::DecorationNormalToRail
                                                             : TrackObstacle::Type::DecorationRailToNormal,
                                             TrackObstacle::Placement::Single, lane,
                                             piece->Owner().LocalPosition(), *piece);
    return true;
}

} // namespace Zephrun
