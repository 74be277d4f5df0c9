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
    glm::vec2 Coordinates{0}; // in the texture, v = 0 is the bottom row
    float Layer = 0;          // of the texture
    Color Tint;
    glm::vec2 SecondCoordinates{0}; // for materials that read them
};

// A part of the interface that was worked out once and is drawn every frame: four vertices a piece (bottom
// left, top left, top right, bottom right), all from one texture.
struct InterfaceQuads {
    std::vector<InterfaceVertex> Vertices;
    std::shared_ptr<const platform::Texture> Texture;
};

// What the interface shows, each part over those before it.
class InterfaceList {
public:
    void Clear();

    // From here on only what lies inside is seen: pixels, and inside the area before it.
    void PushClip(glm::vec2 low, glm::vec2 high);
    void PopClip();

    // `placement` takes the vertices to pixels, the bottom left corner being 0, 0. What stands still should
    // be snapped: its corners then fall on whole pixels, and pictures and letters stay sharp.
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
        float Layer;
        uint32_t Tint;
    };
    struct Batch {
        std::shared_ptr<const platform::Texture> Texture;
        const platform::Material* Material;
        Clip ClipRect;
        uint32_t QuadCount;
    };
    static constexpr Clip Unclipped{glm::ivec2(0), glm::ivec2(1 << 20)};

    std::vector<Vertex> m_vertices;
    std::vector<Batch> m_batches;
    std::vector<Clip> m_clips;
};

} // namespace platform
