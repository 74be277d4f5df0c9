#include "platform/world/Camera.h"

#include "platform/objects/Scene.h"
#include "platform/window/Screen.h"
#include "platform/world/World.h"

DESCRIBE_ENUM(platform::Camera::Clear, Sky, Color, Depth)

namespace platform {

DESCRIBE(Camera, Component, fieldOfView, isOrthographic, halfHeight, near, far, clear, background, order,
         cullDistances, layers, hazyLayers, fadingLayers)

Camera* Camera::Main() {
    Object* object = Scenes::FindByTag("MainCamera");
    return object ? object->Get<Camera>() : nullptr;
}

void Camera::OnEnable() { World::Add(*this); }
void Camera::OnDisable() { World::Remove(*this); }

View Camera::MakeView() const {
    View view;
    view.Position = Owner().Position();
    view.Rotation = Owner().Rotation();
    view.FieldOfView = fieldOfView;
    view.HalfHeight = isOrthographic ? halfHeight : 0;
    view.Near = near;
    view.Far = far;
    view.Layers = static_cast<std::uint32_t>(layers);
    view.HazyLayers = static_cast<std::uint32_t>(hazyLayers);
    view.FadingLayers = static_cast<std::uint32_t>(fadingLayers);
    view.Subject = subject;
    std::ranges::copy_n(cullDistances.begin(), std::min<std::ptrdiff_t>(std::ssize(cullDistances), 32),
                        view.CullDistances.begin());
    view.Background = background;
    view.Sky = World::Sky();
    if (clear == Clear::Depth)
        view.ClearMode = View::Clear::Depth;
    else if (clear == Clear::Sky && view.Sky)
        view.ClearMode = View::Clear::Sky;
    return view;
}

glm::vec3 Camera::WorldToViewport(const glm::vec3& point) const {
    return MakeView().WorldToViewport(point, Screen::Aspect());
}

glm::vec3 Camera::ViewportToWorld(const glm::vec3& point) const {
    return MakeView().ViewportToWorld(point, Screen::Aspect());
}

glm::vec3 Camera::WorldToScreen(const glm::vec3& point) const {
    return WorldToViewport(point) * glm::vec3(Screen::Size(), 1);
}

glm::vec3 Camera::ScreenToWorld(const glm::vec3& point) const {
    return ViewportToWorld(point / glm::vec3(Screen::Size(), 1));
}

} // namespace platform
