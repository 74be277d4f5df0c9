#pragma once

#include <optional>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace platform {

// An axis-aligned bounding box.
struct Aabb {
    glm::vec3 Min{0};
    glm::vec3 Max{0};

    bool Overlaps(const Aabb& other) const {
        return Min.x <= other.Max.x && other.Min.x <= Max.x && Min.y <= other.Max.y && other.Min.y <= Max.y &&
               Min.z <= other.Max.z && other.Min.z <= Max.z;
    }
    // The bounds of this box over a whole movement.
    Aabb Swept(const glm::vec3& displacement) const {
        return {glm::min(Min, Min + displacement), glm::max(Max, Max + displacement)};
    }
};

// A convex shape in world space. Bullet measures the gap between two of them.
struct Volume {
    enum class Shape { Box, Sphere, Capsule };

    Shape Kind = Shape::Box;
    glm::vec3 Center{0};
    glm::quat Rotation{1, 0, 0, 0};
    glm::vec3 HalfSize{0}; // for a box
    float Radius = 0;
    float HalfLength = 0; // for a capsule: along its y axis, without the end caps

    Aabb Bounds() const;
    bool Overlaps(const Volume& other) const;
    // Sweeps this volume and returns the fraction of the displacement (0 to 1) at which it first touches the
    // other, or nothing if it misses.
    std::optional<float> TimeOfImpact(const glm::vec3& displacement, const Volume& other) const;
    // A ray that starts inside the volume counts as a hit.
    bool IsHitByRay(const glm::vec3& from, const glm::vec3& displacement) const;
};

} // namespace platform
