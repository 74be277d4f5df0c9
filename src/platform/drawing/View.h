#pragma once

#include <array>
#include <cstdint>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include "platform/drawing/Color.h"

namespace platform {

struct Material;

// The pose, projection and clear settings of a camera, as plain data. Game space is left-handed: x right, y
// up, z forward.
struct View {
    enum class Clear {
        Sky,   // the background is `Sky`
        Color, // the background is `Background`
        Depth, // draws over what is already on the screen
    };

    glm::vec3 Position{0};
    glm::quat Rotation{1, 0, 0, 0};
    float FieldOfView = 60; // vertical, in degrees
    float HalfHeight = 0;   // above 0: orthographic, with this half height in world units
    float Near = 0.3f;
    float Far = 1000;
    std::array<float, 32> CullDistances{}; // per layer; 0 means the far plane
    uint32_t Layers = ~0u;                 // bit mask of the layers to draw
    // Bit mask of the layers that fog makes transparent high up, because the sky is behind them.
    uint32_t HazyLayers = 0;
    // Bit mask of the layers that fade away where they come between the camera and the subject.
    uint32_t FadingLayers = 0;
    glm::vec3 Subject{0};
    Clear ClearMode = Clear::Color;
    Color Background;
    const Material* Sky = nullptr;

    glm::mat4 WorldToView() const;
    glm::mat4 ViewToClip(float aspect) const; // aspect: width / height

    // Viewport coordinates run from 0, 0 at the bottom left to 1, 1 at the top right. z is the view depth.
    glm::vec3 WorldToViewport(glm::vec3 point, float aspect) const;
    glm::vec3 ViewportToWorld(glm::vec3 point, float aspect) const;
};

} // namespace platform
