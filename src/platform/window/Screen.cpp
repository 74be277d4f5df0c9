#include "platform/window/Screen.h"

#include "platform/objects/Engine.h"

namespace platform {
namespace {

struct ScreenState {
    glm::ivec2 Size{720, 1280};
    float DotsPerInch = 96;
    Screen::Edges Covered;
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

Screen::Edges Screen::Covered() { return Engine::State<ScreenState>().Covered; }
void Screen::SetCovered(const Edges& edges) { Engine::State<ScreenState>().Covered = edges; }

} // namespace platform
