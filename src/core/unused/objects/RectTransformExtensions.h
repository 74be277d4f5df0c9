#pragma once

#include "core/Platform.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace Zephrun {

// Helpers for the rectangles of interface elements.
class RectTransformExtensions {
public:
    // Replaces the list's contents. A child that has no Rectangle adds a null entry.
    static void GetImmediateChildren(const Rectangle& rectangle, std::vector<Rectangle*>& children) {
        children.clear();
        for (const auto& child : rectangle.Owner().Children()) children.push_back(child->Get<Rectangle>());
    }
    // Stretches the rectangle to fill its parent.
    static void ResetToFullscreen(Rectangle& rectangle) { rectangle.SetRect({.Pivot = rectangle.Pivot()}); }
};

} // namespace Zephrun
