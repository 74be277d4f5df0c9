#pragma once

#include "platform/drawing/InterfaceList.h"
#include "platform/interface/Canvas.h"

namespace platform {

// Gathers what the canvases show. While nothing has changed since the last frame the list of that frame
// stands.
class CanvasPainter {
public:
    const InterfaceList& Paint();

private:
    struct Part {
        const InterfaceQuads* Shape;
        const Material* Look;
        glm::mat3x2 Placement;
        Color Tint;
        bool operator==(const Part&) const = default;
    };

    void GatherParts();
    void AddParts(Graphic& graphic, const InheritedState& inherited);
    void AddPart(const InterfaceQuads& shape, const Material* look, glm::mat3x2 placement,
                 const glm::vec2& shift, const Color& tint);

    InterfaceList m_list;
    std::vector<Part> m_painted; // what the list shows
    std::vector<Part> m_parts;
    bool m_lacksPictures = false;
    bool m_hasChanged = false;
    bool m_hasMoved = false; // while the list was made
};

} // namespace platform
