#pragma once

#include <array>
#include <cstdint>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include "platform/drawing/Color.h"

namespace platform {

struct Material;

// What a camera sees and how. The game's space is left-handed: x right, y up, z forward.
struct View {
    enum class Clear {
        Sky,   // `Sky` where nothing stands
        Color, // `Background`
        Depth, // over what is drawn already
    };

    glm::vec3 Position{0};
    glm::quat Rotation{1, 0, 0, 0};
    float FieldOfView = 60; // vertical, in degrees
    float HalfHeight = 0;   // above 0: seen without perspective, this much of the world up and down
    float Near = 0.3f;
    float Far = 1000;
    std::array<float, 32> CullDistances{}; // of each layer; 0: the far plane
    uint32_t Layers = ~0u;                 // a bit each: drawn or not
    Clear ClearMode = Clear::Color;
    Color Background;
    const Material* Sky = nullptr;

    glm::mat4 WorldToView() const;
    glm::mat4 ViewToClip(float aspect) const; // aspect: width / height

    // The picture's bottom left corner is 0, 0, its top right 1, 1; z is the distance along the view.
    glm::vec3 WorldToViewport(glm::vec3 point, float aspect) const;
    glm::vec3 ViewportToWorld(glm::vec3 point, float aspect) const;
};

} // namespace platform
