#pragma once

#include <glm/mat4x4.hpp>

#include "platform/drawing/Mesh.h"

namespace platform {

// Makes a low-poly model out of coloured shapes: one mesh, drawn in one call. No two faces share a corner, so
// each is lit as a whole. Shapes stand on the origin of the placement and rise along its y.
class MeshBuilder {
public:
    // Both hold for all shapes that follow.
    MeshBuilder& Place(const glm::mat4& placement);
    MeshBuilder& Paint(Colour colour);

    // Corners run clockwise, seen from the front.
    MeshBuilder& Triangle(glm::vec3 a, glm::vec3 b, glm::vec3 c);
    MeshBuilder& Quad(glm::vec3 a, glm::vec3 b, glm::vec3 c, glm::vec3 d);
    MeshBuilder& Box(glm::vec3 size);
    // A pillar, a cone where the upper radius is 0.
    MeshBuilder& Prism(int sides, float lowerRadius, float upperRadius, float height);
    MeshBuilder& Ball(float radius, int sides);                  // its centre is the origin
    MeshBuilder& Ring(float radius, float thickness, int sides); // upright, its centre is the origin

    void Build(Mesh& mesh) const;

private:
    glm::mat4 m_placement{1};
    bool m_isMirrored = false;
    Colour m_colour;
    std::vector<glm::vec3> m_positions;
    std::vector<glm::vec3> m_normals;
    std::vector<Colour> m_colours;
};

} // namespace platform
