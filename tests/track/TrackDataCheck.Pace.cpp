#include "tests/track/TrackDataCheck.h"

#include "content/placeables/Enemy.h"
#include "content/placeables/PowerUp.h"
#include "presentation/boss/BossMine.h"

namespace Zephrun {

const SpeedDescriptor::SpeedHolder& TrackDataCheck::LevelOf(float difficulty) const {
    return m_ladder[std::clamp<std::size_t>(static_cast<std::size_t>(difficulty), 1, m_ladder.size()) - 1];
}

std::string TrackDataCheck::PlaceIn(const TemplateSection& section, float distance) {
    const std::vector<Ref<TemplateSegment>>& segments = section.TemplateSegments();
    const auto index = std::min(static_cast<std::size_t>(distance / SegmentLength), segments.size() - 1);
    return Format("\"{0}/{1}\" at {2}", section.Name(), segments[index]->Name(),
                  distance - SegmentLength * static_cast<float>(index));
}

std::vector<TrackDataCheck::Hazard> TrackDataCheck::FindHazards(const TemplateSection& section) {
    using enum TrackObstacle::Type;
    constexpr float startOfGap = 9;
    std::vector<Hazard> hazards;
    float start = 0;
    for (const Ref<TemplateSegment>& segment : section.TemplateSegments()) {
        for (int index = 0; index < TrackSegment::LanesPerSegment; ++index) {
            const auto lane = static_cast<TrackPiece::Lane>(index);
            const TrackPiece* piece = segment->Piece(lane);
            if (piece && piece->PieceType() == TrackPiece::Type::Gap)
                hazards.push_back({start + startOfGap, index});
            for (const Ref<TrackObstacle>& obstacle : segment->Obstacles()) {
                if (obstacle->Covers(lane) && obstacle->m_type < DecorationNormalToRail)
                    hazards.push_back({start + obstacle->Owner().LocalPosition().z, index,
                                       obstacle->m_type == Block || obstacle->m_type == HeightGapBlocker});
            }
            for (const Ref<Object>& object : segment->Objects()) {
                const auto* place = object->Get<TrackObject>();
                const auto* mine = object->Get<BossMine>();
                if (place && place->m_lane == lane && (mine || object->Get<Enemy>()))
                    hazards.push_back({start + object->LocalPosition().z, index,
                                       mine && mine->Type() == BossMine::MineType::Permanent});
            }
        }
        start += SegmentLength;
    }
    return hazards;
}

std::vector<TrackDataCheck::Hazard> TrackDataCheck::FindBarriers(const TemplateSection& section) {
    std::vector<Hazard> barriers = FindHazards(section);
    std::erase_if(barriers, [](const Hazard& hazard) { return !hazard.IsBarrier; });
    return barriers;
}

// A player may leave the lane of a barrier at the last moment, and cannot make the next move at once. What
// stands in the barrier's own row is seen together with it.
void TrackDataCheck::CheckWaysAroundBarriers(const TemplateSection& section) {
    if (m_ladder.empty()) return;
    constexpr float secondsBetweenMoves = 0.3f, depthOfRow = 1;
    const float neededRoom = secondsBetweenMoves * LevelOf(section.DifficultyMax()).m_MaxSpeed;
    const std::vector<Hazard> barriers = FindBarriers(section);
    const auto isClosed = [&](int lane, float distance) {
        return std::ranges::any_of(barriers, [&](const Hazard& barrier) {
            return barrier.Lane == lane && std::abs(barrier.Distance - distance) < depthOfRow;
        });
    };
    for (const Hazard& hazard : FindHazards(section)) {
        for (const Hazard& barrier : barriers) {
            const float room = hazard.Distance - barrier.Distance;
            const bool isTooClose = std::abs(hazard.Lane - barrier.Lane) == 1 && room >= depthOfRow &&
                                    room < neededRoom && !isClosed(hazard.Lane, barrier.Distance);
            Expect(
                !isTooClose,
                "the hazard of {0} is too close behind the wall or mine in the next lane; leave {1} between",
                PlaceIn(section, hazard.Distance), neededRoom);
        }
    }
}

// Most places for power-ups stay empty, so they do not count.
void TrackDataCheck::CheckPauses(const TemplateSection& section) {
    if (m_ladder.empty() || section.TemplateSegments().empty()) return;
    constexpr float longestPause = 3.5f; // seconds
    const float longest = longestPause * LevelOf(section.DifficultyMin()).m_minSpeed;
    std::vector<std::pair<float, float>> contents; // where each begins and ends
    for (const Hazard& hazard : FindHazards(section)) contents.emplace_back(hazard.Distance, hazard.Distance);
    for (const Row& row : FindRows(section)) contents.emplace_back(row.First.z, row.Last.z);
    float end = 0;
    for (const Ref<TemplateSegment>& segment : section.TemplateSegments()) {
        if (segment->SegmentType() == TrackSegment::Type::ForkSplit) break; // no lane leads on
        for (const Ref<Object>& object : segment->Objects()) {
            const float distance = end + object->LocalPosition().z;
            if (!object->Get<PowerUp>()) contents.emplace_back(distance, distance);
        }
        end += SegmentLength;
    }
    // Any section can follow any other, so the pause at either end may take only half of the time.
    contents.emplace_back(end + longest / 2, end + longest / 2);
    std::ranges::sort(contents);
    float reached = -longest / 2;
    for (const auto& [from, to] : contents) {
        Expect(from - reached <= longest, "there is nothing to do or to collect from {0} to {1}",
               PlaceIn(section, std::max(reached, 0.0f)), PlaceIn(section, std::min(from, end)));
        reached = std::max(reached, to);
    }
}

} // namespace Zephrun
