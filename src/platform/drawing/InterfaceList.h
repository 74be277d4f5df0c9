#pragma once

#include <memory>
#include <vector>

#include <glm/mat3x2.hpp>
#include <glm/vec2.hpp>

#include "platform/drawing/Color.h"

namespace platform {

class Texture;
struct Material;

struct InterfaceVertex {
    glm::vec2 Position{0};
    glm::vec2 Coordinates{0}; // texture coordinates; v = 0 is the bottom row
    float Layer = 0;          // of the texture; the same for the four vertices of a quad
    Color Tint;
    glm::vec2 SecondCoordinates{0}; // only some materials read these
};

// Cached geometry that is built once and drawn every frame. Each quad has four vertices (bottom left, top
// left, top right, bottom right), and all quads use one texture.
struct InterfaceQuads {
    std::vector<InterfaceVertex> Vertices;
    std::shared_ptr<const platform::Texture> Texture;
    std::size_t OutlineVertices = 0; // the number of leading vertices that draw the outline of a text
    bool CanSnap = true;             // false if moving the corners to whole pixels would distort the quads
};

// The draw list of the interface. Quads that are added later are drawn on top of earlier ones.
class InterfaceList {
public:
    void Clear();

    // Clips the following quads to this rectangle, in pixels. Nested clip rectangles intersect.
    void PushClip(glm::vec2 min, glm::vec2 max);
    void PopClip();

    // `placement` transforms the vertices to pixels, with 0, 0 at the bottom left. Snap elements that are not
    // moving: their corners then fall on whole pixels, which keeps pictures and glyphs sharp.
    void Add(const InterfaceQuads& quads, const glm::mat3x2& placement, Color tint = {},
             bool isSnapped = true, const Material* material = nullptr);

private:
    friend class InterfacePainter;
    struct Clip {
        glm::ivec2 Min, Max;
        bool operator==(const Clip&) const = default;
    };
    struct Vertex {
        glm::vec2 Position, Coordinates, SecondCoordinates;
        uint32_t Tint;
    };
    struct Batch {
        std::shared_ptr<const platform::Texture> Texture;
        int Layer;
        const platform::Material* Material;
        Clip ClipRect;
        uint32_t QuadCount;
    };
    static constexpr Clip Unclipped{glm::ivec2(0), glm::ivec2(1 << 20)};

    void AddToBatches(const InterfaceQuads& quads, const Material* material, const Clip& clip);

    std::vector<Vertex> m_vertices;
    std::vector<Batch> m_batches;
    std::vector<Clip> m_clips;
};

} // namespace platform
