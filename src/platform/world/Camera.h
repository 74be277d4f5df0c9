#pragma once

#include "platform/drawing/View.h"
#include "platform/objects/Component.h"

namespace platform {

// Renders the world from its object's pose while it is enabled. The coordinate conversions also work while it
// is disabled. Cameras draw in ascending `order`.
class Camera : public Component {
    REFLECTED
public:
    enum class Clear { Sky, Color, Depth };

    // Returns the camera tagged "MainCamera", even if it is disabled, or null. This searches the scenes, so
    // cache the result.
    static Camera* Main();

    View MakeView() const;

    // z is the view depth. The bottom left corner is 0, 0. The top right corner is 1, 1 in viewport
    // coordinates and the screen's size in screen coordinates.
    glm::vec3 WorldToViewport(const glm::vec3& point) const;
    glm::vec3 ViewportToWorld(const glm::vec3& point) const;
    glm::vec3 WorldToScreen(const glm::vec3& point) const;
    glm::vec3 ScreenToWorld(const glm::vec3& point) const;

    float fieldOfView = 60; // vertical, in degrees
    bool isOrthographic = false;
    float halfHeight = 5; // of an orthographic view; canvases read it from any camera
    float near = 0.3f;
    float far = 1000;
    Clear clear = Clear::Sky;
    Color background;
    int order = 0;
    std::vector<float> cullDistances; // per layer; 0 or missing means the far plane
    std::int32_t layers = -1;         // bit mask of the layers to draw
    std::int32_t hazyLayers = 0;      // see View::HazyLayers
    std::int32_t fadingLayers = 0;    // see View::FadingLayers
    glm::vec3 subject{0};             // which those layers must not hide

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace platform
