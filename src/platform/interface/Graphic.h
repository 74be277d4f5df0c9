#pragma once

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/Material.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/objects/Component.h"

namespace platform {

// The base class of everything that is drawn on a canvas, within its object's rectangle. The public fields
// can be changed at any time. The quads are rebuilt only when a value has really changed.
class Graphic : public Component {
    REFLECTED
public:
    Color color;
    // If true, touches hit this graphic and do not reach the graphics behind it.
    bool takesTouches = true;
    std::shared_ptr<const Material> material; // null: the inherited or default material

    // Returns the quads, relative to the rectangle's bottom left corner. Sets `hasChanged` if they differ
    // from those of the last call.
    virtual const InterfaceQuads& Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) = 0;
    // True if the last quads were empty only because a worker has not rasterised the picture yet.
    virtual bool IsWaitingForPicture() const { return false; }
    // The colour that the vertex colours are multiplied by.
    virtual Color Tint() const { return color; }
    virtual Picture::Edge BottomEdge() const { return {}; }
};

} // namespace platform
