#pragma once

#include "core/Platform.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace Zephrun {

class RectTransformExtensions {
public:
    // In place of what the list holds; none for a child that is no element of the interface.
    static void GetImmediateChildren(const Rectangle& rectangle, std::vector<Rectangle*>& children) {
        children.clear();
        for (const auto& child : rectangle.Owner().Children()) children.push_back(child->Get<Rectangle>());
    }
    // Fills its parent.
    static void ResetToFullscreen(Rectangle& rectangle) { rectangle.SetRect({.Pivot = rectangle.Pivot()}); }
};

} // namespace Zephrun
