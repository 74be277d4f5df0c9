#pragma once

#include <glm/vec2.hpp>

namespace platform {

// The size and properties of the surface that the program draws to: the window, or a test's offscreen buffer.
class Screen {
public:
    static glm::ivec2 Size(); // pixels
    static float Aspect();    // width / height
    static bool IsPortrait() { return Aspect() <= 1; }
    static float DotsPerInch();
    static void Set(glm::ivec2 size, float dotsPerInch = 96);

    // The margins that a notch or round corners cover, in pixels from each edge. The default is 0.
    struct Insets {
        int Left = 0;
        int Top = 0;
        int Right = 0;
        int Bottom = 0;
    };
    static Insets SafeAreaInsets();
    static void SetSafeAreaInsets(const Insets& insets);
};

} // namespace platform
