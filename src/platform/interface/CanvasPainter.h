#pragma once

#include "platform/drawing/InterfaceList.h"
#include "platform/interface/Canvas.h"

namespace platform {

// Builds the draw list for all canvases. It reuses the last frame's list if nothing has changed.
class CanvasPainter {
public:
    const InterfaceList& Paint();
    // Makes the next Paint() rasterise the pictures and glyphs of a hidden tree, so that the frame that first
    // shows it need not wait for them.
    static void PrepareSubtree(Object& root);

private:
    struct Part {
        const InterfaceQuads* Quads;
        const platform::Material* Material;
        glm::mat3x2 Placement;
        Color Tint;
        Area Clip;
        bool operator==(const Part&) const = default;
    };

    void PrepareRequestedTrees();
    void GatherParts();
    void AddParts(Graphic& graphic, const InheritedState& inherited);
    void AddPart(const InterfaceQuads& quads, const Material* material, glm::mat3x2 placement,
                 const glm::vec2& offset, const Color& tint, const Area& clip);
    void SetClip(const Area& clip);

    InterfaceList m_list;
    std::vector<Part> m_painted; // the parts in `m_list`
    std::vector<Part> m_parts;
    Area m_clip = Area::Everywhere(); // of the last part that was added to the list
    bool m_isWaitingForPictures = false;
    bool m_hasChanged = false;
    bool m_hasMoved = false; // whether a part was moving when the list was built
};

} // namespace platform
