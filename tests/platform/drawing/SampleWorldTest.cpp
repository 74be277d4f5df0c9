#include "tests/platform/drawing/SampleWorld.h"

#include "platform/window/Offscreen.h"

namespace platform {
namespace {

TEST(SampleWorld, LooksAsItShould) {
    const Offscreen screen({720, 1280});
    Renderer renderer;
    SampleWorld world;
    world.Settle(renderer, screen.Size(), 0);
    const Pixels picture = renderer.ReadScreen();
    picture.SavePng("build/sample_world.png");
}

} // namespace
} // namespace platform
