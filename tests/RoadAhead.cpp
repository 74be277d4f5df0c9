/*
 * Takes a snapshot of the road in front of the runner and answers questions about it. The
 * constructor walks the next segments and collects the stretches of each lane, the hazards, and
 * the first detour and boost it finds; Height(), HasGap() and their like then read these lists,
 * while CountPrizes() reads the track itself. Distances are measured along z and lanes along x, so
 * the answers fit a road for which RunsAlongZ() is true. Filter() changes the snapshot, and later
 * calls of HasGap() and HazardsAndGaps() see the result.
 */
#include "tests/RoadAhead.h"

#include "content/placeables/Dashpad.h"
#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
#include "content/placeables/PowerUp.h"
#include "content/placeables/Spring.h"
#include "content/rings/LightWeightRingStreak.h"
#include "platform/physics/Collider.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/boss/BossMineController.h"
#include "runner/character/Character.h"
#include "track/segments/ObstacleCollision.h"
#include "track/segments/TrackMovable.h"

using namespace Zephrun;

namespace {

// Returns nothing for a missing or hidden object.
std::optional<platform::Aabb> BoundsOf(const Component* component) {
    if (!component || !component->Owner().IsActiveInHierarchy()) return std::nullopt;
    const Collider* collider = component->Owner().GetInSubtree<Collider>();
    return collider ? std::optional(collider->WorldVolume().Bounds()) : std::nullopt;
}

} // namespace

bool RoadAhead::RunsAlongZ(const Character& runner) {
    const TrackPiece* piece = runner.CurrentPiece();
    // A turn is refused even while its piece faces along z, because the road leaves that axis on
    // it.
    return piece && piece->Owner().Forward().z > 0.99f && piece->PieceType() != TrackPiece::Type::TurnLeft &&
           piece->PieceType() != TrackPiece::Type::TurnRight;
}

// The runner must be on a track. Without a current segment the lanes stay empty, and just the
// boss's mines are added.
RoadAhead::RoadAhead(const Character& runner) {
    constexpr int segmentsInSight = 4;
    const Track& track = *runner.CurrentTrack();
    const TrackSegment* segment = runner.CurrentSegment();
    for (int i = 0; i < segmentsInSight && segment; ++i, segment = track.GetNextSegment(segment)) {
        for (int lane = 0; lane < TrackSegment::LanesPerSegment; ++lane) AddLane(lane, *segment);
        // The nearest segment with a detour wins, since the search stops at the first.
        if (!m_detour) FindDetour(*segment, runner);
        for (const Ref<TrackObstacle>& obstacle : segment->TrackObstacles()) AddHazards(*obstacle);
        for (const Ref<TrackObject>& object : segment->TrackObjects()) {
            AddHazards(*object);
            const bool isAhead = object->Owner().Position().z > runner.CurrentPosition().z;
            if (!m_boost && isAhead && (object->Get<Spring>() || object->Get<Dashpad>()))
                m_boost = BoundsOf(object.Get());
        }
    }
    AddBossMines();
}

// A spring goes before a power-up, and a fork replaces either, because its box is assigned last.
void RoadAhead::FindDetour(const TrackSegment& segment, const Character& runner) {
    m_detour = BoundsOf(segment.GetSpringGoingOtherTrackInSegment(Track::Type::Rails));
    if (!m_detour) m_detour = BoundsOf(segment.FindPowerupInSegment(PowerUp::Type::Grapplex));
    if (!segment.IsFork()) return;
    // Of two branches it takes the nearer one, and from the middle lane each in turn.
    using enum TrackPiece::Lane;
    const TrackPiece::Lane lane =
        runner.TrackRunner()->ChangingLanes() ? runner.TrackRunner()->GetTargetLane() : *runner.CurrentLane();
    // From the middle lane, segment 7 prefers left (7 % 2 = 1) and segment 8 right. The preference
    // gives way when only the other side leads to a tunnel.
    const bool prefersLeft = lane == Middle ? segment.SegmentNumber() % 2 : lane == Left;
    const bool goesLeft = segment.GoingToTunnel(Left) && (prefersLeft || !segment.GoingToTunnel(Right));
    const glm::vec3 start =
        segment.Owner().Position() + glm::vec3(TrackPiece::LaneOffset(goesLeft ? Left : Right), 0, 0);
    // A thin box, 0.2 wide and 10 high, that covers the 5 units before the segment's position.
    m_detour = platform::Aabb{start - glm::vec3(0.1f, 0, 5), start + glm::vec3(0.1f, 10, 0)};
}

std::array<float, 3> RoadAhead::CountPrizes(const Character& runner) {
    std::array<float, 3> counts{};
    const float speed = runner.CurrentActualSpeed();
    const auto count = [&](const glm::vec3& position, float worth) {
        const float distance = position.z - runner.CurrentPosition().z;
        // The window grows with the speed: at 10 it reaches from 10 to 30 ahead, at 20 from 20 to
        // 60.
        if (distance < speed || distance > 3 * speed) return;
        for (int lane = 0; lane < TrackSegment::LanesPerSegment; ++lane) {
            const float side = TrackPiece::LaneOffset(static_cast<TrackPiece::Lane>(lane));
            // A prize that is half a unit or more from the middle of every lane counts for none.
            if (std::abs(position.x - side) < 0.5f) counts.at(lane) += worth;
        }
    };
    for (const Ref<TrackSection>& section : runner.CurrentTrack()->Sections()) {
        for (const Ref<TrackObject>& object : section->Objects()) {
            const auto* streak = object->Get<LightWeightRingStreak>();
            if (!streak) continue;
            for (const Ring& ring : streak->Rings()) {
                if (ring.Active()) count(ring.Position(), ring.RingType() == Ring::Type::Blue ? 0.5f : 1);
            }
        }
        for (const Ref<TrackSegment>& segment : section->Segments()) {
            for (const Ref<TrackObject>& object : segment->TrackObjects()) {
                if (object->Get<PowerUp>()) count(object->Owner().Position(), 10);
            }
        }
    }
    return counts;
}

void RoadAhead::AddLane(int lane, const TrackSegment& segment) {
    const TrackPiece* own = segment.GetPiece(static_cast<TrackPiece::Lane>(lane));
    // A lane without its own piece borrows the spline of the nearest one, so that Height() still
    // has an answer there; the last field marks the stretch as missing.
    const TrackPiece& piece = own ? *own : *segment.FindNearestPiece(segment.Owner().Position());
    const BaseSpline& spline = *piece.Spline();
    for (int knot = 0; knot + 1 < spline.KnotCount(); ++knot) {
        m_lanes.at(lane).push_back({{&piece, knot},
                                    spline.GetKnotTransform(knot).m_location,
                                    spline.GetKnotTransform(knot + 1).m_location,
                                    spline.GetKnotType(knot) == KnotTrackType::Type::Gap,
                                    piece.IsRail(),
                                    !own});
    }
}

void RoadAhead::AddHazards(const TrackPlaceable& placeable) {
    const auto* obstacle = dynamic_cast<const TrackObstacle*>(&placeable);
    if (!placeable.Owner().IsActiveInHierarchy() || (!obstacle && !placeable.Get<Enemy>())) return;
    const TrackMovable* movable = placeable.Get<TrackMovable>();
    const float speed = movable && movable->IsMoving() ? placeable.Get<SpeedDescriptor>()->GetSpeed() : 0;
    const bool isOverhead = obstacle && (obstacle->m_type == TrackObstacle::Type::Medium ||
                                         obstacle->m_type == TrackObstacle::Type::High);
    // A bee's attack is inactive until the runner comes near, but a player knows that it will come.
    for (const Collider* collider : placeable.Owner().GetAllInSubtree<Collider>(Object::Include::Inactive)) {
        // Looks at the collider's own object, so an attack on a child object is a hazard without
        // being an enemy.
        const bool isEnemy = collider->Get<Enemy>() != nullptr;
        if (isEnemy || collider->Get<ObstacleCollision>() || collider->Get<EnemyAttack>())
            m_hazards.push_back(
                {{collider, 0}, collider->WorldVolume().Bounds(), speed, isEnemy, isOverhead});
    }
}

// A mark on the road shows where a mine will land.
void RoadAhead::AddBossMines() {
    const Object* mines = BossLoader::ProjectilesHolder();
    if (!mines) return;
    for (const auto& mine : mines->Children()) {
        const auto* controller = mine->Get<BossMineController>();
        if (!controller || !mine->IsActiveInHierarchy()) continue;
        // The mine is still on its way, so its bounds are moved: from z = 40 to a landing at 25
        // they shift by -15.
        const glm::vec3 toLanding = controller->MineDestination.m_location - mine->Position();
        platform::Aabb bounds = mine->Get<Collider>()->WorldVolume().Bounds();
        bounds.Min += toLanding;
        bounds.Max += toLanding;
        const bool canBeReturned = mine->Get<BossInteractableMineController>() != nullptr;
        m_hazards.push_back({.From = {controller, 0}, .Bounds = bounds, .IsEnemy = canBeReturned});
    }
}

std::string RoadAhead::Hazard::Describe() const {
    const Object& object = From.first->Owner();
    const auto* obstacle = object.GetInAncestors<TrackObstacle>();
    const auto* enemy = object.GetInAncestors<Enemy>();
    std::string text(obstacle ? EnumName(obstacle->m_type) : enemy ? EnumName(enemy->m_kind) : "Gap");
    if (const auto* segment = object.GetInAncestors<TrackSegment>()) {
        const float distance = Bounds.Min.z - segment->Owner().Position().z;
        // Keeps what follows the first dash. Without a dash, find() returns npos, and npos + 1 is
        // 0, so the whole name stays.
        text += " at " + std::to_string(std::lround(distance)) + " in " +
                segment->Name().substr(segment->Name().find('-') + 1);
    }
    return text;
}

std::vector<RoadAhead::Hazard> RoadAhead::HazardsAndGaps() const {
    std::vector<Hazard> all = m_hazards;
    for (const std::vector<Stretch>& lane : m_lanes) {
        for (const Stretch& stretch : lane) {
            // A stretch is a line without width; this makes the gap one unit wide, from -0.5 to
            // 0.5 around a middle at 0.
            const glm::vec3 halfWidth(0.5f, 0, 0);
            if (stretch.IsGap)
                all.push_back(
                    {.From = stretch.From, .Bounds = {stretch.Start - halfWidth, stretch.End + halfWidth}});
        }
    }
    return all;
}

void RoadAhead::Filter(const std::function<bool(const Source&)>& keeps) {
    std::erase_if(m_hazards, [&](const Hazard& hazard) { return !keeps(hazard.From); });
    for (std::vector<Stretch>& lane : m_lanes) {
        // The stretch itself stays, because Height() needs the lane without holes. `keeps` isn't
        // asked about stretches that aren't gaps.
        for (Stretch& stretch : lane) stretch.IsGap = stretch.IsGap && keeps(stretch.From);
    }
}

float RoadAhead::Height(int lane, float z) const {
    const std::vector<Stretch>& stretches = m_lanes.at(lane);
    for (const Stretch& stretch : stretches) {
        // Relies on stretches in the order of the road. Between (z 10, y 0) and (z 20, y 4), z =
        // 12.5 gives 0.156 of the rise, about 0.63. Before the first stretch smoothstep() clamps
        // to its start, and past the last one its end height holds.
        if (z < stretch.End.z)
            return glm::mix(stretch.Start.y, stretch.End.y,
                            glm::smoothstep(stretch.Start.z, stretch.End.z, z));
    }
    return stretches.empty() ? 0 : stretches.back().End.y;
}

bool RoadAhead::HasGap(int lane, float fromZ, float toZ) const {
    return HasStretch(lane, fromZ, toZ, &Stretch::IsGap);
}

bool RoadAhead::IsRail(int lane, float z) const { return HasStretch(lane, z, z, &Stretch::IsRail); }

bool RoadAhead::LacksRail(int lane, float fromZ, float toZ) const {
    return HasStretch(lane, fromZ, toZ, &Stretch::IsMissing);
}

bool RoadAhead::HasStretch(int lane, float fromZ, float toZ, bool Stretch::*property) const {
    return std::ranges::any_of(m_lanes.at(lane), [&](const Stretch& stretch) {
        // Both ends are inclusive: at z = 20, stretches from 10 to 20 and from 20 to 30 both
        // count, and a range of no length, as IsRail() passes, can still find one.
        return stretch.*property && stretch.Start.z <= toZ && fromZ <= stretch.End.z;
    });
}
