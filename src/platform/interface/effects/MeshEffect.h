#pragma once

#include "platform/drawing/Color.h"
#include "platform/objects/Component.h"

#include <array>
#include <vector>

namespace platform {

// One corner of a graphic's triangle. Drawing uses x and y, the colour and the first two texture coordinates.
struct MeshVertex {
    glm::vec3 Position{0}; // in the graphic's local space, with the pivot at 0, 0
    glm::vec3 Normal{0, 0, -1};
    glm::vec4 Tangent{1, 0, 0, -1};
    Color Tint;
    std::array<glm::vec2, 4> Coordinates{};
    float Layer = 0;            // of the texture
    bool IsFontOutline = false; // an effect that recolours a text leaves these vertices alone
};

// Edits the triangles of the graphic on its object. The active and enabled effects of an object run in
// component order, and only when the graphic is rebuilt. The vertices have the graphic's colour, which an
// effect may replace. A CanvasGroup fades the result of all effects, and needs no rebuild.
class MeshEffect : public Component {
    REFLECTED
public:
    // `vertices` has three entries for each triangle, and is never empty.
    virtual void ModifyMesh(std::vector<MeshVertex>& vertices) const = 0;

protected:
    // Call this after changing a setting. Does nothing if the object has no graphic.
    void RequestRebuild() const;

    void OnPrepare() override { RequestRebuild(); }
    void OnEnable() override { RequestRebuild(); }
    void OnDisable() override { RequestRebuild(); }
};

} // namespace platform
