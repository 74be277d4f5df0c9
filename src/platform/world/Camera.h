#pragma once

#include "platform/drawing/View.h"
#include "platform/objects/Component.h"

namespace platform {

// Sees the world from its object's pose while it is on; the pose follows also while it is off. Cameras draw
// one after another by their order.
class Camera : public Component {
    REFLECTED
public:
    enum class Clear { Sky, Color, Depth };

    // The one that is tagged "MainCamera", also while it is off; or none. It is searched for: keep it.
    static Camera* Main();

    View MakeView() const;

    // z is the distance along the view. The bottom left corner is 0, 0; the top right one 1, 1 or the
    // screen's size.
    glm::vec3 WorldToViewport(const glm::vec3& point) const;
    glm::vec3 ViewportToWorld(const glm::vec3& point) const;
    glm::vec3 WorldToScreen(const glm::vec3& point) const;
    glm::vec3 ScreenToWorld(const glm::vec3& point) const;

    float fieldOfView = 60; // vertical, in degrees
    bool isOrthographic = false;
    float halfHeight = 5; // of what an orthographic camera sees; any camera answers it
    float near = 0.3f;
    float far = 1000;
    Clear clear = Clear::Sky;
    Color background;
    int order = 0;
    std::vector<float> cullDistances; // by layer; 0 or missing: the far plane
    std::int32_t layers = -1;         // a bit for each layer that it sees

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace platform
