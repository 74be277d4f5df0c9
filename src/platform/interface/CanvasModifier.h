#pragma once

#include "platform/drawing/Color.h"
#include "platform/interface/Area.h"
#include "platform/objects/Component.h"

namespace platform {

class Canvas;
struct Material;

// The drawing and input state that an object of the interface passes on to its descendants.
struct InheritedState {
    const platform::Canvas* Canvas = nullptr;
    Color Tint;                                   // at alpha 0, nothing is drawn or touched
    const platform::Material* Material = nullptr; // for graphics without their own material
    bool TakesTouches = false;
    // Drawing offsets in pixels. A pressed button moves by `Offset`, while its bottom edge keeps the parent's
    // offset, `EdgeOffset`.
    glm::vec2 Offset{0};
    glm::vec2 EdgeOffset{0};
    // In pixels. What lies outside is neither drawn nor touched.
    Area Clip = Area::Everywhere();
};

// A component that changes how its object and all descendants are drawn and touched.
class CanvasModifier : public Component {
    REFLECTED
public:
    virtual void ApplyTo(InheritedState& inherited) const = 0;
};

} // namespace platform
