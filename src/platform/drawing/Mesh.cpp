/*
 * Fills the arrays of a mesh and raises a version number for each array that changes, which shows
 * a reader what to upload again. The bounds follow the positions until SetBounds replaces them.
 */
#include "platform/drawing/Mesh.h"

namespace platform {

Bounds Bounds::FromPoints(std::span<const glm::vec3> points) {
    if (points.empty()) return {};
    glm::vec3 low = points[0];
    glm::vec3 high = points[0];
    for (const glm::vec3& point : points) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {(low + high) / 2.0f, (high - low) / 2.0f};
}

void Mesh::SetPositions(std::span<const glm::vec3> positions) {
    m_positions.assign(positions.begin(), positions.end());
    ++m_versions[Position];
    if (!m_hasCustomBounds) m_bounds = Bounds::FromPoints(m_positions);
}

void Mesh::SetNormals(std::span<const glm::vec3> normals) {
    m_normals.assign(normals.begin(), normals.end());
    ++m_versions[Normal];
}

void Mesh::SetColors(std::span<const Color> colors) {
    m_colors.resize(colors.size());
    std::transform(colors.begin(), colors.end(), m_colors.begin(),
                   [](const Color& color) { return color.ToBytes(); });
    ++m_versions[Tint];
}

void Mesh::SetTextureCoordinates(std::span<const glm::vec2> coordinates, int channel) {
    // `at` throws for a channel other than 0 or 1, before any version changes.
    m_coordinates.at(channel).assign(coordinates.begin(), coordinates.end());
    // This relies on the channels being neighbours in the Array enum.
    ++m_versions[FirstChannel + channel];
}

void Mesh::SetTriangles(std::span<const uint32_t> indices) {
    m_triangles.assign(indices.begin(), indices.end());
    ++m_versions[Index];
}

void Mesh::SetBounds(const Bounds& bounds) {
    m_bounds = bounds;
    // From here on, SetPositions and AddInvisibleLine leave the bounds alone.
    m_hasCustomBounds = true;
}

void Mesh::AddInvisibleLine(const glm::vec3& from, const glm::vec3& to) {
    m_positions.insert(m_positions.end(), {from, to});
    const auto pad = [this](auto& attribute) {
        // An empty array stays empty, because that has a meaning of its own. The others grow to
        // one entry per position by repeating their first entry.
        if (!attribute.empty()) attribute.resize(m_positions.size(), attribute.front());
    };
    pad(m_normals);
    pad(m_colors);
    for (auto& channel : m_coordinates) pad(channel);
    const auto last = static_cast<uint32_t>(m_positions.size() - 1);
    // With four positions before the call, `last` is 5 and the indices are 5, 4, 5. The repeated
    // corner leaves no area.
    m_triangles.insert(m_triangles.end(), {last, last - 1, last});
    for (uint32_t& version : m_versions) ++version;
    if (!m_hasCustomBounds) m_bounds = Bounds::FromPoints(m_positions);
}

} // namespace platform
