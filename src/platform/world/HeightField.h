#pragma once

#include "platform/drawing/MeshBuilder.h"

#include <vector>

namespace platform {

// Hilly ground for the <land> element of a model: a cross-section extruded along z, plus hills. The first and
// last rows have no roughness, so pieces join in any order as long as no hill reaches their ends.
class HeightField {
public:
    struct Parameters {
        // Points from left to right: x, height, and the amplitude of the roughness.
        std::vector<glm::vec3> Section;
        float From = 0; // along z
        float To = 0;
        int Rows = 1;
        std::vector<glm::vec4> Hills; // x, z, radius, height
    };
    explicit HeightField(const Parameters& parameters);

    void AddTo(MeshBuilder& builder, Color second) const {
        builder.HeightField(m_across, m_along, m_heights, second);
    }
    // Returns the height of the triangles as they are drawn. Points outside are clamped to the nearest edge.
    float HeightAt(float x, float z) const;

private:
    std::vector<float> m_across;
    std::vector<float> m_along;
    std::vector<float> m_heights;
};

} // namespace platform
