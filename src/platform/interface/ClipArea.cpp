/*
 * Intersects the inherited clip with its rectangle's bounds, so a nested area can only narrow it.
 * Without a rectangle it changes nothing.
 */
#include "platform/interface/ClipArea.h"

#include "platform/interface/Rectangle.h"

namespace platform {

DESCRIBE(ClipArea, CanvasModifier)

void ClipArea::ApplyTo(InheritedState& inherited) const {
    const auto* rectangle = Get<Rectangle>();
    if (IsEnabled() && rectangle) inherited.Clip = inherited.Clip.Intersect(inherited.BoundsOf(*rectangle));
}

} // namespace platform
