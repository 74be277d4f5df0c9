#include "tests/track/TrackDataCheck.h"

#include "content/rings/EditorRingStreak.h"
#include "presentation/boss/BossMine.h"

namespace Zephrun {
namespace {

// A lane change takes 0.25 s, and the player has to take the last ring first.
constexpr float secondsToChangeLanes = 0.38f;
// A barrier stops a runner who changes to its lane within this distance of its centre.
constexpr float barrierReach = 1;

// The level of a lane, at a distance that counts segments. It need not be exact on a slope.
float LevelAt(const TemplateSection& section, int lane, float distance) {
    const auto index = static_cast<std::size_t>(distance);
    const std::vector<Ref<TemplateSegment>>& segments = section.TemplateSegments();
    const TrackPiece* piece =
        index < segments.size() ? segments[index]->Piece(static_cast<TrackPiece::Lane>(lane)) : nullptr;
    if (!piece) return 0;
    return glm::mix(static_cast<float>(piece->Level()), static_cast<float>(piece->LevelAtEnd()),
                    distance - static_cast<float>(index));
}

} // namespace

std::vector<TrackDataCheck::Barrier> TrackDataCheck::FindBarriers(const TemplateSection& section) {
    using enum TrackObstacle::Type;
    std::vector<Barrier> barriers;
    float start = 0;
    for (const Ref<TemplateSegment>& segment : section.TemplateSegments()) {
        for (const Ref<TrackObstacle>& obstacle : segment->Obstacles()) {
            if (obstacle->m_type != Block && obstacle->m_type != HeightGapBlocker) continue;
            Barrier& wall = barriers.emplace_back(start + obstacle->Owner().LocalPosition().z);
            for (int lane = 0; lane < TrackSegment::LanesPerSegment; ++lane)
                wall.Lanes[static_cast<std::size_t>(lane)] =
                    obstacle->Covers(static_cast<TrackPiece::Lane>(lane));
        }
        for (const Ref<Object>& object : segment->Objects()) {
            const auto* mine = object->Get<BossMine>();
            if (mine && mine->Type() == BossMine::MineType::Permanent)
                barriers.push_back({start + object->LocalPosition().z,
                                    1u << static_cast<unsigned>(object->Get<TrackObject>()->m_lane)});
        }
        start += SegmentLength;
    }
    return barriers;
}

// Whether a runner at this distance has room to change lanes before the next barrier in his own.
bool TrackDataCheck::CanLeaveLane(const TemplateSection& section, int lane, float distance,
                                  float neededRoom) {
    constexpr float step = 0.25f;
    const std::vector<Barrier> barriers = FindBarriers(section);
    const auto hasBarrier = [&](int inLane, float from, float to) {
        return std::ranges::any_of(barriers, [&](const Barrier& barrier) {
            return barrier.Lanes[static_cast<std::size_t>(inLane)] && barrier.Distance >= from &&
                   barrier.Distance < to;
        });
    };
    const float end = SegmentLength * static_cast<float>(section.TemplateSegments().size());
    std::array<float, TrackSegment::LanesPerSegment> room{}; // beside the runner, since the last barrier
    for (; distance < end; distance += step) {
        if (hasBarrier(lane, distance, distance + step)) return false;
        for (const int next : {lane - 1, lane + 1}) {
            if (next < 0 || next >= TrackSegment::LanesPerSegment) continue;
            const bool isOpen = !hasBarrier(next, distance - barrierReach, distance + barrierReach) &&
                                LevelAt(section, next, distance / SegmentLength) <=
                                    LevelAt(section, lane, distance / SegmentLength);
            float& open = room[static_cast<std::size_t>(next)];
            open = isOpen ? open + step : 0;
            if (open >= neededRoom) return true;
        }
    }
    return true;
}

// A row of rings shows the player where to run. So whoever takes its last ring must still have time to avoid
// what follows in that lane, even at the section's highest speed.
void TrackDataCheck::CheckRows(const TemplateSection& section) {
    if (m_ladder.empty()) return;
    const auto difficulty =
        std::clamp<std::size_t>(static_cast<std::size_t>(section.DifficultyMax()), 1, m_ladder.size());
    const float neededRoom = secondsToChangeLanes * m_ladder[difficulty - 1].m_MaxSpeed;
    float start = 0;
    for (const Ref<TemplateSegment>& segment : section.TemplateSegments()) {
        for (const Ref<Object>& object : segment->Objects()) {
            const auto* row = object->Get<EditorRingStreak>();
            if (!row) continue;
            const glm::vec3 last = object->LocalPosition() + row->EndPoint() - object->Position();
            const int lane = static_cast<int>(std::lround(last.x / TrackPiece::Width)) + 1;
            if (lane < 0 || lane >= TrackSegment::LanesPerSegment) continue; // it leads along a fork's branch
            Expect(CanLeaveLane(section, lane, start + last.z, neededRoom),
                   "the row of \"{0}/{1}\" that ends at {2} leads into a wall; leave {3} to change lanes",
                   section.Name(), segment->Name(), last.z, neededRoom);
        }
        start += SegmentLength;
    }
}

} // namespace Zephrun
