#include "tests/track/TrackDataCheck.h"

#include "content/placeables/Enemy.h"
#include "content/placeables/Splitter.h"
#include "content/rings/Sequence.h"
#include "track/segments/TemplateSectionFile.h"
#include "track/segments/TrackMovable.h"

namespace Zephrun {
namespace {

using Lane = TrackPiece::Lane;
using Themes = TemplateSection::Themes;

constexpr Lane lanes[] = {Lane::Left, Lane::Middle, Lane::Right};

// Returns "Section/Segment/object", without the file's root object.
std::string PathOf(const Object& object) {
    const Object* parent = object.Parent();
    return parent && parent->Parent() ? PathOf(*parent) + "/" + object.Name() : object.Name();
}

bool HasOnly(const TemplateSegment& segment, TrackPiece::Type type) {
    return std::ranges::all_of(lanes, [&](Lane lane) {
        return segment.Piece(lane) && segment.Piece(lane)->Matches({type, lane});
    });
}

} // namespace

void TrackDataCheck::CheckList(Group group, Track::Type track) {
    const std::string file = "Track/" + std::string(EnumName(group));
    const Object* root = Read(file);
    if (!root) return;
    Sections sections;
    for (const auto& child : root->Children()) {
        const auto* include = child->Get<TemplateSectionFile>();
        if (!include) {
            CheckListEntry(*child, track, sections);
        } else if (const Object* included = Read(include->File())) {
            for (const auto& entry : included->Children()) CheckListEntry(*entry, track, sections);
        }
        m_file = file;
    }
    if (group == Group::Junctions)
        CheckJunctions(sections);
    else
        CheckDifficulties(sections, group);
    for (const TemplateSection* section : sections) {
        group == Group::Boss ? CheckBossSection(*section) : CheckHasNoBossMine(*section);
        const bool opensRuns =
            track == Track::Type::Main && group != Group::Junctions && group != Group::Boss;
        if (opensRuns && section->IsForDifficulty(1) && !section->IsGroundRails() && !section->IsTunnelExit())
            CheckOpening(*section);
    }
}

void TrackDataCheck::CheckListEntry(const Object& entry, Track::Type track, Sections& sections) {
    const auto* section = entry.Get<TemplateSection>();
    if (!Expect(section, "\"{0}\" is not a section", entry.Name())) return;
    Expect(std::ranges::count(sections, section->Name(), &Component::Name) == 0, "\"{0}\" is used twice",
           section->Name());
    CheckSection(*section, track);
    if (track == Track::Type::Main) {
        CheckWaysAroundBarriers(*section);
        CheckPauses(*section);
        CheckRoadBehindRails(*section);
    }
    sections.push_back(section);
}

void TrackDataCheck::CheckDifficulties(const Sections& sections, Group group) {
    for (const TemplateSection* section : sections)
        Expect(!section->ContainsJuntion(), "\"{0}\" has a fork, so it belongs in the junctions' list",
               section->Name());
    for (int difficulty = 1; difficulty <= std::ssize(m_ladder); ++difficulty) {
        bool hasNormal = false, hasGroundRails = false, hasTunnelExit = false;
        Themes normal{}, all{};
        for (const TemplateSection* section : sections) {
            if (!section->IsForDifficulty(static_cast<float>(difficulty))) continue;
            hasGroundRails |= section->IsGroundRails();
            hasTunnelExit |= section->IsTunnelExit();
            all = all | section->SectionThemes();
            if (section->IsGroundRails() || section->IsTunnelExit()) continue;
            hasNormal = true;
            normal = normal | section->SectionThemes();
        }
        Expect(hasNormal, "has no normal section at difficulty {0}", difficulty);
        // The generator picks a theme from those of all sections, but then lays only normal sections.
        Expect(all == normal,
               "at difficulty {0} ground rails or a tunnel exit have a theme that no normal section has",
               difficulty);
        // The side tracks have neither, and the boss's runs have no junctions.
        if (group == Group::Rails || group == Group::Grapplex || group == Group::Boss) continue;
        Expect(hasGroundRails, "has no ground rails at difficulty {0}", difficulty);
        Expect(hasTunnelExit, "has no tunnel exit at difficulty {0}", difficulty);
    }
}

// The first hit of a run is fatal if the player holds no ring yet.
void TrackDataCheck::CheckOpening(const TemplateSection& section) {
    if (section.TemplateSegments().empty()) return;
    const TemplateSegment& first = *section.TemplateSegments().front();
    const auto isDangerous = [](const Ref<Object>& object) { return object->Get<Enemy>() != nullptr; };
    const auto isRowInTheMiddle = [](const Ref<Object>& object) {
        const auto* row = object->Get<Sequence>();
        return row && row->Type() == Ring::Type::Gold && object->Get<TrackObject>()->m_lane == Lane::Middle;
    };
    Expect(first.Obstacles().empty() && std::ranges::none_of(first.Objects(), isDangerous) &&
               std::ranges::any_of(first.Objects(), isRowInTheMiddle) &&
               HasOnly(first, TrackPiece::Type::Straight),
           "\"{0}\" can open a run, so its first segment needs rings in the middle and nothing dangerous",
           section.Name());
}

void TrackDataCheck::CheckSection(const TemplateSection& section, Track::Type track) {
    const std::string& name = section.Name();
    Expect(section.TrackType() == track, "\"{0}\" does not have the track type {1}", name, EnumName(track));
    Expect(section.DifficultyMin() <= section.DifficultyMax(), "\"{0}\" has an empty difficulty range", name);
    Expect(!section.TemplateSegments().empty(), "\"{0}\" has no segments", name);
    for (const Ref<TemplateSegment>& segment : section.TemplateSegments()) CheckSegment(*segment, track);
    CheckRailsSprings(section);
    CheckRows(section);
}

void TrackDataCheck::CheckSegment(const TemplateSegment& segment, Track::Type track) {
    m_segments.push_back(&segment);
    const std::string name = PathOf(segment.Owner());
    Expect(segment.Name().find('-') != std::string::npos, "\"{0}\" has no \"-\" in its name", name);
    Expect(segment.SegmentType() != TrackSegment::Type::VariableGap,
           "\"{0}\" is a variable gap, which no character can cross", name);

    CheckFork(segment);

    std::size_t parts = segment.Obstacles().size() + segment.Objects().size();
    for (const Lane lane : lanes) {
        const TrackPiece* piece = segment.Piece(lane);
        // Any high rail may end, and the tether has only the middle lane.
        Expect(piece || track == Track::Type::Rails ||
                   (track == Track::Type::Grapplex && lane != Lane::Middle),
               "\"{0}\" has no piece in the lane {1}", name, EnumName(lane));
        if (!piece) continue;
        ++parts;
        Expect(piece->Owner().LocalPosition() == TemplateSegment::LaneStart(lane, piece->Level()),
               "the piece of \"{0}\" in the lane {1} must not have a position", name, EnumName(lane));
    }
    Expect(parts == segment.Owner().Children().size(),
           "\"{0}\" has a child that is never spawned; expected one piece per lane, obstacles and objects of "
           "known classes",
           name);

    for (const Ref<TrackObstacle>& obstacle : segment.Obstacles()) {
        const Lane lane = obstacle->m_lane;
        const float lateralOffset = obstacle->Owner().LocalPosition().x - TrackPiece::LaneOffset(lane);
        Expect(segment.Piece(lane) && std::abs(lateralOffset) <= TrackPiece::Width / 2,
               "the obstacle {0} of \"{1}\" is not on a piece in its lane {2}", EnumName(obstacle->m_type),
               name, EnumName(lane));
    }
    for (const Ref<Object>& object : segment.Objects()) CheckObject(*object);
    CheckRails(segment, track, name);
}

// The track only continues from a turn if it leads into a tunnel, and only the outer lanes of a fork can.
void TrackDataCheck::CheckFork(const TemplateSegment& segment) {
    using enum TrackSegment::Type;
    const TrackSegment::Type type = segment.SegmentType();
    for (const Lane lane : lanes) {
        const bool branches = TrackSegment::IsFork(type) && lane != Lane::Middle &&
                              type != (lane == Lane::Left ? ForkRight : ForkLeft);
        const auto turn = lane == Lane::Left ? TrackPiece::Type::TurnLeft : TrackPiece::Type::TurnRight;
        const TrackPiece* piece = segment.Piece(lane);
        if (branches) {
            Expect(piece && piece->PieceType() == turn && piece->Level() == 0 && segment.GoingToTunnel(lane),
                   "the lane {0} of \"{1}\" must be a {2} on level 0 that leads into a tunnel",
                   EnumName(lane), PathOf(segment.Owner()), EnumName(turn));
        } else {
            Expect(!(piece && TrackPiece::IsTurn(piece->PieceType())) && !segment.GoingToTunnel(lane),
                   "the lane {0} of \"{1}\" is no branch of a fork, so it cannot turn or lead into a tunnel",
                   EnumName(lane), PathOf(segment.Owner()));
        }
    }
}

void TrackDataCheck::CheckJunctions(const Sections& sections) {
    m_hasJunctions = !sections.empty();
    Expect(!m_hasJunctions || std::ranges::count(sections, TrackSegment::Type::ForkSplit,
                                                 &TemplateSection::ContainsJuntion) > 0,
           "has no split fork for the forced zone change");
    for (const TemplateSection* section : sections) CheckJunction(*section);
}

void TrackDataCheck::CheckJunction(const TemplateSection& section) {
    constexpr std::ptrdiff_t segmentsBefore = 3; // a piece of scenery covers four
    const std::vector<Ref<TemplateSegment>>& segments = section.TemplateSegments();
    const auto fork = std::ranges::find_if(
        segments, [](const auto& segment) { return TrackSegment::IsFork(segment->SegmentType()); });
    if (!Expect(fork - segments.begin() >= segmentsBefore && segments.end() - fork >= 2,
                "\"{0}\" needs a fork with three segments before it and one after it, or its branch can run "
                "into hilly scenery",
                section.Name()))
        return;
    const auto isSplitter = [](const Ref<Object>& object) { return object->Get<Splitter>() != nullptr; };
    Expect((*fork)->SegmentType() != TrackSegment::Type::ForkSplit ||
               std::ranges::any_of(fork[-1]->Objects(), isSplitter),
           "\"{0}\" needs a splitter in the segment before its fork", section.Name());
}

void TrackDataCheck::CheckObject(const Object& object) {
    const std::string name = PathOf(object);
    Expect(object.Get<TrackObject>(), "\"{0}\" has no TrackObject", name);
    const auto* movable = object.Get<TrackMovable>();
    if (!movable) return;
    const auto* ladder = object.Get<SpeedDescriptor>();
    Expect(movable->ActivationDistance() > 0 && ladder && !ladder->m_speeds.empty(),
           "\"{0}\" needs an activation distance and a speed ladder to move", name);

    const ClassInfo& kind = dynamic_cast<const Component*>(Visitable::Find(object))->Class();
    const auto* enemy = object.Get<Enemy>();
    for (const auto& [pool, pooled] : m_pooled) {
        if (enemy ? pool != enemy->PoolName() : !pooled->Get(kind)) continue;
        Expect(
            pooled->Get<TrackMovable>() && pooled->Get<SpeedDescriptor>(),
            "\"{0}\" moves, but the template of the pool \"{1}\" has no TrackMovable with a SpeedDescriptor",
            name, pool);
    }
}

void TrackDataCheck::CheckStartAndTunnel(const TemplateSection* start, const TemplateSection* tunnel) {
    const auto isPlain = [](const Ref<TemplateSegment>& segment) {
        return HasOnly(*segment, TrackPiece::Type::Straight) && segment->Obstacles().empty() &&
               !segment->Owner().GetInSubtree<TrackMovable>(Object::Include::Inactive);
    };
    Expect(start && start->TemplateSegments().size() == 2 &&
               std::ranges::all_of(start->TemplateSegments(), isPlain),
           "the start section must be two plain segments");

    const TemplateSegment* tunnelSegment =
        tunnel && tunnel->TemplateSegments().size() == 1 ? tunnel->TemplateSegments()[0].Get() : nullptr;
    Expect(tunnelSegment && tunnelSegment->SegmentType() == TrackSegment::Type::Tunnel &&
               HasOnly(*tunnelSegment, TrackPiece::Type::Tunnel),
           "the tunnel section must be one segment of the type Tunnel with three Tunnel pieces");
}

} // namespace Zephrun
