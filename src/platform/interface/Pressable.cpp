#include "platform/interface/Pressable.h"

#include "platform/drawing/Material.h"
#include "platform/interface/Canvas.h"
#include "platform/objects/Time.h"

namespace platform {

DESCRIBE(Pressable, CanvasModifier, interactable, disabledColor, SetInteractable, OnPointerDown, OnPointerUp,
         OnPointerExit, OnPointerEnter, OnPointerClick)

namespace {

constexpr float pressedDepth = 8;
constexpr float releaseSeconds = 0.16f;

} // namespace

bool Pressable::CanBePressed() const { return interactable && IsActiveAndEnabled() && TakesInput(Owner()); }

void Pressable::Release() {
    if (std::exchange(m_isHeld, false)) m_releasedAt = Time::Real();
}

void Pressable::ApplyTo(InheritedState& inherited) const {
    if (!interactable) {
        static const Material greyscale{.Kind = Material::Shader::Greyscale};
        inherited.Material = &greyscale;
        inherited.Tint = inherited.Tint * disabledColor;
    }
    inherited.Offset.y -= Depth() * Canvas::PixelsPerUnit();
}

void Pressable::OnDisable() { m_isHeld = false; }

// After the release it overshoots its rest position once.
float Pressable::Depth() const {
    if (m_isHeld) return pressedDepth;
    const float t = static_cast<float>(Time::Real() - m_releasedAt) / releaseSeconds;
    if (m_releasedAt < 0 || t >= 1) return 0;
    return pressedDepth * (1 - t) * (1 - t) * (1 - 3 * t);
}

} // namespace platform
