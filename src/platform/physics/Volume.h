#pragma once

#include <optional>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace platform {

// A box with its edges along the axes.
struct Aabb {
    glm::vec3 Min{0};
    glm::vec3 Max{0};

    bool Overlaps(const Aabb& other) const {
        return Min.x <= other.Max.x && other.Min.x <= Max.x && Min.y <= other.Max.y && other.Min.y <= Max.y &&
               Min.z <= other.Max.z && other.Min.z <= Max.z;
    }
    // With all that it passes on a way.
    Aabb Swept(const glm::vec3& displacement) const {
        return {glm::min(Min, Min + displacement), glm::max(Max, Max + displacement)};
    }
};

// A body in the world, as the collision library takes it.
struct Volume {
    enum class Shape { Box, Sphere, Capsule };

    Shape Kind = Shape::Box;
    glm::vec3 Center{0};
    glm::quat Rotation{1, 0, 0, 0};
    glm::vec3 HalfSize{0}; // of a box
    float Radius = 0;
    float HalfLength = 0; // of a capsule, along its y, without the round ends

    Aabb Bounds() const;
    bool Overlaps(const Volume& other) const;
    // The part of the way, 0 to 1, after which this volume first touches the other; none when it never does.
    std::optional<float> TimeOfImpact(const glm::vec3& displacement, const Volume& other) const;
    // From inside a ray hits at once.
    bool IsHitByRay(const glm::vec3& from, const glm::vec3& displacement) const;
};

} // namespace platform
