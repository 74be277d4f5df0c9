#include "platform/world/Camera.h"

#include "platform/objects/Scene.h"
#include "platform/window/Screen.h"
#include "platform/world/World.h"

DESCRIBE_ENUM(platform::Camera::Clear, Sky, Colour, Depth)

namespace platform {

DESCRIBE(Camera, Component, m_fieldOfView, m_isOrthographic, m_halfHeight, m_near, m_far, m_clear,
         m_background, m_order, m_cullDistances, m_layers)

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
    view.FieldOfView = m_fieldOfView;
    view.HalfHeight = m_isOrthographic ? m_halfHeight : 0;
    view.Near = m_near;
    view.Far = m_far;
    view.Layers = static_cast<std::uint32_t>(m_layers);
    std::ranges::copy_n(m_cullDistances.begin(), std::min<std::ptrdiff_t>(std::ssize(m_cullDistances), 32),
                        view.CullDistances.begin());
    view.Background = m_background;
    view.Sky = World::Sky();
    if (m_clear == Clear::Depth)
        view.ClearMode = View::Clear::Depth;
    else if (m_clear == Clear::Sky && view.Sky)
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
