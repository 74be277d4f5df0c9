#include "tests/platform/sample/SampleWorld.h"

#include "platform/animation/Animation.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/window/Offscreen.h"
#include "platform/world/World.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;
using namespace std::chrono_literals;

void LoadSampleWorld() {
    Engine::Get().AddModule<Animation>();
    Resources::AddFolder("tests/platform/sample/data");
    Random::Seed(1);
    Random::Queue({0.5f, 1, 0}); // the lanes of the first streaks of rings
    Scenes::Load("sample_world");
}

template <class T>
T& Find(std::string_view object) {
    return *Scenes::FindObject(object)->Get<T>();
}

using SampleWorldHeadless = InterfaceTest;

TEST_F(SampleWorldHeadless, FollowsScriptedTouchesClockAndRandomNumbers) {
    LoadSampleWorld();
    Time::SetWallClock(DateTime(2025y / 1 / 2, 16h + 5min, DateTime::Kind::Utc));
    RunFrames(60);
    EXPECT_EQ(VisibleTexts(), (std::vector<std::string>{"87", "18,440", "8 米", "连击 x12"}));
    const SampleRings& rings = Find<SampleRings>("rings");
    EXPECT_EQ(glm::vec3(rings.Center(0).x, rings.Center(10).x, rings.Center(20).x), glm::vec3(0, 2, -2));

    Drag("combo", {-180, 0});
    EXPECT_EQ(Scenes::FindObject("runner")->Position().x, -2);

    Tap("pause");
    const Object& camera = *Scenes::FindObject("camera");
    const float pausedAt = camera.Position().z;
    RunFrames(30);
    EXPECT_EQ(camera.Position().z, pausedAt);
    EXPECT_EQ(Find<Text>("message").text, "暂停于 16:05");
    EXPECT_EQ(VisibleTexts().back(), "继续");
    Tap("go");
    RunFrames(30);
    EXPECT_NEAR(camera.Position().z, pausedAt + 4, 0.3f);
    EXPECT_EQ(VisibleTexts().back(), "连击 x12");
}

// The world is drawn behind the interface, so its module is added first.
class SampleWorldRendered : public EngineTest {
protected:
    SampleWorldRendered() {
        m_engine.AddModule<WorldDrawing>(m_renderer);
        m_engine.AddModule<InterfaceModule>(&m_renderer);
        LoadSampleWorld();
        Draw(0);
        Workers::Get().Wait();
        for (int i = 0; i < 4; ++i) Draw(0.25);
    }
    ~SampleWorldRendered() override { Resources::Reset(); }

    void Draw(double seconds) {
        m_renderer.BeginFrame(m_screen.Size());
        m_engine.RunFrame(seconds);
        m_picture = m_renderer.ReadScreen();
    }
    static float Distance(const Color& seen, uint32_t color) {
        return glm::distance(seen.ToVector(), Color::Rgb(color).ToVector());
    }
    Color At(glm::ivec2 fromTopLeft) const { return m_picture.ColorAt(fromTopLeft.x, 1279 - fromTopLeft.y); }
    void ExpectColor(glm::ivec2 fromTopLeft, uint32_t color, const char* what) const {
        EXPECT_LT(Distance(At(fromTopLeft), color), 0.08f)
            << what << " is " << std::hex << At(fromTopLeft).ToBytes();
    }
    // Counts the pixels in an area that are close to this colour.
    int Count(uint32_t color, glm::ivec2 topLeft, glm::ivec2 size) const {
        int count = 0;
        for (int y = 0; y < size.y; ++y) {
            for (int x = 0; x < size.x; ++x) count += Distance(At(topLeft + glm::ivec2(x, y)), color) < 0.2f;
        }
        return count;
    }

    Offscreen m_screen{{720, 1280}};
    Renderer m_renderer;
    Pixels m_picture;
};

TEST_F(SampleWorldRendered, DrawsEverythingInTheRightPlaceAndOrder) {
    m_picture.SavePng("build/sample_world.png"); // for manual inspection
    ExpectColor({12, 12}, 0x4497D0, "top of the sky");
    ExpectColor({60, 400}, 0x78C4EA, "sky further down");
    ExpectColor({522, 335}, 0xFAF3D6, "sun");
    ExpectColor({150, 125}, 0xE4F1FA, "cloud");
    ExpectColor({260, 570}, 0x8FC7C9, "mountains");
    ExpectColor({680, 910}, 0x57A676, "meadow");
    ExpectColor({360, 1230}, 0xE8D8AE, "middle lane");
    ExpectColor({120, 1230}, 0xD3BF92, "left lane");
    ExpectColor({250, 805}, 0x2C68CA, "near block, on the left");
    ExpectColor({406, 715}, 0xBA5F3B, "far block, on the right");
    ExpectColor({330, 935}, 0xF7EFDD, "helmet");
    ExpectColor({372, 820}, 0x2F5FC6, "pinwheel in front of the rings");
    ExpectColor({622, 90}, 0x2F6FD6, "button over the sky");
    EXPECT_EQ(Count(0xEE00EE, {300, 850}, {120, 150}), 0) << "of the block behind the runner";
    EXPECT_GT(Count(0xFFD54A, {330, 680}, {40, 110}), 500) << "of the rings";
    EXPECT_GT(Count(0xFFFFFF, {236, 30}, {250, 70}), 4000) << "of the score's digits";
    EXPECT_GT(Count(0x14213D, {236, 30}, {250, 70}), 4000) << "of their outline";

    // If 击 were drawn as a missing-glyph box, its left edge would run all the way down.
    ExpectColor({333, 280}, 0xFFD54A, "middle stroke of 击");
    EXPECT_EQ(Count(0xFFD54A, {308, 254}, {14, 5}), 0);

    // The road is fogged where it bends away. Without the bend it continues above that point.
    const Color far = At({322, 663}), beyond = At({352, 612});
    EXPECT_GT(far.B, At({360, 1230}).B + 0.03f);
    World::Globals().SetKeyword(ShaderName("TRACKBEND_ON"), false);
    Draw(0);
    EXPECT_GT(At({352, 612}).R, beyond.R + 0.1f);
    World::Globals().SetKeyword(ShaderName("TRACKBEND_ON"), true);

    Scenes::FindObject("panel")->SetActive(true);
    Draw(0.3);
    ExpectColor({180, 800}, 0xF6EEDA, "panel over the world");
    ExpectColor({280, 838}, 0xFF9F22, "button over the panel");
    Scenes::FindObject("panel")->SetActive(false);
    Draw(0.3);
    ExpectColor({220, 870}, 0x2C68CA, "near block, once the camera has come closer");
}

} // namespace
