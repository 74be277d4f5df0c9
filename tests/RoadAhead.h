#pragma once

#include "platform/physics/Volume.h"

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace platform {
class Component;
} // namespace platform

namespace Zephrun {
class Character;
class TrackPlaceable;
class TrackSegment;
} // namespace Zephrun

// What a player sees of the road in front of the runner: the ground of each lane, and everything that hurts.
// It is valid for one frame, and assumes that the road runs along z.
class RoadAhead {
public:
    // The collider of a hazard, or the piece and the knot of a gap.
    using Source = std::pair<const platform::Component*, int>;
    struct Hazard {
        Source From;
        platform::Aabb Bounds;
        float Speed = 0; // along z
        // Hurts only a runner who neither jumps nor rolls, like an enemy or a mine that can be sent back.
        bool IsEnemy = false;
        bool KeepsRolling = false; // a roll goes on until it is passed

        // Its kind, segment and section, for failure messages.
        std::string Describe() const;
    };

    // False on the branch to a tunnel, and in the tunnel until the world has been turned back.
    static bool RunsAlongZ(const Zephrun::Character& runner);

    explicit RoadAhead(const Zephrun::Character& runner);

    const std::vector<Hazard>& Hazards() const { return m_hazards; }
    // With the holes in the road, as flat hazards.
    std::vector<Hazard> HazardsAndGaps() const;
    // Leaves only the hazards and gaps for which this holds.
    void Filter(const std::function<bool(const Source&)>& keeps);
    // The height of the lane's path, which also continues across a gap.
    float Height(int lane, float z) const;
    bool HasGap(int lane, float fromZ, float toZ) const;
    bool IsRail(int lane, float z) const;
    // Whether a high rail is missing there. Unlike a gap, that cannot be jumped.
    bool LacksRail(int lane, float fromZ, float toZ) const;
    // The entrance of the next detour in sight: a spring to the high rails, a tether, or the lane to a
    // tunnel.
    const std::optional<platform::Aabb>& Detour() const { return m_detour; }
    // The next spring or dash pad in sight.
    const std::optional<platform::Aabb>& Boost() const { return m_boost; }
    // The rings in each lane, from one to three seconds ahead of the runner. An orb counts as half a ring,
    // because a row has twice as many of them, and a power-up as ten.
    static std::array<float, 3> CountPrizes(const Zephrun::Character& runner);

private:
    // The part of a lane between two knots.
    struct Stretch {
        Source From;
        glm::vec3 Start;
        glm::vec3 End;
        bool IsGap;
        bool IsRail;
        bool IsMissing; // the lane has no piece, and the stretch is that of a neighbour
    };

    void AddLane(int lane, const Zephrun::TrackSegment& segment);
    void FindDetour(const Zephrun::TrackSegment& segment, const Zephrun::Character& runner);
    void AddHazards(const Zephrun::TrackPlaceable& placeable);
    void AddBossMines();
    bool HasStretch(int lane, float fromZ, float toZ, bool Stretch::*property) const;

    std::array<std::vector<Stretch>, 3> m_lanes;
    std::vector<Hazard> m_hazards;
    std::optional<platform::Aabb> m_detour;
    std::optional<platform::Aabb> m_boost;
};
