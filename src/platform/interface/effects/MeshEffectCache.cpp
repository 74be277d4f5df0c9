/*
 * Splits a graphic's quads into triangles, passes them through the mesh effects on its object and
 * packs the result into quads again. The rectangle's corner is added on the way in and subtracted
 * on the way out, so effects work in local space while the stored quads stay relative to the
 * corner. Changes to the source quads or to an effect are not detected here and need a call to
 * Invalidate first.
 */
#include "platform/interface/effects/MeshEffectCache.h"

#include "platform/interface/Rectangle.h"
#include "platform/interface/effects/MeshEffect.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Object.h"

namespace platform {
namespace {

// All graphics share one list, so it soon stops growing.
struct ScratchTriangles {
    std::vector<MeshVertex> Vertices;
};

void SplitIntoTriangles(const InterfaceQuads& quads, const glm::vec2& corner, const Color& tint,
                        std::vector<MeshVertex>& triangles) {
    triangles.clear();
    for (std::size_t first = 0; first < quads.Vertices.size(); first += 4) {
        // Corners 0 to 3 become the triangles 0, 1, 2 and 0, 2, 3, so 4 vertices turn into 6.
        for (const std::size_t index : {0, 1, 2, 0, 2, 3}) {
            const InterfaceVertex& vertex = quads.Vertices[first + index];
            triangles.push_back({.Position = {corner + vertex.Position, 0},
                                 .Tint = vertex.Tint * tint,
                                 .Coordinates = {vertex.Coordinates, vertex.SecondCoordinates},
                                 .Layer = vertex.Layer,
                                 .IsFontOutline = first < quads.OutlineVertices});
        }
    }
}

// True for half of a rectangle whose sides are parallel to the axes.
bool IsAxisAligned(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c) {
    // Such a half has two corners with equal x and two with equal y. (0,0), (0,2), (3,2) passes,
    // while (0,0), (1,2), (3,2) fails because its x values all differ.
    return (a.x == b.x || b.x == c.x || c.x == a.x) && (a.y == b.y || b.y == c.y || c.y == a.y);
}

// The draw list takes only quads, so each triangle repeats its last vertex.
void StoreAsQuads(const std::vector<MeshVertex>& triangles, const glm::vec2& corner, InterfaceQuads& quads) {
    quads.Vertices.clear();
    // An incomplete triangle at the end is dropped: 7 vertices give two triangles.
    for (std::size_t first = 0; first + 3 <= triangles.size(); first += 3) {
        const MeshVertex* triangle = &triangles[first];
        // One slanted triangle clears the flag for the whole mesh.
        quads.CanSnap &= IsAxisAligned(triangle[0].Position, triangle[1].Position, triangle[2].Position);
        for (const std::size_t index : {0, 1, 2, 2}) {
            const MeshVertex& vertex = triangle[index];
            quads.Vertices.push_back({glm::vec2(vertex.Position) - corner, vertex.Coordinates[0],
                                      vertex.Layer, vertex.Tint, vertex.Coordinates[1]});
        }
    }
}

} // namespace

bool MeshEffectCache::Update(const InterfaceQuads& source, const Rectangle& rectangle, const Color& tint) {
    if (m_isValid && rectangle.Pivot() == m_pivot && tint == m_tint) return false;
    m_isValid = true;
    m_pivot = rectangle.Pivot();
    m_tint = tint;

    // The list is shared, so the result must be stored in m_quads before another graphic's update
    // overwrites it.
    std::vector<MeshVertex>& triangles = Engine::State<ScratchTriangles>().Vertices;
    const glm::vec2 corner = rectangle.LocalArea().Min;
    SplitIntoTriangles(source, corner, tint, triangles);
    for (const auto& component : rectangle.Owner().Components()) {
        // Tested before each effect, since an earlier one may have removed every triangle.
        if (!triangles.empty() && component->IsActiveAndEnabled() &&
            component->Class().IsA(MeshEffect::s_class))
            static_cast<const MeshEffect&>(*component).ModifyMesh(triangles);
    }
    m_quads.Texture = source.Texture;
    // Has to be reset from the source on each run, because StoreAsQuads can only clear it.
    m_quads.CanSnap = source.CanSnap;
    StoreAsQuads(triangles, corner, m_quads);
    return true;
}

} // namespace platform
