#pragma once

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/Material.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/objects/Component.h"

namespace platform {

// Something to be seen on a canvas, within its object's rectangle. The members with small names are those
// that layout files and bindings write, here as in all of the interface. They may be changed at any time; the
// shape is worked out again only when one of them has another value.
class Graphic : public Component {
    REFLECTED
public:
    Color color;
    // Whether a touch stops here; what stands behind gets none then.
    bool takesTouches = true;
    std::shared_ptr<const Material> material; // none: the plain look

    // From the bottom left corner of the rectangle. Tells when it is not what it was the last time.
    virtual const InterfaceQuads& Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) = 0;
    // The last shape is empty only because a worker has not drawn its picture yet.
    virtual bool IsWaitingForPicture() const { return false; }
    // What the shape's own colours are multiplied by.
    virtual Color Tint() const { return color; }
    virtual Picture::Edge BottomEdge() const { return {}; }
};

} // namespace platform
