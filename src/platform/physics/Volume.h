#pragma once

#include <optional>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace platform {

// A box with its edges along the axes.
struct AxisBox {
    glm::vec3 Low{0};
    glm::vec3 High{0};

    bool Overlaps(const AxisBox& other) const {
        return Low.x <= other.High.x && other.Low.x <= High.x && Low.y <= other.High.y &&
               other.Low.y <= High.y && Low.z <= other.High.z && other.Low.z <= High.z;
    }
    // With all that it passes on a way.
    AxisBox Along(const glm::vec3& way) const {
        return {glm::min(Low, Low + way), glm::max(High, High + way)};
    }
};

// A body in the world, as the collision library takes it.
struct Volume {
    enum class Form { Box, Sphere, Capsule };

    Form Kind = Form::Box;
    glm::vec3 Center{0};
    glm::quat Rotation{1, 0, 0, 0};
    glm::vec3 HalfSize{0}; // of a box
    float Radius = 0;
    float HalfLength = 0; // of a capsule, along its y, without the round ends

    AxisBox Surrounding() const;
    bool Overlaps(const Volume& other) const;
    // The part of the way, 0 to 1, after which this volume first touches the other; none when it never does.
    std::optional<float> FirstTouch(const glm::vec3& way, const Volume& other) const;
    // From inside a ray hits at once.
    bool IsHitByRay(const glm::vec3& from, const glm::vec3& way) const;
};

} // namespace platform
