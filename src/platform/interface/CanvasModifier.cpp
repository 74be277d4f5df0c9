/*
 * Converts rectangles to pixel bounds under the inherited drawing state, and decides whether an
 * object takes input by walking from it up to the root.
 */
#include "platform/interface/CanvasModifier.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(CanvasModifier, Component)

Area InheritedState::BoundsOf(const Rectangle& rectangle) const {
    const glm::mat3x2 toPixels = Canvas->ToPixels(rectangle.Owner());
    const auto [min, max] = rectangle.LocalArea();
    const glm::vec2 center = toPixels * glm::vec3((min + max) / 2.0f, 1) + Offset;
    const glm::vec2 half = (max - min) / 2.0f;
    // The absolute axes also give the bounds of a rotated rectangle: 100 x 20, turned by 90
    // degrees at scale 1, has the extent 10 x 50.
    const glm::vec2 extent = glm::abs(toPixels[0]) * half.x + glm::abs(toPixels[1]) * half.y;
    return {center - extent, center + extent};
}

bool CanvasModifier::TakesInput(const Object& object) {
    for (const Object* ancestor = &object; ancestor; ancestor = ancestor->Parent()) {
        for (const auto& component : ancestor->Components()) {
            // The class check must come before the cast, as a component can be of another type.
            if (component->IsEnabled() && component->Class().IsA(s_class) &&
                !static_cast<const CanvasModifier&>(*component).AllowsInput())
                return false;
        }
    }
    return true;
}

} // namespace platform
