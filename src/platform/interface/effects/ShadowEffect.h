#pragma once

#include "platform/interface/effects/MeshEffect.h"

#include <initializer_list>

namespace platform {

// Draws an offset copy of the graphic behind it, in one colour. The colour multiplies the picture.
class ShadowEffect : public MeshEffect {
    REFLECTED
public:
    const Color& effectColor() const { return m_color; }
    void SetEffectColor(const Color& color);
    const glm::vec2& effectDistance() const { return m_distance; }
    void SetEffectDistance(const glm::vec2& distance);

    void ModifyMesh(std::vector<MeshVertex>& vertices) const override;

protected:
    // Inserts a copy of all vertices for each offset, before the originals.
    void InsertCopies(std::vector<MeshVertex>& vertices, std::initializer_list<glm::vec2> offsets) const;

private:
    Color m_color{0, 0, 0, 0.5f};
    glm::vec2 m_distance{1, -1};
};

// Outlines a picture with four diagonally offset copies. For a text use its own `outline`, which follows the
// shapes of the glyphs at any width.
class OutlineEffect : public ShadowEffect {
    REFLECTED
public:
    void ModifyMesh(std::vector<MeshVertex>& vertices) const override;
};

} // namespace platform
