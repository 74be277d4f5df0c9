#pragma once

#include <glm/vec2.hpp>

namespace Zephrun {

// Component-wise operations on 2D vectors.
class Vector2Extensions {
public:
    static glm::vec2 Divide(const glm::vec2& a, const glm::vec2& b) { return a / b; }
};

} // namespace Zephrun
