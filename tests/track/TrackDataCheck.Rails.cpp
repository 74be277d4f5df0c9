#include "tests/track/TrackDataCheck.h"

#include "content/placeables/Spring.h"

namespace Zephrun {
namespace {

// A runner who falls off the third high rail lands this many segments after the spring's.
constexpr std::size_t firstLandingSegment = 3;
// The rails begin near the end of the spring's segment, and the fall from their end takes up to one more.
constexpr std::size_t segmentsBeyondRails = 2;
// From here on in its segment, the builder lays the road at the rails' end before it can clear it.
constexpr float lastSpringDistance = 15;

bool IsHard(const Ref<TrackObstacle>& obstacle) {
    using enum TrackObstacle::Type;
    return obstacle->m_type != Mine && obstacle->m_type != Trap && obstacle->m_type < DecorationNormalToRail;
}

// The runner has to roll under it.
bool IsOverhead(const Ref<TrackObstacle>& obstacle) {
    return obstacle->m_type == TrackObstacle::Type::Medium || obstacle->m_type == TrackObstacle::Type::High;
}

bool HasRail(const TemplateSegment& segment) {
    using enum TrackPiece::Lane;
    return std::ranges::any_of(std::array{Left, Middle, Right}, [&](TrackPiece::Lane lane) {
        return segment.Piece(lane) && segment.Piece(lane)->IsRail();
    });
}

// The level selects the model: the high rails' ones serve every piece that touches level 2.
bool HasHighRailModel(const TrackPiece& piece) { return std::max(piece.Level(), piece.LevelAtEnd()) == 2; }

bool IsSafeToLandOn(const TemplateSegment& segment) {
    using enum TrackPiece::Lane;
    const auto isGap = [&](TrackPiece::Lane lane) {
        return segment.Piece(lane) && segment.Piece(lane)->PieceType() == TrackPiece::Type::Gap;
    };
    return std::ranges::none_of(std::array{Left, Middle, Right}, isGap) &&
           std::ranges::none_of(segment.Obstacles(), IsHard);
}

} // namespace

void TrackDataCheck::CheckRails(const TemplateSegment& segment, Track::Type track, const std::string& name) {
    using enum TrackPiece::Lane;
    for (const TrackPiece::Lane lane : {Left, Middle, Right}) {
        const TrackPiece* piece = segment.Piece(lane);
        if (!piece || !piece->IsRail()) continue;
        Expect(HasHighRailModel(*piece) == (track == Track::Type::Rails),
               "\"{0}\" has a rail on the wrong level in the lane {1}; level 2 is for the high rails", name,
               EnumName(lane));
    }
    Expect(HasRail(segment) || track != Track::Type::Rails, "\"{0}\" has no rail", name);
    for (const Ref<TrackObstacle>& obstacle : segment.Obstacles()) {
        const TrackPiece* piece = segment.Piece(obstacle->m_lane);
        Expect(!piece || !piece->IsRail() || !IsHard(obstacle),
               "the obstacle {0} of \"{1}\" is on a rail, where the runner passes through it",
               EnumName(obstacle->m_type), name);
    }
}

// A grinding runner cannot roll, and the next section may begin with a beam.
void TrackDataCheck::CheckRoadBehindRails(const TemplateSection& section) {
    const std::vector<Ref<TemplateSegment>>& segments = section.TemplateSegments();
    for (std::size_t index = 0; index < segments.size(); ++index) {
        if (!HasRail(*segments[index])) continue;
        Expect(index + 1 < segments.size() &&
                   std::ranges::none_of(segments[index + 1]->Obstacles(), IsOverhead),
               "the rails of \"{0}/{1}\" need another segment behind them, with nothing to roll under",
               section.Name(), segments[index]->Name());
    }
}

void TrackDataCheck::CheckRailsSprings(const TemplateSection& section) {
    const std::vector<Ref<TemplateSegment>>& segments = section.TemplateSegments();
    for (std::size_t index = 0; index < segments.size(); ++index) {
        for (const Ref<Object>& object : segments[index]->Objects()) {
            const Spring* spring = object->Get<Spring>();
            if (!spring || spring->TargetLevel() != Track::Type::Rails) continue;
            Expect(object->LocalPosition().z < lastSpringDistance,
                   "the spring of \"{0}\" must be in the first half of its segment", section.Name());
            const std::size_t end =
                index + static_cast<std::size_t>(spring->NumSegmentsToSpawn()) + segmentsBeyondRails;
            Expect(end <= segments.size(), "\"{0}\" ends before the landing from its high rails",
                   section.Name());
            for (std::size_t i = index + firstLandingSegment; i < std::min(end, segments.size()); ++i) {
                Expect(
                    IsSafeToLandOn(*segments[i]),
                    "\"{0}/{1}\" is where a runner lands after a fall from the high rails, so it must have "
                    "no gap and no hard obstacle",
                    section.Name(), segments[i]->Name());
            }
        }
    }
}

} // namespace Zephrun
