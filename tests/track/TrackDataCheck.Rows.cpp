#include "tests/track/TrackDataCheck.h"

#include "content/rings/EditorRingStreak.h"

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

std::vector<TrackDataCheck::Row> TrackDataCheck::FindRows(const TemplateSection& section) {
    std::vector<Row> rows;
    glm::vec3 start(0);
    for (const Ref<TemplateSegment>& segment : section.TemplateSegments()) {
        for (const Ref<Object>& object : segment->Objects()) {
            const auto* row = object->Get<EditorRingStreak>();
            if (!row) continue;
            const glm::vec3 first = object->LocalPosition();
            const glm::vec3 last = first + row->EndPoint() - object->Position();
            const int lane = static_cast<int>(std::lround(last.x / TrackPiece::Width)) + 1;
            if (lane < 0 || lane >= TrackSegment::LanesPerSegment) continue; // it leads along a fork's branch
            rows.push_back({start + first, start + last, lane});
        }
        start.z += SegmentLength;
    }
    return rows;
}

// Whether a runner at this distance has room to change lanes before the next barrier in his own.
bool TrackDataCheck::CanLeaveLane(const TemplateSection& section, int lane, float distance,
                                  float neededRoom) {
    constexpr float step = 0.25f;
    const std::vector<Hazard> barriers = FindBarriers(section);
    const auto hasBarrier = [&](int inLane, float from, float to) {
        return std::ranges::any_of(barriers, [&](const Hazard& barrier) {
            return barrier.Lane == inLane && barrier.Distance >= from && barrier.Distance < to;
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

// A row that changes lanes takes the runner past what stands beside it.
bool TrackDataCheck::LeadsIntoBarrier(const TemplateSection& section, const Row& row) {
    constexpr float reach = 0.7f * TrackPiece::Width;
    return std::ranges::any_of(FindBarriers(section), [&](const Hazard& barrier) {
        if (barrier.Distance < row.First.z || barrier.Distance > row.Last.z) return false;
        const float progress = (barrier.Distance - row.First.z) / (row.Last.z - row.First.z);
        const float side = TrackPiece::LaneOffset(static_cast<TrackPiece::Lane>(barrier.Lane));
        return std::abs(glm::mix(row.First.x, row.Last.x, progress) - side) < reach;
    });
}

// A row of rings shows the player where to run. So nothing on it may stop the runner, and whoever takes its
// last ring must still have time to avoid what follows in that lane, even at the section's highest speed.
void TrackDataCheck::CheckRows(const TemplateSection& section) {
    if (m_ladder.empty()) return;
    const float neededRoom = secondsToChangeLanes * LevelOf(section.DifficultyMax()).m_MaxSpeed;
    for (const Row& row : FindRows(section)) {
        Expect(!LeadsIntoBarrier(section, row), "the row of {0} leads into a wall or a mine",
               PlaceIn(section, row.First.z));
        Expect(CanLeaveLane(section, row.Lane, row.Last.z, neededRoom),
               "the row of {0} ends too close to a wall; leave {1} to change lanes",
               PlaceIn(section, row.First.z), neededRoom);
    }
}

} // namespace Zephrun
