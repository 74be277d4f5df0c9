/*
 * Renders whole pages into an offscreen surface of 720 by 1280 pixels and compares single pixels
 * with expected colors. One test loads an authored scene, lets it settle, then presses and
 * releases its button; the other shows small pieces of markup to check materials, a shadow effect
 * and changes made from code. Each picture comes from Draw, which runs the frames and reads the
 * screen after the last one.
 */
#include "platform/drawing/Renderer.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/text/Format.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

// Counts up to `m_target` in its object's text.
class SampleCounter : public Component {
    REFLECTED
public:
    int m_target = 0;
    float m_seconds = 0.5f;

protected:
    // The time is capped at `m_seconds`, so the count ends exactly on `m_target`. With a target of
    // 1000 and 0.5 seconds, 0.25 seconds show 500.
    void OnFrame() override {
        m_time = std::min(m_time + Time::UnscaledDelta(), m_seconds);
        const int shown = static_cast<int>(std::lround(m_target * m_time / m_seconds));
        // The text is formatted only when the rounded number changes.
        if (shown != std::exchange(m_shown, shown)) Get<Text>()->text = Format("{0:n0}", shown);
    }

private:
    float m_time = 0;
    // Differs from a count of 0, so that the first frame writes a text even then.
    int m_shown = -1;
};
DESCRIBE(SampleCounter, Component, m_target, m_seconds)

// A base class, so that the OpenGL context and the renderer exist before InterfaceTest is constructed.
struct Screenshots {
    explicit Screenshots(glm::ivec2 size) : Surface(size) {}
    // Members are built in the order of their declaration, so the surface has to stay above the
    // renderer.
    Offscreen Surface;
    Renderer Painter;
};

class SamplePage : public Screenshots, public InterfaceTest {
protected:
    SamplePage() : Screenshots({720, 1280}), InterfaceTest(&Painter) {
        Resources::AddFolder("data");
        Resources::AddFolder("tests/platform/interface/data");
    }

    // Waiting for the workers after each frame makes the result independent of their speed: what
    // they finish in one frame is there for the next.
    Pixels Draw(int frames) {
        for (int i = 0; i < frames; ++i) {
            Painter.BeginFrame(Surface.Size());
            RunFrames(1);
            Workers::Get().Wait(); // large pictures become sharp a frame later
        }
        return Painter.ReadScreen();
    }
    static void ExpectColor(const Pixels& picture, glm::ivec2 fromTopLeft, std::uint32_t color,
                            const char* what) {
        // Rows of the picture count from the bottom, hence 1279 - y. The tolerance of 0.08 is
        // about 20 of 255 steps if a single channel differs.
        const Color seen = picture.ColorAt(fromTopLeft.x, 1279 - fromTopLeft.y);
        EXPECT_LT(glm::distance(seen.ToVector(), Color::Rgb(color).ToVector()), 0.08f) << what;
    }
};

TEST_F(SamplePage, IsDrawnAsAuthored) {
    Scenes::Load("sample_page");
    ExpectColor(Draw(1), {100, 620}, 0xFAF5E6, "panel in the very first frame");
    // Also the reference for the comparison at the end, so the page must have come to rest by now.
    const Pixels picture = Draw(60);
    picture.SavePng("build/sample_page.png"); // for manual inspection
    ExpectColor(picture, {360, 1000}, 0x1E4A4C, "hills in the shade of the dialog");
    ExpectColor(picture, {100, 620}, 0xFAF5E6, "panel");
    ExpectColor(picture, {360, 896}, 0xB9A67C, "edge of the panel");
    ExpectColor(picture, {120, 410}, 0x3369CE, "ribbon over the panel");
    ExpectColor(picture, {646, 386}, 0xFFFFFF, "cross of the close button");
    ExpectColor(picture, {394, 848}, 0xFF9C20, "golden button");
    ExpectColor(picture, {503, 862}, 0xB8620B, "its edge");
    const std::vector<std::string> texts = VisibleTexts();
    EXPECT_EQ(texts.front(), "12,480");
    EXPECT_EQ(texts.back(), "前往");

    // The button sinks, while its bottom edge stays in place.
    Press("go");
    const Pixels pressed = Draw(2);
    ExpectColor(pressed, {503, 765}, 0xF6EEDA, "panel above the pressed button");
    ExpectColor(pressed, {503, 858}, 0xFF9A1F, "pressed button");
    ExpectColor(pressed, {503, 864}, 0xB8620B, "its edge");
    Lift();
    const Pixels released = Draw(20);
    // Compares the pixels exactly, without a tolerance. Anything on the page that still moves
    // after the first 60 frames would break this.
    EXPECT_EQ(released.Data, picture.Data);
}

TEST_F(SamplePage, MaterialsAndEffectsReachTheScreen) {
    // Red turns into 0.299 * 255 = 76, which is 0x4C, in greyscale. The shadow lies 100 units to
    // the right of its image, from x = 300 to 400, and the two points checked are near opposite
    // corners of image and shadow, so each of them needs another triangle.
    Show(R"(<image name="grey" rect="topLeft 0 0 100 100" color="#FF0000" material="greyscale"/>
            <image rect="topLeft 200 0 100 100" color="#FF0000">
              <ShadowEffect effectColor="#0000FF" effectDistance="100 0"/>
            </image>
            <image name="bar" rect="topLeft 0 200 100 100" color="#000000" material="chevrons"/>)");
    const Pixels before = Draw(1);
    ExpectColor(before, {50, 50}, 0x4C4C4C, "greyscale from data");
    ExpectColor(before, {210, 10}, 0xFF0000, "first triangle");
    ExpectColor(before, {390, 90}, 0x0000FF, "second triangle of the shadow");

    Scenes::FindObject("grey")->Get<Graphic>()->material = nullptr;
    Scenes::FindObject("bar")->Get<Graphic>()->material->Values().Set(ShaderName("_ScrollOffset"), 0.25f);
    const Pixels after = Draw(1);
    ExpectColor(after, {50, 50}, 0xFF0000, "default material from code");
    // ColorAt counts from the bottom: row 1024 is 255 from the top, inside the bar.
    EXPECT_NE(after.ColorAt(50, 1024), before.ColorAt(50, 1024)) << "scrolled by half a stripe";
}

} // namespace
