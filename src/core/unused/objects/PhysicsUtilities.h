#pragma once

#include "core/Platform.h"

#include <string_view>

#include <glm/vec2.hpp>

namespace platform {
class Camera;
}

namespace Zephrun {

// Picks objects by casting a ray from the camera.
class PhysicsUtilities {
public:
    // Casts a ray through a pixel and returns the hit object whose position is nearest to the camera, or
    // null. An empty tag matches any object. Objects on the layer "Ignore Raycast" are never hit.
    static Object* ProjectScreenPointToGameObject(const Camera& camera, const glm::vec2& position,
                                                  std::string_view tag = {});
};

} // namespace Zephrun
