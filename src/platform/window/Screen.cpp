/*
 * Holds the properties of the drawing surface in one ScreenState, which Engine::State supplies, so
 * that the static setters and getters share the same values.
 */
#include "platform/window/Screen.h"

#include "platform/drawing/pictures/Pixels.h"
#include "platform/objects/Engine.h"

namespace platform {
namespace {

// Until the setters are called, readers get 720 by 1280 pixels, 96 dots per inch, no insets and no
// capture.
struct ScreenState {
    glm::ivec2 Size{720, 1280};
    float DotsPerInch = 96;
    Screen::Insets SafeAreaInsets;
    std::function<Pixels()> Capture;
};

} // namespace

glm::ivec2 Screen::Size() { return Engine::State<ScreenState>().Size; }

float Screen::Aspect() {
    // As integers, 720 / 1280 would give 0 instead of 0.5625.
    const glm::vec2 size = Size();
    return size.x / size.y;
}

float Screen::DotsPerInch() { return Engine::State<ScreenState>().DotsPerInch; }

void Screen::Set(glm::ivec2 size, float dotsPerInch) {
    Engine::State<ScreenState>().Size = size;
    Engine::State<ScreenState>().DotsPerInch = dotsPerInch;
}

Screen::Insets Screen::SafeAreaInsets() { return Engine::State<ScreenState>().SafeAreaInsets; }
void Screen::SetSafeAreaInsets(const Insets& insets) { Engine::State<ScreenState>().SafeAreaInsets = insets; }

std::optional<Pixels> Screen::Capture() {
    const std::function<Pixels()>& capture = Engine::State<ScreenState>().Capture;
    // Calling an empty std::function throws, so a missing one gives an empty result.
    return capture ? std::optional(capture()) : std::nullopt;
}
void Screen::SetCapture(std::function<Pixels()> capture) {
    Engine::State<ScreenState>().Capture = std::move(capture);
}

} // namespace platform
