#pragma once

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/interface/InterfaceMaterial.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/effects/MeshEffectCache.h"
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
    std::shared_ptr<InterfaceMaterial> material; // null: the inherited or default material

    // Returns the quads, relative to the rectangle's bottom left corner. Sets `hasChanged` if they differ
    // from those of the last call.
    virtual const InterfaceQuads& Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) = 0;
    // True if the last quads were empty only because a worker has not rasterised the picture yet.
    virtual bool IsWaitingForPicture() const { return false; }
    // The colour that the vertex colours are multiplied by.
    virtual Color Tint() const { return color; }
    virtual Picture::Edge BottomEdge() const { return {}; }
    // What touches hit, in the object's local space: the rectangle and the edge below it.
    Area TouchArea(const Rectangle& rectangle) const {
        Area area = rectangle.LocalArea();
        area.Min.y -= BottomEdge().Depth;
        return area;
    }

    // What is drawn: Quads() and Tint() after the object's mesh effects.
    const InterfaceQuads& FinalQuads(const Rectangle& rectangle, float pixelsPerUnit, bool& hasChanged) {
        return m_effects ? QuadsWithEffects(rectangle, pixelsPerUnit, hasChanged)
                         : Quads(rectangle.Size(), pixelsPerUnit, hasChanged);
    }
    Color FinalTint() const { return m_effects ? Color() : Tint(); }
    // Makes the mesh effects run again before the graphic is next drawn.
    void RequestRebuild();

protected:
    void OnCreate() override;

private:
    const InterfaceQuads& QuadsWithEffects(const Rectangle& rectangle, float pixelsPerUnit, bool& hasChanged);

    std::unique_ptr<MeshEffectCache> m_effects; // null if the object has never had an effect
};

} // namespace platform
