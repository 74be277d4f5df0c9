#pragma once

#include "platform/data/Asset.h"
#include "platform/drawing/Material.h"
#include "platform/drawing/pictures/Picture.h"

#include <glm/vec3.hpp>

namespace platform {

// The authored gradient, sun and clouds of a sky: `<SkySettings top="#2A7FC1" middle="#7CC9EC" .../>`.
class SkySettings : public Asset {
    REFLECTED
public:
    // Below this shader level of detail the sky has no clouds, which cost a texture read for every pixel.
    static constexpr int CloudsShaderLod = 200;

    Material MakeMaterial() const;

    // The colours of the gradient. All heights in this class are the sine of the angle above the horizon.
    Color top, middle, horizon;
    glm::vec3 heights{0.55f, 0.09f, -0.11f}; // of top, middle and horizon
    glm::vec3 sunDirection{0, 0.2f, 1};
    float sunSize = 0; // 0: no sun
    Color sunCore, sunGlow;
    std::shared_ptr<Picture> clouds; // a strip that repeats around the sky
    Color cloudTint;
    int cloudCopies = 4;
    float cloudFoot = 0;
    float cloudHeight = 0.4f;
};

} // namespace platform
