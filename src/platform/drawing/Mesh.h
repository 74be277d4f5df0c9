#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <span>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "platform/drawing/Color.h"
#include "platform/drawing/ResourceId.h"

namespace platform {

// A box around a mesh, given by its centre and half its sides.
struct Bounds {
    glm::vec3 Center{0};
    glm::vec3 Extents{0};

    static Bounds FromPoints(std::span<const glm::vec3> points);
    // For a mesh that is never culled.
    static Bounds Infinite() { return {{0, 0, 0}, glm::vec3(std::numeric_limits<float>::max())}; }
};

// Triangles in game space; seen from its front a triangle runs clockwise. Plain data that needs no drawing
// context: the renderer keeps the driver's copy and renews the arrays that were set since. Setting an array
// of the same length again allocates nothing.
class Mesh {
public:
    // Measures the bounds too, unless they were set by hand.
    void SetPositions(std::span<const glm::vec3> positions);
    // Each of these has one entry a position, or none.
    void SetNormals(std::span<const glm::vec3> normals); // none: lit from every side
    void SetColors(std::span<const Color> colors);       // none: white
    void SetTextureCoordinates(std::span<const glm::vec2> coordinates,
                               int channel = 0); // v = 0 is the bottom row
    void SetTriangles(std::span<const uint32_t> indices);
    void SetBounds(const Bounds& bounds);

    std::span<const glm::vec3> Positions() const { return m_positions; }
    std::span<const glm::vec3> Normals() const { return m_normals; }
    std::span<const uint32_t> Colors() const { return m_colors; } // red first in memory
    std::span<const glm::vec2> TextureCoordinates(int channel = 0) const { return m_coordinates.at(channel); }
    std::span<const uint32_t> Triangles() const { return m_triangles; }
    const Bounds& BoundingBox() const { return m_bounds; }

private:
    friend class MeshCopy;
    enum Array { Place, Normal, Tint, FirstChannel, SecondChannel, Index, ArrayCount };

    ResourceId m_id;
    std::array<uint32_t, ArrayCount> m_versions{}; // counts how often each array was set
    std::vector<glm::vec3> m_positions;
    std::vector<glm::vec3> m_normals;
    std::vector<uint32_t> m_colors;
    std::array<std::vector<glm::vec2>, 2> m_coordinates;
    std::vector<uint32_t> m_triangles;
    Bounds m_bounds;
    bool m_boundsGiven = false;
};

} // namespace platform
