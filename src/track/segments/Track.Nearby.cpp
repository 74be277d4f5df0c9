/*
 * Answers which objects and obstacles lie near a position, and hides groups of them. The proximity
 * queries share WithNeighbours(), which limits the work to three segments, so the caller must pass
 * the segment that the position is in or close to. Most of them filter through IsWithin(), while
 * the arc search has its own test that ignores height. HideObjectsWhenDashing() stands apart and
 * walks the whole track.
 */
#include "track/segments/Track.h"

#include "content/placeables/Dashpad.h"
#include "content/placeables/PowerUp.h"
#include "content/placeables/Spring.h"

namespace Zephrun {
namespace {

float SquaredLength(const glm::vec3& offset) { return glm::dot(offset, offset); }

// Compares squares to avoid a root, and includes height. For a Distance of 10, the offset (6, 0,
// -8) gives 36 + 64 = 100 and is just inside, but its negative z means that it passes only with
// InBack. An offset with z 0 counts as in front. The lane must match exactly unless the range asks
// for Any.
bool IsWithin(const Track::SearchRange& range, const glm::vec3& position, const TrackPlaceable& placeable) {
    const glm::vec3 offset = placeable.Owner().Position() - position;
    return SquaredLength(offset) <= range.Distance * range.Distance &&
           (offset.z < 0 ? range.InBack : range.InFront) &&
           (range.Lane == TrackPiece::Lane::Any || range.Lane == placeable.m_lane);
}

template <class T>
void CollectNear(const std::vector<Ref<T>>& placeables, const Track::SearchRange& range,
                 const glm::vec3& position, std::vector<T*>& found) {
    for (const Ref<T>& placeable : placeables) {
        if (placeable && IsWithin(range, position, *placeable)) found.push_back(placeable.Get());
    }
}

} // namespace

// Entries are null past either end, so callers check each one. For a segment of another track, the
// last entry is this track's first segment, because GetNextSegment() treats it as coming before
// the start.
std::array<TrackSegment*, 3> Track::WithNeighbours(TrackSegment& segment) const {
    return {GetPreviousSegment(&segment), &segment, GetNextSegment(&segment)};
}

void Track::GetObjectsNear(TrackSegment& segment, const glm::vec3& position, const SearchRange& range,
                           std::vector<TrackObject*>& objects) const {
    // Earlier results are dropped, but the vector keeps its capacity, so a caller can reuse it
    // without allocating.
    objects.clear();
    for (const TrackSegment* around : WithNeighbours(segment)) {
        if (around) CollectNear(around->TrackObjects(), range, position, objects);
    }
}

void Track::GetObstaclesNear(TrackSegment& segment, const glm::vec3& position, const SearchRange& range,
                             std::vector<TrackObstacle*>& obstacles) const {
    obstacles.clear();
    for (const TrackSegment* around : WithNeighbours(segment)) {
        if (around) CollectNear(around->TrackObstacles(), range, position, obstacles);
    }
}

TrackObject* Track::GetNearestObject(TrackSegment& segment, const glm::vec3& position,
                                     const SearchRange& range) const {
    TrackObject* nearest = nullptr;
    float minDistance = std::numeric_limits<float>::max();
    for (const TrackSegment* around : WithNeighbours(segment)) {
        if (!around) continue;
        for (const Ref<TrackObject>& object : around->TrackObjects()) {
            const float squared = SquaredLength(object->Owner().Position() - position);
            // The cheap comparison goes first. As it is strict in keeping only smaller distances,
            // the first object found wins a tie.
            if (squared >= minDistance || !IsWithin(range, position, *object)) continue;
            minDistance = squared;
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
    float minDistance = std::numeric_limits<float>::max();
    // The angle applies to each side of arcDir, so 60 degrees covers a cone 120 degrees wide.
    const float leastCosine = std::cos(glm::radians(arcAngle));
    for (const TrackSegment* around : WithNeighbours(segment)) {
        if (!around) continue;
        for (const Ref<TrackObstacle>& obstacle : around->TrackObstacles()) {
            if (!obstacle->IsActiveAndEnabled() ||
                !typeFlags.IsIndexSet(static_cast<int>(obstacle->m_type)) ||
                (lane != TrackPiece::Lane::Any && !obstacle->Covers(lane))) {
                continue;
            }
            const glm::vec3 offset = obstacle->Owner().Position() - position;
            const float squared = offset.x * offset.x + offset.z * offset.z;
            if (squared > distance * distance || squared >= minDistance) continue;
            // This is the cosine test without a division. With 60 degrees and arcDir (0, 0, 1),
            // the offset (3, 0, 4) gives 4 against 0.5 * 5 * 1 = 2.5 and passes.
            // GetNearestObstacle() passes a zero arcDir, which makes both sides 0 and so rejects
            // nothing.
            if (glm::dot(offset, arcDir) < leastCosine * glm::length(offset) * glm::length(arcDir)) continue;
            minDistance = squared;
            nearest = obstacle.Get();
        }
    }
    // If nothing was found, this is the root of the largest float, about 1.8e19, so the returned
    // pointer tells whether the distance means anything.
    closestDistance = std::sqrt(minDistance);
    return nearest;
}

void Track::BanishPlaceablesAround(TrackSegment& segment, const glm::vec3& position, float distance,
                                   bool inFront, bool inBack) const {
    // Lane keeps its default of Any, so threats are banished across all lanes.
    const SearchRange range{.Distance = distance, .InFront = inFront, .InBack = inBack};
    const auto banish = [&](const auto& placeables) {
        for (const auto& placeable : placeables) {
            if (placeable->IsThreat() && IsWithin(range, position, *placeable)) placeable->Banish();
        }
    };
    for (const TrackSegment* around : WithNeighbours(segment)) {
        if (!around) continue;
        banish(around->TrackObjects());
        banish(around->TrackObstacles());
    }
}

void Track::HideObjectsWhenDashing(bool revealing) const {
    for (const Ref<TrackSegment>& segment : m_segments) {
        for (const Ref<TrackObject>& object : segment->TrackObjects()) {
            const Spring* spring = object->Get<Spring>();
            const PowerUp* powerUp = object->Get<PowerUp>();
            // A spring back to the main track and a grapplex power-up stay as they are. Hiding and
            // revealing use the same test, so the second call reaches what the first one hid.
            if ((spring && spring->m_targetLevel != Type::Main) || object->Get<Dashpad>() ||
                (powerUp && powerUp->m_powerUpType != PowerUp::Type::Grapplex)) {
                object->SetHidden(!revealing);
            }
        }
    }
}

} // namespace Zephrun
