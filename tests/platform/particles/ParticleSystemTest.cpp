#include "platform/particles/ParticleSystem.h"
#include "platform/data/Resources.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "platform/world/Camera.h"
#include "platform/world/World.h"
#include "tests/AllocationCount.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

namespace {

using namespace platform;

class Particles : public EngineTest {
protected:
    ~Particles() override { Resources::Reset(); }

    // Returns a copy of a system with these attributes and children.
    ParticleSystem& Make(const std::string& attributes, const std::string& children = "") {
        std::ofstream(m_folder / "square.xml")
            << R"(<Model><quad points="-0.5 -0.5 0  -0.5 0.5 0  0.5 0.5 0  0.5 -0.5 0"/></Model>)";
        std::ofstream(m_folder / "effect.xml")
            << "<particles " + attributes + ">" + children + "</particles>";
        Resources::Reset();
        Resources::AddFolder(m_folder.Path());
        return *Resources::LoadObject("effect")->Copy().Get<ParticleSystem>();
    }

    TestFolder m_folder;
};

TEST_F(Particles, EmissionFollowsItsSettingsAtAnyFrameRate) {
    struct Case {
        const char* Attributes;
        int CountAfterASecond;
        bool IsPlaying;
    };
    const Case cases[] = {
        {R"(burst="5" lifetime="2")", 5, true},
        {R"(burst="5" lifetime="0.2 0.8")", 0, false},
        {R"(burst="5" delay="1.5")", 0, true},
        {R"(burst="5" lifetime="2" duration="0.4" loop="true")", 15, true},
        {R"(rate="21" lifetime="2" duration="0.5")", 10, true},
        {R"(rate="21" lifetime="2" delay="0.5" loop="true" burst="1")", 11, true},
        {R"(rate="500" lifetime="2" loop="true" maxParticles="7")", 7, true},
        {R"(rate="500" loop="true" maxParticles="0")", 0, true},
        {R"(rate="900000000" lifetime="2" loop="true" maxParticles="7")", 7, true},
        {R"(rate="2.25" lifetime="9" loop="true" prewarm="true")", 20, true},
    };
    for (const Case& test : cases) {
        for (const int frames : {20, 120}) {
            ParticleSystem& system = Make(test.Attributes);
            system.Play();
            RunFrames(frames, 1.0 / frames);
            EXPECT_EQ(system.ParticleCount(), test.CountAfterASecond) << test.Attributes << " at " << frames;
            EXPECT_EQ(system.IsPlaying(), test.IsPlaying) << test.Attributes;
        }
    }
}

TEST_F(Particles, ASlowFrameLeavesOnlyLiveParticles) {
    const std::string common = R"(playAutomatically="true" useRealTime="true" )";
    const ParticleSystem& burst = Make(common + R"(burst="5" lifetime="1")");
    const ParticleSystem& stream =
        Make(common + R"(rate="100" loop="true" lifetime="0.05" maxParticles="8")");
    RunFrames(1);
    RunFrames(1, 30);
    EXPECT_EQ(burst.ParticleCount(), 5);
    EXPECT_NEAR(stream.ParticleCount(), 5, 1);
    for (const auto& particle : stream.Particles()) EXPECT_LT(particle.Age, 1);
}

TEST_F(Particles, PlayStopAndClearReachTheChildren) {
    ParticleSystem& parent = Make(R"(burst="1" lifetime="0.1")",
                                  R"(<object><particles name="child" rate="60" loop="true"/></object>)");
    const ParticleSystem& child = *parent.Owner().FindDescendant("child")->Get<ParticleSystem>();
    RunFrames(5);
    EXPECT_FALSE(parent.IsAlive());

    parent.Play();
    RunFrames(30);
    EXPECT_TRUE(parent.IsStopped());
    EXPECT_TRUE(parent.IsAlive());

    parent.Stop();
    const int count = child.ParticleCount();
    RunFrames(10);
    EXPECT_EQ(child.ParticleCount(), count);
    EXPECT_TRUE(child.IsPlaying());

    parent.Clear();
    EXPECT_FALSE(parent.IsAlive());
}

TEST_F(Particles, AReusedEffectStartsCleanAndAllocatesNothing) {
    ParticleSystem& system =
        Make(R"(active="false" playAutomatically="true" model="square" burst="9" space="World" follow="1")");
    system.Owner().PrepareSubtree();
    Object& other = Make("").Owner(); // grows the engine's lists
    RunFrames(1);
    other.SetActive(false);
    RunFrames(1);

    const AllocationCount allocations;
    for (const float z : {5.0f, 80.0f}) {
        system.Owner().SetActive(true);
        system.Owner().SetPosition({0, 0, z});
        RunFrames(3);
        ASSERT_EQ(system.MakeItem({}).Copies.size(), 9u);
        EXPECT_FLOAT_EQ(system.Particles()[0].Position.z, z);
        system.Owner().SetActive(false);
    }
    EXPECT_EQ(allocations.SinceStart(), 0);
}

TEST_F(Particles, InWorldSpaceTheyTrailTheObjectAndMoveWithTheWorld) {
    ParticleSystem& system =
        Make(R"(playAutomatically="true" rate="16" loop="true" lifetime="9" space="World" follow="0.5")");
    const auto depths = [&] {
        std::vector<float> all;
        for (const auto& particle : system.Particles()) all.push_back(particle.Position.z);
        return all;
    };
    RunFrames(1, 1.0 / 16);
    system.Owner().SetPosition({0, 0, 8});
    RunFrames(1, 2.0 / 16);
    EXPECT_EQ(depths(), (std::vector<float>{4, 6, 8}));

    ParticleSystem::MoveWorld(glm::translate(glm::mat4(1), {0, 0, -100}));
    system.Owner().SetPosition({0, 0, -92});
    RunFrames(1, 1.0 / 16);
    EXPECT_EQ(depths(), (std::vector<float>{-96, -94, -92, -92}));
}

TEST_F(Particles, TheyStopWithGameTimeAndLeaveTheGamesRandomNumbersAlone) {
    const std::string attributes =
        R"(playAutomatically="true" burst="9" spread="90" speed="1 2" lifetime="0.1")";
    const ParticleSystem& paused = Make(attributes);
    const ParticleSystem& running = Make(attributes + R"( useRealTime="true")");
    Random::Queue({0.25f});
    Time::SetScale(0);
    RunFrames(20);
    EXPECT_EQ(paused.ParticleCount(), 9);
    EXPECT_EQ(running.ParticleCount(), 0);
    EXPECT_EQ(Random::Fraction(), 0.25f);
}

TEST_F(Particles, ShrinkBeforeTheyCoverTheView) {
    ParticleSystem& system = Make(R"(model="square" burst="1" size="6" lifetime="9" shrinkDistance="10 20")");
    system.Play();
    RunFrames(1);
    const auto widthAt = [&](float distance) {
        const View view{.Position = {0, 0, -distance}};
        return system.MakeItem(view).Copies.front().Rows[0].x;
    };
    EXPECT_EQ(widthAt(25), 6);
    EXPECT_FLOAT_EQ(widthAt(15), 3);
    EXPECT_EQ(widthAt(5), 0);
}

TEST_F(Particles, AreDrawnTowardsTheCameraWithTheirSizeAndColor) {
    const Offscreen offscreen({90, 160});
    Renderer renderer;
    Screen::Set(offscreen.Size());
    m_engine.AddModule<WorldDrawing>(renderer);
    Camera& camera = Object::Make("camera").Add<Camera>();
    camera.clear = Camera::Clear::Color;
    camera.background = Color::Rgb(0x0000FF);
    camera.Owner().SetPose({-10, 0, 0}, glm::angleAxis(glm::radians(90.0f), glm::vec3(0, 1, 0)));
    const auto photograph = [&] {
        renderer.BeginFrame(offscreen.Size());
        RunFrames(1);
        return renderer.ReadScreen();
    };

    // The emitter is behind the camera, and its particle flies into view.
    Make(
        R"(playAutomatically="true" model="square" burst="1" position="-20 0 0" velocity="20 0 0" lifetime="2"
            startColor="#FF0000" sizeOverLife="0 0, 1 4" alphaOverLife="0 1, 1 0")");
    for (int frame = 0; frame < 60; ++frame) photograph();
    const Pixels picture = photograph();
    EXPECT_NEAR(picture.ColorAt(55, 80).R, 0.5f, 0.03f);
    EXPECT_NEAR(picture.ColorAt(55, 80).B, 0.5f, 0.03f);
    EXPECT_EQ(picture.ColorAt(62, 80), camera.background);
}

} // namespace
