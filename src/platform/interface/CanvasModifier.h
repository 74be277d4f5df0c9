#pragma once

#include "platform/drawing/Color.h"
#include "platform/objects/Component.h"

namespace platform {

class Canvas;
struct Material;

// What holds for an object of the interface and for everything below it.
struct InheritedState {
    const platform::Canvas* Canvas = nullptr;
    Color Tint;                                   // without opacity nothing is drawn or touched
    const platform::Material* Material = nullptr; // of all that have no material of their own
    bool TakesTouches = false;
    // In pixels, off the place where the object stands; and where its edge stays when it sinks.
    glm::vec2 Offset{0};
    glm::vec2 EdgeOffset{0};
};

// A component that has a say in how its object and everything below it are drawn and touched.
class CanvasModifier : public Component {
    REFLECTED
public:
    virtual void ApplyTo(InheritedState& inherited) const = 0;
};

} // namespace platform
