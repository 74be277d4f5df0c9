#include "track/segments/Track.h"

#include "content/placeables/Dashpad.h"
#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
#include "content/placeables/PowerUp.h"
#include "content/placeables/Spring.h"
#include "presentation/boss/BossMine.h"

namespace Zephrun {
namespace {

float SquaredLength(const glm::vec3& way) { return glm::dot(way, way); }

bool IsWithin(const Track::Reach& reach, const glm::vec3& position, const TrackPlaceable& placeable) {
    const glm::vec3 way = placeable.Owner().Position() - position;
    return SquaredLength(way) <= reach.Distance * reach.Distance &&
           (way.z < 0 ? reach.InBack : reach.InFront) &&
           (reach.Lane == TrackPiece::Lane::Any || reach.Lane == placeable.m_lane);
}

template <class T>
void CollectNear(const std::vector<Ref<T>>& placeables, const Track::Reach& reach, const glm::vec3& position,
                 std::vector<T*>& found) {
    for (const Ref<T>& placeable : placeables) {
        if (placeable && IsWithin(reach, position, *placeable)) found.push_back(placeable.Get());
    }
}

} // namespace

std::array<TrackSegment*, 3> Track::Around(TrackSegment& segment) const {
    return {GetPreviousSegment(&segment), &segment, GetNextSegment(&segment)};
}

void Track::GetObjectsNear(TrackSegment& segment, const glm::vec3& position, const Reach& reach,
                           std::vector<TrackObject*>& objects) const {
    objects.clear();
    for (const TrackSegment* around : Around(segment)) {
        if (around) CollectNear(around->TrackObjects(), reach, position, objects);
    }
}

void Track::GetObstaclesNear(TrackSegment& segment, const glm::vec3& position, const Reach& reach,
                             std::vector<TrackObstacle*>& obstacles) const {
    obstacles.clear();
    for (const TrackSegment* around : Around(segment)) {
        if (around) CollectNear(around->TrackObstacles(), reach, position, obstacles);
    }
}

TrackObject* Track::GetNearestObject(TrackSegment& segment, const glm::vec3& position,
                                     const Reach& reach) const {
    TrackObject* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const TrackSegment* around : Around(segment)) {
        if (!around) continue;
        for (const Ref<TrackObject>& object : around->TrackObjects()) {
            const float squared = SquaredLength(object->Owner().Position() - position);
            if (squared >= least || !IsWithin(reach, position, *object)) continue;
            least = squared;
            nearest = object.Get();
        }
    }
    return nearest;
}

TrackObstacle* Track::GetNearestObstacleInArc(TrackSegment& segment, const glm::vec3& position,
                                              const glm::vec3& arcDir, float arcAngle, float distance,
                                              TrackPiece::Lane lane, BitFlags32 typeFlags,
                                              float& closestDistance) const {
    TrackObstacle* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    const float leastCosine = std::cos(glm::radians(arcAngle));
    for (const TrackSegment* around : Around(segment)) {
        if (!around) continue;
        for (const Ref<TrackObstacle>& obstacle : around->TrackObstacles()) {
            if (!obstacle->IsActiveAndEnabled() ||
                !typeFlags.IsIndexSet(static_cast<int>(obstacle->m_type)) ||
                (lane != TrackPiece::Lane::Any && !obstacle->Covers(lane))) {
                continue;
            }
            const glm::vec3 way = obstacle->Owner().Position() - position;
            const float squared = way.x * way.x + way.z * way.z;
            if (squared > distance * distance || squared >= least) continue;
            if (glm::dot(way, arcDir) < leastCosine * glm::length(way) * glm::length(arcDir)) continue;
            least = squared;
            nearest = obstacle.Get();
        }
    }
    closestDistance = std::sqrt(least);
    return nearest;
}

void Track::BanishPlaceablesAround(TrackSegment& segment, const glm::vec3& position, float distance,
                                   bool inFront, bool inBack) const {
    const Reach reach{.Distance = distance, .InFront = inFront, .InBack = inBack};
    for (TrackSegment* around : Around(segment)) {
        if (!around) continue;
        for (const Ref<TrackObject>& object : around->TrackObjects()) {
            const bool isThreat =
                object->Get<Enemy>() || object->Get<EnemyAttack>() || object->Get<BossMine>();
            if (isThreat && IsWithin(reach, position, *object)) object->Banish();
        }
        for (const Ref<TrackObstacle>& obstacle : around->TrackObstacles()) {
            if (obstacle->BelongsToTheGround() || !IsWithin(reach, position, *obstacle)) continue;
            obstacle->Banish();
        }
    }
}

void Track::HideObjectsWhenDashing(bool revealing) const {
    for (const Ref<TrackSegment>& segment : m_segments) {
        for (const Ref<TrackObject>& object : segment->TrackObjects()) {
            const Spring* spring = object->Get<Spring>();
            const PowerUp* powerUp = object->Get<PowerUp>();
            if ((spring && spring->m_targetLevel != Type::Main) || object->Get<Dashpad>() ||
                (powerUp && powerUp->m_powerUpType != PowerUp::Type::Grapplex)) {
                object->Owner().SetActive(revealing);
            }
        }
    }
}

} // namespace Zephrun
