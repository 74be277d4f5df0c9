#pragma once

#include "core/Platform.h"

#include <string_view>

#include <glm/vec2.hpp>

namespace platform {
class Camera;
}

namespace Zephrun {

class PhysicsUtilities {
public:
    // Of the objects whose colliders the camera sees behind a pixel, the one that stands nearest to it; or
    // none. Without a tag any object will do.
    static Object* ProjectScreenPointToGameObject(const Camera& camera, const glm::vec2& position,
                                                  std::string_view tag = {});
};

} // namespace Zephrun
