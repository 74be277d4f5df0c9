#include "tests/RoadAhead.h"

#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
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
        for (int lane = 0; lane < TrackSegment::LanesPerSegment; ++lane) {
            if (const TrackPiece* piece = segment->GetPiece(static_cast<TrackPiece::Lane>(lane)))
                AddLane(lane, *piece->Spline());
        }
        for (const Ref<TrackObstacle>& obstacle : segment->TrackObstacles()) AddHazards(*obstacle);
        for (const Ref<TrackObject>& object : segment->TrackObjects()) AddHazards(*object);
    }
}

void RoadAhead::AddLane(int lane, const BaseSpline& spline) {
    for (int knot = 0; knot + 1 < spline.KnotCount(); ++knot) {
        m_lanes.at(lane).push_back({spline.GetKnotTransform(knot).m_location,
                                    spline.GetKnotTransform(knot + 1).m_location,
                                    spline.GetKnotType(knot) == KnotTrackType::Type::Gap});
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
    return std::ranges::any_of(m_lanes.at(lane), [&](const Stretch& stretch) {
        return stretch.IsGap && stretch.Start.z <= toZ && fromZ <= stretch.End.z;
    });
}
