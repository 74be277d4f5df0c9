#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <optional>

namespace platform {

struct Pixels;

// The size and properties of the surface that the program draws to: the window, or a test's offscreen buffer.
class Screen {
public:
    static glm::ivec2 Size(); // pixels
    static float Aspect();    // width / height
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

    // Returns what the current frame shows, or nothing without a screen. Call it at the end of a frame.
    static std::optional<Pixels> Capture();
    static void SetCapture(std::function<Pixels()> capture);
};

} // namespace platform
