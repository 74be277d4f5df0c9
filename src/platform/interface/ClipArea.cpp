#include "platform/interface/ClipArea.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"

namespace platform {

DESCRIBE(ClipArea, CanvasModifier)

void ClipArea::ApplyTo(InheritedState& inherited) const {
    const auto* rectangle = Get<Rectangle>();
    if (!IsEnabled() || !rectangle) return;
    const glm::mat3x2 toPixels = inherited.Canvas->ToPixels(Owner());
    const auto [min, max] = rectangle->LocalArea();
    const glm::vec2 center = toPixels * glm::vec3((min + max) / 2.0f, 1) + inherited.Offset;
    const glm::vec2 half = (max - min) / 2.0f;
    const glm::vec2 extent = glm::abs(toPixels[0]) * half.x + glm::abs(toPixels[1]) * half.y;
    inherited.Clip = inherited.Clip.Intersect({center - extent, center + extent});
}

} // namespace platform
