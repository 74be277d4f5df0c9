#pragma once

#include <span>

#include <glm/mat4x4.hpp>

#include "platform/drawing/Mesh.h"

namespace platform {

// Makes a low-poly model out of coloured shapes: one mesh, drawn in one call. No two faces share a corner, so
// each is lit as a whole. Shapes stand on the origin of the placement and rise along its y.
class MeshBuilder {
public:
    // Both hold for all shapes that follow.
    MeshBuilder& SetTransform(const glm::mat4& placement);
    MeshBuilder& SetColor(Color color);

    // Corners run clockwise, seen from the front.
    MeshBuilder& Triangle(glm::vec3 a, glm::vec3 b, glm::vec3 c);
    MeshBuilder& Quad(glm::vec3 a, glm::vec3 b, glm::vec3 c, glm::vec3 d);
    MeshBuilder& Box(glm::vec3 size);
    // What a lathe would turn: the profile's points are a radius and a height each, from below upwards. A
    // round one is lit as one smooth surface: facets would make a head look like a gem.
    MeshBuilder& Lathe(int sides, std::span<const glm::vec2> profile, bool isRound = false);
    // A pillar, a cone where the upper radius is 0.
    MeshBuilder& Prism(int sides, float lowerRadius, float upperRadius, float height);
    MeshBuilder& Ball(float radius, int sides);                  // its centre is the origin
    MeshBuilder& Ring(float radius, float thickness, int sides); // upright, its centre is the origin
    // Lies on the ground and changes towards its rim into another colour.
    MeshBuilder& Disc(int sides, float radius, Color rim);
    // A thin stick that leads through the points.
    MeshBuilder& Rod(std::span<const glm::vec3> points, float thickness);
    // Hilly ground: a height for each place `across` (x) in each row `along` (z), the nearest row first.
    // Every other row of faces has the second colour.
    MeshBuilder& HeightField(std::span<const float> across, std::span<const float> along,
                             std::span<const float> heights, Color second);
    // Mountains all around: a wall that is seen from inside, whose top follows the heights. Every other face
    // has the second colour.
    MeshBuilder& Ridge(float radius, float foot, std::span<const float> heights, Color second);

    void Build(Mesh& mesh) const;

private:
    void AddCorner(glm::vec3 place, glm::vec3 normal, Color color);

    glm::mat4 m_placement{1};
    bool m_isMirrored = false;
    Color m_color;
    std::vector<glm::vec3> m_positions;
    std::vector<glm::vec3> m_normals;
    std::vector<Color> m_colors;
};

} // namespace platform
