#include "platform/interface/Canvas.h"

#include "platform/interface/Graphic.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Engine.h"
#include "platform/window/Screen.h"

#include <algorithm>
#include <tuple>

namespace platform {

DESCRIBE(Canvas, CanvasModifier, order, camera)

namespace {

// All enabled canvases, including nested ones.
struct CanvasList {
    std::vector<Canvas*> Canvases;
};

constexpr float defaultHalfHeight = 5;
// The distance from the camera to its canvases.
constexpr float distance = 10;

// Whether the object is more than half a screen outside of the clip area, like most rows of a long list.
// Descendants may reach beyond the object's rectangle, but not that far. The size of the clip area is no
// measure for this, because a narrow one can show a part of something large.
bool IsFarOutOfView(const Object& object, const InheritedState& inherited) {
    if (inherited.Clip == Area::Everywhere()) return false;
    const auto* rectangle = object.Get<Rectangle>();
    if (!rectangle) return false;
    const Area bounds = inherited.BoundsOf(*rectangle);
    const glm::vec2 margin = glm::vec2(Screen::Size()) / 2.0f;
    return inherited.Clip.Intersect({bounds.Min - margin, bounds.Max + margin}).IsEmpty();
}

void VisitTree(const Object& object, InheritedState inherited, const Canvas::Visitor& visitor) {
    if (!object.IsActive() || IsFarOutOfView(object, inherited)) return;
    inherited.EdgeOffset = inherited.Offset;
    for (const auto& component : object.Components()) {
        if (component->Class().IsA(CanvasModifier::s_class))
            static_cast<const CanvasModifier&>(*component).ApplyTo(inherited);
    }
    if (inherited.Tint.A <= 0 || inherited.Clip.IsEmpty()) return;
    for (const auto& component : object.Components()) {
        if (component->IsActiveAndEnabled() && component->Class().IsA(Graphic::s_class))
            visitor(static_cast<Graphic&>(*component), inherited);
    }
    for (const auto& child : object.Children()) VisitTree(*child, inherited, visitor);
}

} // namespace

float Canvas::PixelsPerUnit() {
    const glm::vec2 ratio = glm::vec2(Screen::Size()) / ReferenceSize;
    return std::min(ratio.x, ratio.y);
}

void Canvas::SetCamera(Camera* newCamera) {
    camera = newCamera;
    Fit();
}

const Canvas* Canvas::Of(const Object& object) {
    const Canvas* outermost = nullptr;
    for (const Object* ancestor = &object; ancestor; ancestor = ancestor->Parent()) {
        if (const auto* canvas = ancestor->Get<Canvas>()) outermost = canvas;
    }
    return outermost;
}

void Canvas::ApplyTo(InheritedState& inherited) const {
    if (!IsEnabled()) inherited.Tint.A = 0;
}

void Canvas::VisitAll(const Visitor& visitor) {
    std::vector<Canvas*>& canvases = Engine::State<CanvasList>().Canvases;
    std::ranges::sort(canvases, {}, [](const Canvas* canvas) {
        return std::tuple(canvas->camera ? canvas->camera->order : 0, canvas->order, canvas->CreationIndex());
    });
    for (const Canvas* canvas : canvases) {
        if (!canvas->camera || !canvas->camera->IsActiveAndEnabled() || canvas->IsNested()) continue;
        VisitTree(canvas->Owner(), {.Canvas = canvas}, visitor);
    }
}

void Canvas::FitAll() {
    for (Canvas* canvas : Engine::State<CanvasList>().Canvases) canvas->Fit();
}

glm::mat3x2 Canvas::ToPixels(const Object& object) const {
    const glm::mat4& toWorld = object.ToWorld();
    const glm::vec2 offCenter = glm::vec2(toWorld[3]) - glm::vec2(m_center);
    return {glm::vec2(toWorld[0]) * m_pixelsPerWorldUnit, glm::vec2(toWorld[1]) * m_pixelsPerWorldUnit,
            offCenter * m_pixelsPerWorldUnit + glm::vec2(Screen::Size()) / 2.0f};
}

glm::vec2 Canvas::FromPixels(const glm::vec2& pixel, const Object& object) const {
    const glm::vec2 offCenter = (pixel - glm::vec2(Screen::Size()) / 2.0f) / m_pixelsPerWorldUnit;
    return object.PointToLocal(m_center + glm::vec3(offCenter, 0));
}

void Canvas::OnCreate() { Fit(); }

void Canvas::OnEnable() {
    Engine::State<CanvasList>().Canvases.push_back(this);
    Fit(); // the screen may have changed
}

void Canvas::OnDisable() { std::erase(Engine::State<CanvasList>().Canvases, this); }

void Canvas::Fit() {
    auto* rectangle = Get<Rectangle>();
    if (!rectangle || IsNested()) return;
    const glm::vec2 screen = Screen::Size();
    const float halfHeight = camera ? camera->halfHeight : defaultHalfHeight;
    m_pixelsPerWorldUnit = screen.y / (2 * halfHeight);
    m_center = camera ? camera->Owner().PointToWorld({0, 0, distance}) : glm::vec3(0);

    Object& object = Owner();
    const glm::vec3 scale(PixelsPerUnit() / m_pixelsPerWorldUnit);
    rectangle->SetSize(screen / PixelsPerUnit());
    if (object.LocalScale() != scale) object.SetLocalScale(scale);
    // Under a rotated or scaled parent the position never reads back exactly, so compare with a tolerance.
    if (glm::distance(object.Position(), m_center) > 1e-4f) object.SetPosition(m_center);
}

} // namespace platform
