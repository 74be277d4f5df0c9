#pragma once

#include "platform/drawing/Color.h"
#include "platform/interface/Area.h"
#include "platform/objects/Component.h"

namespace platform {

class Canvas;
class Rectangle;
struct Material;

// The drawing state that an object of the interface passes on to its descendants.
struct InheritedState {
    const platform::Canvas* Canvas = nullptr;
    Color Tint;                                   // at alpha 0, nothing is drawn or touched
    const platform::Material* Material = nullptr; // for graphics without their own material
    // Drawing offsets in pixels. A pressed button moves by `Offset`, while its bottom edge keeps the parent's
    // offset, `EdgeOffset`.
    glm::vec2 Offset{0};
    glm::vec2 EdgeOffset{0};
    // In pixels. What lies outside is neither drawn nor touched.
    Area Clip = Area::Everywhere();

    // Returns the bounds in pixels.
    Area BoundsOf(const Rectangle& rectangle) const;
};

// A component that changes how its object and all descendants are drawn, or when they take input.
class CanvasModifier : public Component {
    REFLECTED
public:
    virtual void ApplyTo(InheritedState&) const {}
    // While this is false, the object and its descendants take no input. They still cover what lies behind.
    virtual bool AllowsInput() const { return true; }

    // True if all enabled modifiers of the object and its ancestors allow it. Every touch and key asks this
    // when it arrives, so nobody has to switch the input of a page on and off.
    static bool TakesInput(const Object& object);
};

} // namespace platform
