#include "platform/drawing/MeshBuilder.h"

#include <numbers>
#include <numeric>

namespace platform {
namespace {

// A point on a level circle; `part` of 1 is the whole way around, clockwise from above.
glm::vec3 OnCircle(float part, float radius, float height) {
    const float angle = part * 2 * std::numbers::pi_v<float>;
    return {std::sin(angle) * radius, height, std::cos(angle) * radius};
}

} // namespace

MeshBuilder& MeshBuilder::Place(const glm::mat4& placement) {
    m_placement = placement;
    m_isMirrored = glm::determinant(glm::mat3(placement)) < 0;
    return *this;
}

MeshBuilder& MeshBuilder::Paint(Colour colour) {
    m_colour = colour;
    return *this;
}

MeshBuilder& MeshBuilder::Triangle(glm::vec3 a, glm::vec3 b, glm::vec3 c) {
    if (m_isMirrored) std::swap(b, c);
    const glm::vec3 corners[] = {glm::vec3(m_placement * glm::vec4(a, 1)),
                                 glm::vec3(m_placement * glm::vec4(b, 1)),
                                 glm::vec3(m_placement * glm::vec4(c, 1))};
    const glm::vec3 across = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
    const float area = glm::length(across);
    if (area <= 0) return *this; // the tip of a cone
    m_positions.insert(m_positions.end(), std::begin(corners), std::end(corners));
    m_normals.insert(m_normals.end(), 3, across / area);
    m_colours.insert(m_colours.end(), 3, m_colour);
    return *this;
}

MeshBuilder& MeshBuilder::Quad(glm::vec3 a, glm::vec3 b, glm::vec3 c, glm::vec3 d) {
    return Triangle(a, b, c).Triangle(a, c, d);
}

MeshBuilder& MeshBuilder::Box(glm::vec3 size) {
    const float x = size.x / 2, y = size.y, z = size.z / 2;
    Quad({-x, 0, -z}, {-x, y, -z}, {x, y, -z}, {x, 0, -z});
    Quad({x, 0, z}, {x, y, z}, {-x, y, z}, {-x, 0, z});
    Quad({-x, 0, z}, {-x, y, z}, {-x, y, -z}, {-x, 0, -z});
    Quad({x, 0, -z}, {x, y, -z}, {x, y, z}, {x, 0, z});
    Quad({-x, y, -z}, {-x, y, z}, {x, y, z}, {x, y, -z});
    return Quad({-x, 0, z}, {-x, 0, -z}, {x, 0, -z}, {x, 0, z});
}

MeshBuilder& MeshBuilder::Prism(int sides, float lowerRadius, float upperRadius, float height) {
    for (int i = 0; i < sides; ++i) {
        const float from = float(i) / sides, to = float(i + 1) / sides;
        const glm::vec3 a = OnCircle(from, lowerRadius, 0), b = OnCircle(from, upperRadius, height);
        const glm::vec3 c = OnCircle(to, upperRadius, height), d = OnCircle(to, lowerRadius, 0);
        Quad(d, c, b, a);
        Triangle({0, height, 0}, b, c);
        Triangle({0, 0, 0}, d, a);
    }
    return *this;
}

MeshBuilder& MeshBuilder::Ball(float radius, int sides) {
    const size_t first = m_positions.size();
    const int levels = std::max(sides / 2, 2);
    const auto at = [&](int side, int level) {
        const float rise = (float(level) / levels - 0.5f) * std::numbers::pi_v<float>;
        return OnCircle(float(side) / sides, std::cos(rise) * radius, std::sin(rise) * radius);
    };
    for (int level = 0; level < levels; ++level) {
        for (int side = 0; side < sides; ++side) {
            Quad(at(side + 1, level), at(side + 1, level + 1), at(side, level + 1), at(side, level));
        }
    }
    // Lit as one round surface: facets would make a head look like a gem.
    const glm::mat4 toBall = glm::inverse(m_placement);
    const glm::mat3 toWorld = glm::transpose(glm::mat3(toBall));
    for (size_t i = first; i < m_positions.size(); ++i) {
        m_normals[i] = glm::normalize(toWorld * glm::vec3(toBall * glm::vec4(m_positions[i], 1)));
    }
    return *this;
}

MeshBuilder& MeshBuilder::Ring(float radius, float thickness, int sides) {
    constexpr int profile = 6;
    const auto at = [&](int side, int part) {
        const glm::vec3 tube = OnCircle(float(part) / profile, thickness / 2, 0);
        const glm::vec3 around = OnCircle(float(side) / sides, radius + tube.x, 0);
        return glm::vec3(around.x, around.z, tube.z);
    };
    for (int side = 0; side < sides; ++side) {
        for (int part = 0; part < profile; ++part) {
            Quad(at(side, part), at(side + 1, part), at(side + 1, part + 1), at(side, part + 1));
        }
    }
    return *this;
}

void MeshBuilder::Build(Mesh& mesh) const {
    std::vector<uint32_t> triangles(m_positions.size());
    std::iota(triangles.begin(), triangles.end(), 0u);
    mesh.SetPositions(m_positions);
    mesh.SetNormals(m_normals);
    mesh.SetColours(m_colours);
    mesh.SetTriangles(triangles);
}

} // namespace platform
