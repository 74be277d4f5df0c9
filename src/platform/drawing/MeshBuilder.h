#pragma once

#include <span>

#include <glm/mat4x4.hpp>

#include "platform/drawing/Mesh.h"

namespace platform {

// Builds one low-poly mesh from coloured shapes, so that a model takes a single draw call. Faces share no
// vertices, which gives flat shading. Shapes start at the origin of the transform and extend along +y.
class MeshBuilder {
public:
    // Both settings apply to all shapes that are added afterwards.
    MeshBuilder& SetTransform(const glm::mat4& transform);
    MeshBuilder& SetColor(Color color);

    // The vertices are in clockwise order, seen from the front.
    MeshBuilder& Triangle(glm::vec3 a, glm::vec3 b, glm::vec3 c);
    MeshBuilder& Quad(glm::vec3 a, glm::vec3 b, glm::vec3 c, glm::vec3 d);
    MeshBuilder& Box(glm::vec3 size);
    // A surface of revolution. Each profile point is a radius and a height, from bottom to top. `isRound`
    // selects smooth normals, because facets would make a head look like a gem.
    MeshBuilder& Lathe(int sides, std::span<const glm::vec2> profile, bool isRound = false);
    // Becomes a cone when the upper radius is 0.
    MeshBuilder& Prism(int sides, float lowerRadius, float upperRadius, float height);
    MeshBuilder& Ball(float radius, int sides);                  // centred on the origin
    MeshBuilder& Ring(float radius, float thickness, int sides); // upright, centred on the origin
    // A horizontal disc that fades from the current colour at its centre to `rim` at its edge.
    MeshBuilder& Disc(int sides, float radius, Color rim);
    // A thin rod through the points.
    MeshBuilder& Rod(std::span<const glm::vec3> points, float thickness);
    // Hilly ground. `heights` has one value for each x in `across` and each z in `along`, row by row, the
    // nearest row first. Every other row of faces uses the second colour.
    MeshBuilder& HeightField(std::span<const float> across, std::span<const float> along,
                             std::span<const float> heights, Color second);
    // A ring of mountains: a circular wall that faces inwards and whose top follows `heights`. Every other
    // face uses the second colour.
    MeshBuilder& Ridge(float radius, float foot, std::span<const float> heights, Color second);

    void Build(Mesh& mesh) const;

private:
    void AddVertex(glm::vec3 position, glm::vec3 normal, Color color);
    uint32_t FindOrAddVertex(glm::vec3 position, glm::vec3 normal, Color color);

    glm::mat4 m_transform{1};
    bool m_isMirrored = false;
    Color m_color;
    std::vector<glm::vec3> m_positions;
    std::vector<glm::vec3> m_normals;
    std::vector<Color> m_colors;
};

} // namespace platform
