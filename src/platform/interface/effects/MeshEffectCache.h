#pragma once

#include "platform/drawing/InterfaceList.h"

namespace platform {

class Rectangle;

// Holds a graphic's quads as its mesh effects left them, until one of their inputs changes.
class MeshEffectCache {
public:
    void Invalidate() { m_isValid = false; }
    // Runs the effects of the rectangle's object on `source` if the cache is out of date, and returns whether
    // it did. `tint` is multiplied into the vertices first.
    bool Update(const InterfaceQuads& source, const Rectangle& rectangle, const Color& tint);
    const InterfaceQuads& Quads() const { return m_quads; }

private:
    InterfaceQuads m_quads;
    glm::vec2 m_pivot{0};
    Color m_tint;
    bool m_isValid = false;
};

} // namespace platform
