/*
 * Renders small scenes offscreen and reads the pixel in the middle to learn what a camera has
 * shown. The fixture sets up the engine with the drawing modules and a main camera that clears to
 * blue, so blue means that nothing covers the centre. CenterOfNextFrame runs one engine frame
 * between BeginFrame and ReadScreen; a test changes the scene, calls it and compares the colour.
 * The tests cover models, meshes drawn for one frame, the image kept without a camera, blending
 * and the conversion of points.
 */
#include "platform/world/Camera.h"
#include "platform/data/Resources.h"
#include "platform/drawing/MeshBuilder.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "platform/world/KeptPicture.h"
#include "platform/world/MeshRenderer.h"
#include "platform/world/World.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

namespace {

using namespace platform;

// Calls a function from inside a running frame, at the component's start, and so just once per
// object.
class Drawer : public Component {
    REFLECTED
public:
    std::function<void()> m_draw;

protected:
    void OnStart() override { m_draw(); }
};
DESCRIBE(Drawer, Component)

// Renders a scene through a camera to a screen of 90 x 160 pixels.
class SceneDrawing : public EngineTest {
protected:
    SceneDrawing() {
        std::filesystem::create_directories(m_folder);
        Screen::Set(m_offscreen.Size());
        m_engine.AddModule<WorldDrawing>(m_renderer);
        m_engine.AddModule<InterfaceModule>(&m_renderer);
        m_camera.Owner().SetTag("MainCamera");
        m_camera.clear = Camera::Clear::Color;
        m_camera.background = Color::Rgb(0x0000FF);
    }
    ~SceneDrawing() override {
        // The resources let go of the folder before it is deleted.
        Resources::Reset();
        std::filesystem::remove_all(m_folder);
    }

    Color CenterOfNextFrame() {
        m_renderer.BeginFrame(m_offscreen.Size());
        // The frame has to run after BeginFrame and before the picture is read, as the modules
        // draw into m_renderer during it.
        RunFrames(1);
        return m_renderer.ReadScreen().ColorAt(45, 80);
    }

    // The process id keeps test processes that run at the same time out of each other's files.
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("scene-drawing-" + std::to_string(getpid()));
    // Declared before the renderer, so it is there when the renderer is built and outlives it.
    Offscreen m_offscreen{{90, 160}};
    Renderer m_renderer;
    Camera& m_camera = Object::Make("camera").Add<Camera>();
};

TEST_F(SceneDrawing, ShowsModelsWithTheirColors) {
    std::ofstream(m_folder / "part.xml")
        << R"(<Model suit="#00FF00"><box color="suit" at="0 -0.5 0"/></Model>)";
    std::ofstream(m_folder / "whole.xml") << R"(
        <Model><repeat count="2" at="0 0 4"><include model="part" suit="#FF0000"/></repeat></Model>)";
    Resources::AddFolder(m_folder);
    MeshRenderer& renderer = Object::Make("box").Add<MeshRenderer>();
    renderer.model = Resources::Load<Model>("whole");
    renderer.shader = Material::Shader::Unlit;
    ASSERT_TRUE(renderer.model);
    // A box has 6 sides of 2 triangles, which makes 36 corners, and the model repeats it twice.
    // The red given with the include replaces the part's own green.
    EXPECT_EQ(renderer.CurrentMesh()->Triangles().size(), 2u * 36);

    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0xFF0000));
    renderer.tint = Color::Rgb(0x000000);
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x000000));
    renderer.Owner().SetActive(false);
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x0000FF));
}

TEST_F(SceneDrawing, ShowsAMeshForOneFrameToOneCameraOrAll) {
    Mesh box;
    MeshBuilder().Box(glm::vec3(1)).Build(box);
    m_camera.Owner().SetPosition({0, 0.5f, -4});
    const Material red{.Kind = Material::Shader::Unlit, .Tint = Color::Rgb(0xFF0000)};
    Camera& other = Object::Make("other").Add<Camera>();
    other.SetEnabled(false);
    const std::pair<const Camera*, uint32_t> cases[] = {
        {nullptr, 0xFF0000}, {&m_camera, 0xFF0000}, {&other, 0x0000FF}};
    // No camera means all of them. The mesh meant for the other camera stays invisible because
    // that one is disabled, which leaves the blue background.
    for (const auto& [only, color] : cases) {
        Object::Make("drawer").Add<Drawer>().m_draw = [&] { World::DrawOnce({&box, &red}, only); };
        EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(color));
        // The drawer has started already and does not draw again, so the mesh is gone after its
        // one frame.
        EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x0000FF));
    }
}

TEST_F(SceneDrawing, KeepsTheLastImageUntilItIsReleased) {
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x0000FF));
    m_camera.SetEnabled(false);
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x0000FF));
    // A disabled camera is still the main one.
    EXPECT_EQ(Camera::Main(), &m_camera);
    World::ForgetLastImage();
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0));
}

TEST_F(SceneDrawing, BlendsFromTheLastPictureOfTheScreen) {
    CenterOfNextFrame(); // blue
    m_camera.background = Color::Rgb(0xFF0000);
    // What is kept is the screen as last drawn, so it is blue although the background is red by
    // now.
    KeptPicture::Keep();
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x0000FF));
    KeptPicture::SetOpacity(0.6f);
    // 0.6 of the kept blue over 0.4 of the new red: 0.4 * 255 = 102 = 0x66 and 0.6 * 255 = 153 =
    // 0x99.
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x660099));
    KeptPicture::Keep(); // in the middle of the first transition
    m_camera.background = Color::Rgb(0x00FF00);
    // Keep has taken the mixed picture and made it opaque again; with the earlier 0.6, green would
    // show through.
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x660099));
    KeptPicture::SetOpacity(0);
    EXPECT_EQ(CenterOfNextFrame(), Color::Rgb(0x00FF00));
}

TEST_F(SceneDrawing, ConvertsBetweenWorldAndScreen) {
    m_camera.Owner().SetPose({1, 2, 3}, glm::angleAxis(0.5f, glm::vec3(0, 1, 0)));
    // A point 10 ahead of the camera falls on the middle of the 90 x 160 screen, and its z is the
    // distance of 10. The turned and moved camera makes sure that its pose is taken into account.
    const glm::vec3 ahead = m_camera.Owner().PointToWorld({0, 0, 10});
    EXPECT_LT(glm::distance(m_camera.WorldToScreen(ahead), glm::vec3(45, 80, 10)), 0.01f);
    EXPECT_LT(glm::distance(m_camera.ScreenToWorld({45, 80, 10}), ahead), 0.01f);
    // A point to the right of the camera lies right of the middle, so the image is not mirrored.
    EXPECT_GT(m_camera.WorldToScreen(m_camera.Owner().PointToWorld({1, 1, 10})).x, 45);
}

} // namespace
