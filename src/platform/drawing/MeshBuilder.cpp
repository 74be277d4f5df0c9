/*
 * Builds simple shapes as separate triangles and merges their equal vertices at the end. The
 * shapes pass through Triangle, which applies the current transform, computes a flat normal and
 * uses the current colour, so SetTransform and SetColor must come before the shapes they affect.
 * Lathe and Disc then overwrite normals or colours of the vertices just added, which relies on
 * Triangle appending them at the end. Build shares vertices in a second, temporary builder and
 * copies the result into a mesh.
 */
#include "platform/drawing/MeshBuilder.h"

#include <numbers>

namespace platform {
namespace {

// Returns a point on a horizontal circle. A `fraction` of 1 is a full turn, clockwise from above.
glm::vec3 OnCircle(float fraction, float radius, float height) {
    // A fraction of 0 lies on +z, and 0.25 lies on +x, because the sine is then 1 and the cosine
    // 0.
    const float angle = fraction * 2 * std::numbers::pi_v<float>;
    return {std::sin(angle) * radius, height, std::cos(angle) * radius};
}

// Returns the normal at each point of a lathe's profile: the average of the adjacent faces.
std::vector<glm::vec2> ProfileNormals(std::span<const glm::vec2> profile) {
    std::vector<glm::vec2> normals(profile.size(), glm::vec2(0));
    for (size_t i = 1; i < profile.size(); ++i) {
        // Neighbouring points must differ, since a zero vector has no direction to normalise.
        const glm::vec2 along = glm::normalize(profile[i] - profile[i - 1]);
        // This turns the direction to its right: a profile that runs upwards, (0, 1), gets the
        // outward normal (1, 0). The sums are not of unit length; Lathe normalises them.
        normals[i - 1] += glm::vec2(along.y, -along.x);
        normals[i] += glm::vec2(along.y, -along.x);
    }
    // On the axis a face meets its mirror image, so the normal is vertical.
    for (size_t i = 0; i < profile.size(); ++i) {
        if (profile[i].x < 1e-4f) normals[i].x = 0;
    }
    return normals;
}

} // namespace

MeshBuilder& MeshBuilder::SetTransform(const glm::mat4& transform) {
    m_transform = transform;
    // A negative determinant means that the transform mirrors the shape, which reverses its
    // winding. Triangle swaps two corners to restore it.
    m_isMirrored = glm::determinant(glm::mat3(transform)) < 0;
    return *this;
}

MeshBuilder& MeshBuilder::SetColor(Color color) {
    m_color = color;
    return *this;
}

// The three arrays run in parallel, so each vertex must add one entry to each of them.
void MeshBuilder::AddVertex(glm::vec3 position, glm::vec3 normal, Color color) {
    m_positions.push_back(position);
    m_normals.push_back(normal);
    m_colors.push_back(color);
}

// The software driver transforms vertices on the main thread, so triangles share them where they can.
// Neighbouring triangles are added one after the other, so only the latest vertices are searched.
uint32_t MeshBuilder::FindOrAddVertex(glm::vec3 position, glm::vec3 normal, Color color) {
    constexpr uint32_t searched = 32;
    constexpr float sameDirection = 0.99999f; // the two halves of a quad have slightly different normals
    const auto count = static_cast<uint32_t>(m_positions.size());
    // Taking the minimum keeps the unsigned subtraction from wrapping: with 10 vertices the search
    // starts at 0, with 100 at 68.
    for (uint32_t i = count - std::min(count, searched); i < count; ++i) {
        // Position and colour must match exactly, and the unit normals may differ by about a
        // quarter of a degree. Hard edges therefore keep separate vertices.
        if (m_positions[i] == position && m_colors[i] == color &&
            glm::dot(m_normals[i], normal) > sameDirection)
            return i;
    }
    AddVertex(position, normal, color);
    return count;
}

MeshBuilder& MeshBuilder::Triangle(glm::vec3 a, glm::vec3 b, glm::vec3 c) {
    if (m_isMirrored) std::swap(b, c);
    const glm::vec3 corners[] = {glm::vec3(m_transform * glm::vec4(a, 1)),
                                 glm::vec3(m_transform * glm::vec4(b, 1)),
                                 glm::vec3(m_transform * glm::vec4(c, 1))};
    // The cross product is perpendicular to the transformed face and as long as twice its area.
    // Its length thus serves both for the zero test and for scaling the normal to unit length.
    const glm::vec3 across = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
    const float area = glm::length(across);
    if (area <= 0) return *this; // degenerate, as at the tip of a cone
    for (const glm::vec3& corner : corners) AddVertex(corner, across / area, m_color);
    return *this;
}

// The corners go clockwise around the front. The quad is split along the diagonal from `a` to `c`.
MeshBuilder& MeshBuilder::Quad(glm::vec3 a, glm::vec3 b, glm::vec3 c, glm::vec3 d) {
    return Triangle(a, b, c).Triangle(a, c, d);
}

// The box stands on y = 0 and is centred in x and z: a size of (2, 3, 4) spans -1 to 1, 0 to 3 and
// -2 to 2.
MeshBuilder& MeshBuilder::Box(glm::vec3 size) {
    const float x = size.x / 2, y = size.y, z = size.z / 2;
    Quad({-x, 0, -z}, {-x, y, -z}, {x, y, -z}, {x, 0, -z});
    Quad({x, 0, z}, {x, y, z}, {-x, y, z}, {-x, 0, z});
    Quad({-x, 0, z}, {-x, y, z}, {-x, y, -z}, {-x, 0, -z});
    Quad({x, 0, -z}, {x, y, -z}, {x, y, z}, {x, 0, z});
    Quad({-x, y, -z}, {-x, y, z}, {x, y, z}, {x, y, -z});
    return Quad({-x, 0, z}, {-x, 0, -z}, {x, 0, -z}, {x, 0, z});
}

// Turns a profile around the vertical axis, with x as the radius and y as the height. The profile
// must run from bottom to top for its faces to point outwards.
MeshBuilder& MeshBuilder::Lathe(int sides, std::span<const glm::vec2> profile, bool isRound) {
    struct Corner {
        float Fraction;
        size_t Point;
    };
    const std::vector<glm::vec2> normals = isRound ? ProfileNormals(profile) : std::vector<glm::vec2>();
    // The inverse transpose keeps normals perpendicular to the surface even if the transform
    // scales the axes differently.
    const glm::mat3 normalMatrix = glm::transpose(glm::inverse(glm::mat3(m_transform)));
    const auto on = [](Corner corner, std::span<const glm::vec2> points) {
        return OnCircle(corner.Fraction, points[corner.Point].x, points[corner.Point].y);
    };
    const auto add = [&](Corner a, Corner b, Corner c) {
        const size_t first = m_positions.size();
        Triangle(on(a, profile), on(b, profile), on(c, profile));
        // Triangle adds nothing for a triangle without area, so there may be no normals to
        // replace.
        if (!isRound || m_positions.size() == first) return;
        // Triangle has stored the corners in swapped order, and the normals must follow the same
        // order.
        if (m_isMirrored) std::swap(b, c);
        size_t vertex = first;
        for (const Corner corner : {a, b, c})
            m_normals[vertex++] = glm::normalize(normalMatrix * on(corner, normals));
    };
    for (size_t point = 1; point < profile.size(); ++point) {
        for (int side = 0; side < sides; ++side) {
            const float from = float(side) / sides, to = float(side + 1) / sides;
            add({to, point - 1}, {to, point}, {from, point});
            add({to, point - 1}, {from, point}, {from, point - 1});
        }
    }
    return *this;
}

MeshBuilder& MeshBuilder::Prism(int sides, float lowerRadius, float upperRadius, float height) {
    // The profile starts and ends on the axis, which closes the shape with a lower and an upper
    // cap. An upper radius of 0 gives a cone, whose empty cap triangles are dropped.
    const glm::vec2 profile[] = {{0, 0}, {lowerRadius, 0}, {upperRadius, height}, {0, height}};
    return Lathe(sides, profile);
}

MeshBuilder& MeshBuilder::Ball(float radius, int sides) {
    // Eight sides give four bands and five points, at -90, -45, 0, 45 and 90 degrees. There are at
    // least two bands.
    std::vector<glm::vec2> profile(std::max(sides / 2, 2) + 1);
    for (size_t i = 0; i < profile.size(); ++i) {
        const float rise = (float(i) / float(profile.size() - 1) - 0.5f) * std::numbers::pi_v<float>;
        profile[i] = glm::vec2(std::cos(rise), std::sin(rise)) * radius;
    }
    // The cosine of a rounded quarter turn is not exactly 0. Setting the poles onto the axis makes
    // their surplus triangles truly empty.
    profile.front().x = profile.back().x = 0;
    return Lathe(sides, profile, true);
}

// The ring stands upright in the xy plane around the z axis. `radius` reaches the centre line of a
// six-sided tube, and `thickness` is the tube's depth along z.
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

MeshBuilder& MeshBuilder::Disc(int sides, float radius, Color rim) {
    for (int side = 0; side < sides; ++side) {
        Triangle({0, 0, 0}, OnCircle(float(side) / sides, radius, 0),
                 OnCircle(float(side + 1) / sides, radius, 0));
        // Triangle stores the centre first, and mirroring swaps only the two outer corners. The
        // last two colours thus belong to the rim, and the centre keeps the current colour.
        std::fill(m_colors.end() - 2, m_colors.end(), rim);
    }
    return *this;
}

// Each pair of neighbouring points, which must differ, gets its own square bar with open ends.
MeshBuilder& MeshBuilder::Rod(std::span<const glm::vec3> points, float thickness) {
    for (size_t i = 1; i < points.size(); ++i) {
        const glm::vec3 from = points[i - 1], along = points[i] - from;
        // The helper axis must not be parallel to the segment, or the cross product would vanish.
        // Steep segments therefore use the x axis.
        const glm::vec3 aside =
            std::abs(along.y) > 0.9f * glm::length(along) ? glm::vec3(1, 0, 0) : glm::vec3(0, 1, 0);
        const glm::vec3 x = glm::normalize(glm::cross(aside, along)) * thickness / 2.0f;
        const glm::vec3 y = glm::normalize(glm::cross(along, x)) * thickness / 2.0f;
        // The first corner is repeated at the end, so that `side + 1` is valid for the last side.
        const glm::vec3 around[] = {x + y, x - y, -x - y, y - x, x + y};
        for (int side = 0; side < 4; ++side) {
            Quad(from + around[side], from + around[side] + along, from + around[side + 1] + along,
                 from + around[side + 1]);
        }
    }
    return *this;
}

MeshBuilder& MeshBuilder::HeightField(std::span<const float> across, std::span<const float> along,
                                      std::span<const float> heights, Color second) {
    const Color first = m_color;
    const auto at = [&](size_t column, size_t row) {
        // Heights are stored row by row: with three columns, column 2 of row 1 is heights[5]. Both
        // coordinate lists must ascend for the surface to face upwards.
        return glm::vec3(across[column], heights[row * across.size() + column], along[row]);
    };
    for (size_t row = 1; row < along.size(); ++row) {
        m_color = row % 2 ? first : second;
        for (size_t column = 1; column < across.size(); ++column) {
            const glm::vec3 a = at(column - 1, row - 1), b = at(column - 1, row), c = at(column, row),
                            d = at(column, row - 1);
            // The diagonals alternate. Otherwise the hills would look striped.
            if ((row + column) % 2)
                Triangle(a, b, c).Triangle(a, c, d);
            else
                Triangle(a, b, d).Triangle(b, c, d);
        }
    }
    // The rows changed the current colour, so it is restored for later shapes.
    m_color = first;
    return *this;
}

MeshBuilder& MeshBuilder::Ridge(float radius, float foot, std::span<const float> heights, Color second) {
    const Color first = m_color;
    for (size_t i = 0; i < heights.size(); ++i) {
        // The last wall ends at the first height, which closes the circle. With heights above
        // `foot`, the walls face the axis.
        const size_t next = (i + 1) % heights.size();
        const float from = float(i) / float(heights.size()), to = float(i + 1) / float(heights.size());
        m_color = i % 2 ? second : first;
        Quad(OnCircle(from, radius, foot), OnCircle(from, radius, heights[i]),
             OnCircle(to, radius, heights[next]), OnCircle(to, radius, foot));
    }
    m_color = first;
    return *this;
}

void MeshBuilder::Build(Mesh& mesh) const {
    MeshBuilder shared;
    std::vector<uint32_t> triangles;
    triangles.reserve(m_positions.size());
    // The stored vertices are already transformed, so they go straight to FindOrAddVertex. A box
    // has 36 corners here and ends with 24 vertices, four per face, because normals of different
    // faces do not match.
    for (size_t i = 0; i < m_positions.size(); ++i)
        triangles.push_back(shared.FindOrAddVertex(m_positions[i], m_normals[i], m_colors[i]));
    mesh.SetPositions(shared.m_positions);
    mesh.SetNormals(shared.m_normals);
    mesh.SetColors(shared.m_colors);
    mesh.SetTriangles(triangles);
}

} // namespace platform
