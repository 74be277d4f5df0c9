#include "tests/RoadAhead.h"

#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
#include "content/placeables/Spring.h"
#include "platform/physics/Collider.h"
#include "runner/character/Character.h"
#include "track/segments/ObstacleCollision.h"
#include "track/segments/TrackMovable.h"

using namespace Zephrun;

RoadAhead::RoadAhead(const Character& runner) {
    constexpr int segmentsInSight = 4;
    const Track& track = *runner.CurrentTrack();
    const TrackSegment* segment = runner.CurrentSegment();
    for (int i = 0; i < segmentsInSight && segment; ++i, segment = track.GetNextSegment(segment)) {
        for (int lane = 0; lane < TrackSegment::LanesPerSegment; ++lane) AddLane(lane, *segment);
        const Spring* spring = segment->GetSpringGoingOtherTrackInSegment(Track::Type::Rails);
        if (spring && spring->Owner().IsActiveInHierarchy())
            m_railsSpring = spring->Owner().GetInSubtree<Collider>()->WorldVolume().Bounds();
        for (const Ref<TrackObstacle>& obstacle : segment->TrackObstacles()) AddHazards(*obstacle);
        for (const Ref<TrackObject>& object : segment->TrackObjects()) AddHazards(*object);
    }
}

void RoadAhead::AddLane(int lane, const TrackSegment& segment) {
    const TrackPiece* own = segment.GetPiece(static_cast<TrackPiece::Lane>(lane));
    const TrackPiece& piece = own ? *own : *segment.FindNearestPiece(segment.Owner().Position());
    const BaseSpline& spline = *piece.Spline();
    for (int knot = 0; knot + 1 < spline.KnotCount(); ++knot) {
        m_lanes.at(lane).push_back(
            {spline.GetKnotTransform(knot).m_location, spline.GetKnotTransform(knot + 1).m_location,
             spline.GetKnotType(knot) == KnotTrackType::Type::Gap, piece.IsRail(), !own});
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
        const bool isEnemy = collider->Get<Enemy>() != nullptr;
        if (isEnemy || collider->Get<ObstacleCollision>() || collider->Get<EnemyAttack>())
            m_hazards.push_back({collider->WorldVolume().Bounds(), speed, isEnemy, isOverhead});
    }
}

float RoadAhead::Height(int lane, float z) const {
    const std::vector<Stretch>& stretches = m_lanes.at(lane);
    for (const Stretch& stretch : stretches) {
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
        return stretch.*property && stretch.Start.z <= toZ && fromZ <= stretch.End.z;
    });
}
