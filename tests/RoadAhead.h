#pragma once

#include "platform/physics/Volume.h"

#include <array>
#include <optional>
#include <vector>

namespace Zephrun {
class BaseSpline;
class Character;
class TrackPlaceable;
} // namespace Zephrun

// What a player sees of the road in front of the runner: the ground of each lane, and everything that hurts.
// It is valid for one frame, and assumes that the road runs along z.
class RoadAhead {
public:
    struct Hazard {
        platform::Aabb Bounds;
        float Speed = 0;           // along z
        bool IsEnemy = false;      // hurts only a runner who neither jumps nor rolls
        bool KeepsRolling = false; // a roll goes on until it is passed
    };

    explicit RoadAhead(const Zephrun::Character& runner);

    const std::vector<Hazard>& Hazards() const { return m_hazards; }
    // The height of the lane's path, which also continues across a gap.
    float Height(int lane, float z) const;
    bool HasGap(int lane, float fromZ, float toZ) const;

private:
    // The part of a lane between two knots.
    struct Stretch {
        glm::vec3 Start;
        glm::vec3 End;
        bool IsGap;
    };

    void AddLane(int lane, const Zephrun::BaseSpline& spline);
    void AddHazards(const Zephrun::TrackPlaceable& placeable);

    std::array<std::vector<Stretch>, 3> m_lanes;
    std::vector<Hazard> m_hazards;
};
