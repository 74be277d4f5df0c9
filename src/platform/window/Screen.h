#pragma once

#include <glm/vec2.hpp>

namespace platform {

// The picture that the program draws on: the window's, or a test's.
class Screen {
public:
    static glm::ivec2 Size(); // pixels
    static float Aspect();    // width / height
    static float DotsPerInch();
    static void Set(glm::ivec2 size, float dotsPerInch = 96);
};

} // namespace platform
