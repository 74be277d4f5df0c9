#pragma once

#include "platform/drawing/MeshBuilder.h"

#include <vector>

namespace platform {

// Hilly ground as models author it: a cross-section that runs along z, with hills on it. Its first and last
// rows follow the cross-section alone, so that lands join in any order, as long as no hill reaches them.
class HeightField {
public:
    struct Parameters {
        // From left to right: x, the height, and how far corners leave it up or down.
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
    // Of the faces as they are drawn; at the nearest rim for what stands beside.
    float HeightAt(float x, float z) const;

private:
    std::vector<float> m_across;
    std::vector<float> m_along;
    std::vector<float> m_heights;
};

} // namespace platform
