#include "platform/world/HeightField.h"

#include <algorithm>

#include <glm/geometric.hpp>

namespace platform {
namespace {

float HillHeight(const glm::vec4& hill, float x, float z) {
    const glm::vec2 away = (glm::vec2(x, z) - glm::vec2(hill)) / hill.z;
    const float flank = std::max(1 - glm::dot(away, away), 0.0f);
    return hill.w * flank * flank;
}

// Returns noise from -1 to 1 that is always the same for a vertex.
float Roughness(std::size_t column, std::size_t row) {
    std::uint32_t bits = static_cast<std::uint32_t>(column * 73856093u ^ row * 19349663u) * 2654435761u;
    bits ^= bits >> 15;
    return static_cast<float>(bits & 0xFFFF) / 32767.5f - 1;
}

// Finds a value in an ascending list. Returns the index of its interval and the fraction within it.
std::pair<std::size_t, float> FindInterval(const std::vector<float>& values, float value) {
    const auto above = std::upper_bound(values.begin() + 1, values.end() - 1, value);
    const float low = above[-1];
    return {static_cast<std::size_t>(above - values.begin()) - 1,
            std::clamp((value - low) / (*above - low), 0.0f, 1.0f)};
}

} // namespace

HeightField::HeightField(const Parameters& parameters) {
    for (const glm::vec3& point : parameters.Section) m_across.push_back(point.x);
    for (int row = 0; row <= parameters.Rows; ++row)
        m_along.push_back(parameters.From + (parameters.To - parameters.From) * static_cast<float>(row) /
                                                static_cast<float>(parameters.Rows));
    for (std::size_t row = 0; row < m_along.size(); ++row) {
        const bool isEndRow = row == 0 || row + 1 == m_along.size();
        for (std::size_t column = 0; column < m_across.size(); ++column) {
            float height = parameters.Section[column].y;
            for (const glm::vec4& hill : parameters.Hills)
                height += HillHeight(hill, m_across[column], m_along[row]);
            if (!isEndRow) height += parameters.Section[column].z * Roughness(column, row);
            m_heights.push_back(height);
        }
    }
}

float HeightField::HeightAt(float x, float z) const {
    const auto [column, right] = FindInterval(m_across, x);
    const auto [row, up] = FindInterval(m_along, z);
    const auto height = [&](std::size_t c, std::size_t r) {
        return m_heights[(row + r) * m_across.size() + column + c];
    };
    const float a = height(0, 0), b = height(0, 1), c = height(1, 1), d = height(1, 0);
    // Uses the same diagonals as MeshBuilder::HeightField.
    if ((row + column) % 2)
        return up > right ? a + up * (b - a) + right * (c - b) : a + right * (d - a) + up * (c - d);
    return right + up < 1 ? a + right * (d - a) + up * (b - a)
                          : c + (1 - right) * (b - c) + (1 - up) * (d - c);
}

} // namespace platform
