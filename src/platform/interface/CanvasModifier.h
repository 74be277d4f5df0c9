#pragma once

#include "platform/drawing/Colour.h"
#include "platform/objects/Component.h"

namespace platform {

class Canvas;
struct Material;

// What holds for an object of the interface and for everything below it.
struct Surroundings {
    const Canvas* On = nullptr;
    Colour Tint;                    // without opacity nothing is drawn or touched
    const Material* Look = nullptr; // of all that have no material of their own
    bool TakesTouches = false;
    // In pixels, off the place where the object stands; and where its edge stays when it sinks.
    glm::vec2 Shift{0};
    glm::vec2 EdgeShift{0};
};

// A component that has a say in how its object and everything below it are drawn and touched.
class CanvasModifier : public Component {
    REFLECTED
public:
    virtual void Surround(Surroundings& around) const = 0;
};

} // namespace platform
