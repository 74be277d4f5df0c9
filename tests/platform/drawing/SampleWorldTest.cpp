/*
 * Draws the whole sample at 720 by 1280 pixels and compares single pixels with the colours
 * expected there, so that a change in a mesh, a shader or the page shows up as a named place.
 */
#include "tests/platform/drawing/SampleWorld.h"

#include "platform/window/Offscreen.h"

namespace platform {
namespace {

TEST(SampleWorld, HasItsColoursInTheirPlaces) {
    const Offscreen screen({720, 1280});
    Renderer renderer;
    SampleWorld world;
    // Pictures still in work could leave other colours, so a single Draw is not enough.
    world.Settle(renderer, screen.Size(), 0);
    const Pixels picture = renderer.ReadScreen();
    picture.SavePng("build/sample_world.png"); // to be looked at

    const struct {
        const char* What;
        glm::ivec2 FromTopLeft;
        uint32_t Expected;
    } places[] = {
        {"sky", {12, 200}, 0x5DADDC},           {"sun", {560, 330}, 0xFAF3D6},
        {"mountains", {220, 560}, 0x5FAE9F},    {"meadow", {700, 900}, 0x4E9C6D},
        {"middle lane", {360, 1250}, 0xF0E2BC}, {"obstacle", {250, 820}, 0x2C68CA},
        {"runner", {330, 900}, 0xF7EFDD},       {"panel", {100, 1010}, 0xFCF9EE},
        {"score", {290, 60}, 0xFFFFFF},         {"pause button", {640, 40}, 0x5C8EDF},
    };
    for (const auto& [what, place, expected] : places) {
        // Row 0 of the picture is at the bottom, so 200 from the top is row 1079.
        const Colour seen = picture.ColourAt(place.x, 1279 - place.y), wanted = Colour::Rgb(expected);
        EXPECT_LT(glm::distance(seen.ToVector(), wanted.ToVector()), 0.08f) << what;
    }
}

} // namespace
} // namespace platform
