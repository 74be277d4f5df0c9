#include "platform/window/Screen.h"

#include "platform/objects/Engine.h"

namespace platform {
namespace {

struct ScreenState {
    glm::ivec2 Size{720, 1280};
    float DotsPerInch = 96;
    Screen::Insets SafeAreaInsets;
};

} // namespace

glm::ivec2 Screen::Size() { return Engine::State<ScreenState>().Size; }

float Screen::Aspect() {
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

} // namespace platform
