#pragma once

#include "platform/data/Asset.h"
#include "platform/drawing/Material.h"
#include "platform/drawing/pictures/Picture.h"

#include <glm/vec3.hpp>

namespace platform {

// A sky as it is authored: `<SkyLook m_top="#2A7FC1" m_middle="#7CC9EC" .../>`.
class SkyLook : public Asset {
    REFLECTED
public:
    Material MakeMaterial() const;

    // From above to the horizon. Heights are the sine of the angle above it.
    Colour m_top, m_middle, m_horizon;
    glm::vec3 m_heights{0.55f, 0.09f, -0.11f}; // where each of them is reached
    glm::vec3 m_sunDirection{0, 0.2f, 1};
    float m_sunSize = 0; // 0: no sun
    Colour m_sunCore, m_sunGlow;
    std::shared_ptr<Picture> m_clouds; // a strip that goes around the sky
    Colour m_cloudTint;
    int m_cloudCopies = 4;
    float m_cloudFoot = 0;
    float m_cloudHeight = 0.4f;
};

} // namespace platform
