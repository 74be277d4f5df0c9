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

// An axis-aligned bounding box, given by its centre and its half extents.
struct Bounds {
    glm::vec3 Center{0};
    glm::vec3 Extents{0};

    static Bounds FromPoints(std::span<const glm::vec3> points);
    // For a mesh that is never culled.
    static Bounds Infinite() { return {{0, 0, 0}, glm::vec3(std::numeric_limits<float>::max())}; }
};

// A triangle mesh in game space. Front faces wind clockwise. A mesh is plain data and needs no OpenGL
// context: the renderer keeps the GPU buffers and uploads the arrays that have changed. Setting an array of
// the same length again does not allocate.
class Mesh {
public:
    // Also recomputes the bounds, unless `SetBounds` was called.
    void SetPositions(std::span<const glm::vec3> positions);
    // Each of these arrays is either empty or has one entry per position.
    void SetNormals(std::span<const glm::vec3> normals); // empty: fully lit from every side
    void SetColors(std::span<const Color> colors);       // empty: white
    void SetTextureCoordinates(std::span<const glm::vec2> coordinates,
                               int channel = 0); // v = 0 is the bottom row
    void SetTriangles(std::span<const uint32_t> indices);
    void SetBounds(const Bounds& bounds);
    // Appends two vertices and a triangle without area.
    void AddInvisibleLine(const glm::vec3& from, const glm::vec3& to);

    std::span<const glm::vec3> Positions() const { return m_positions; }
    std::span<const glm::vec3> Normals() const { return m_normals; }
    std::span<const uint32_t> Colors() const { return m_colors; } // packed, red first in memory
    std::span<const glm::vec2> TextureCoordinates(int channel = 0) const { return m_coordinates.at(channel); }
    std::span<const uint32_t> Triangles() const { return m_triangles; }
    const Bounds& BoundingBox() const { return m_bounds; }

private:
    friend class GpuMesh;
    enum Array { Position, Normal, Tint, FirstChannel, SecondChannel, Index, ArrayCount };

    ResourceId m_id;
    std::array<uint32_t, ArrayCount> m_versions{}; // incremented whenever the array is set
    std::vector<glm::vec3> m_positions;
    std::vector<glm::vec3> m_normals;
    std::vector<uint32_t> m_colors;
    std::array<std::vector<glm::vec2>, 2> m_coordinates;
    std::vector<uint32_t> m_triangles;
    Bounds m_bounds;
    bool m_hasCustomBounds = false;
};

} // namespace platform
