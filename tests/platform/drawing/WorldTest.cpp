/*
 * Renders a few simple shapes into a screen of 90 by 160 pixels and checks single pixels for what
 * the renderer should do. The fixture owns the screen, the renderer, the view and the shader
 * values; a test changes these, calls Draw and reads colours with At from the picture that Draw
 * stored. The camera starts at the origin and looks along z, with x to the right and y up. At
 * depth z half the screen's height covers 0.577 z, from which the tested points follow.
 */
#include "platform/drawing/MeshBuilder.h"
#include "platform/drawing/Renderer.h"
#include "platform/window/Offscreen.h"
#include "tests/platform/drawing/TestColors.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

namespace platform {
namespace {

// A small screen and a unit cube. Each test places items in front of the camera and checks pixels.
class World : public testing::Test {
protected:
    World() {
        // Box stands on its base, so moving it down by half its height puts the centre at the
        // origin.
        MeshBuilder().SetTransform(glm::translate(glm::mat4(1), {0, -0.5f, 0})).Box({1, 1, 1}).Build(m_cube);
        m_unlit.Kind = Material::Shader::Unlit;
        m_view.Background = Color{0, 0, 0};
    }

    DrawItem Cube(glm::vec3 position, Color color, float size = 1) {
        return {&m_cube, &m_unlit, glm::scale(glm::translate(glm::mat4(1), position), glm::vec3(size)),
                color};
    }

    void Draw(std::span<const DrawItem> items) {
        m_renderer.BeginFrame(m_screen.Size());
        m_renderer.DrawWorld(m_view, m_globals, items);
        m_picture = m_renderer.ReadScreen();
    }
    void Draw(std::initializer_list<DrawItem> items) { Draw(std::span(items.begin(), items.size())); }

    // 0, 0 is the centre of the screen, and 1 is its edge.
    Color At(float x, float y) const {
        // Both values must stay below 1: an x of 1 would give column 90, while the last is 89.
        return m_picture.ColorAt(int((x + 1) / 2 * m_picture.Size.x), int((y + 1) / 2 * m_picture.Size.y));
    }

    // Members are built in this order and destroyed in reverse, so the screen outlives the
    // renderer and the mesh.
    Offscreen m_screen{{90, 160}};
    Renderer m_renderer;
    Mesh m_cube;
    Material m_unlit;
    View m_view;
    ShaderValues m_globals;
    Pixels m_picture;
};

TEST_F(World, DrawsXRightYUpAndNearerItemsInFront) {
    // The last red cube comes after the blue one in the list but lies behind it, so order alone
    // must not decide.
    Draw({Cube({1, 0, 6}, Red), Cube({0, 2, 6}, Green), Cube({0, 0, 5}, Blue), Cube({0, 0, 8}, Red, 2)});
    EXPECT_EQ(At(0, 0), Blue);
    EXPECT_EQ(At(0.5f, 0), Red);
    EXPECT_EQ(At(0, 0.6f), Green);
    EXPECT_EQ(At(-0.5f, -0.6f), m_view.Background);
}

TEST_F(World, DrawsTheFrontFacesOfMirroredItems) {
    DrawItem cube = Cube({0, 0, 5}, {});
    Mesh inside;
    MeshBuilder().SetColor(Red).Quad({-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}).Build(inside);
    cube.Mesh = &inside;
    // Mirroring reverses the direction of the corners, and a renderer that ignores this takes the
    // front for the back.
    cube.Matrix = glm::scale(cube.Matrix, {-1, 1, 1});
    Draw({cube});
    EXPECT_EQ(At(0, 0), Red);
}

TEST_F(World, AppliesFogAndAQuadraticBend) {
    m_globals.Set(ShaderName("_FogColor"), Green);
    m_globals.Set(ShaderName("_FogParameters"), glm::vec4(20, 1 / 40.0f, 0, 0));
    // Fog runs from 20 to 60. The near sides lie at 9.5, 37.5 and 76, which gives no fog, (37.5 -
    // 20) / 40 = 0.44 and full fog.
    Draw({Cube({0, 0, 10}, Red), Cube({-12, 0, 40.5f}, Red, 6), Cube({12, 0, 80}, Red, 8)});
    EXPECT_EQ(At(0, 0), Red);
    EXPECT_NEAR(At(-0.88f, 0).G, 0.44f, 0.05f);
    EXPECT_EQ(At(0.45f, 0), Green);

    m_globals.Set(ShaderName("_FogParameters"), glm::vec4(1e6f, 0, 0, 0));
    m_globals.Set(ShaderName("_Bend"), glm::vec4(-5, -10, 1 / 40.0f, 0));
    const DrawItem far = Cube({0, 0, 40}, Red, 4);
    Draw({far});
    EXPECT_EQ(At(0, 0), Red) << "the keyword is not set";
    m_globals.SetKeyword(ShaderName("TRACKBEND_ON"), true);
    Draw({far});
    EXPECT_EQ(At(0, 0), m_view.Background);
    // At depth 40 half the height is 40 * 0.577 = 23.1 units and half the width 13, so the shift
    // by -5 and -10 ends at -0.39 and -0.43.
    EXPECT_EQ(At(-5 / (40 * 0.577f * 90 / 160), -10 / (40 * 0.577f)), Red);
}

TEST_F(World, FadesWhatComesBetweenTheCameraAndTheSubject) {
    m_view.FadingLayers = 1;
    m_view.Subject = {0, -1, 10};
    const DrawItem subject = Cube({0, -1, 10}, Blue, 3);
    // The gate is 3 deep. At 8.5 its far side is level with the subject, at 7.9 it is 0.6 nearer
    // and half faded, at 6 it is 2.5 nearer and gone.
    const auto drawGate = [&](float distance, int layer = 0) {
        DrawItem gate = Cube({0, 0, distance}, Red, 3);
        gate.Layer = layer;
        Draw({gate, subject});
        return At(0, 0);
    };
    EXPECT_EQ(drawGate(8.5f), Red) << "it has not passed the subject";
    const Color halfway = drawGate(7.9f);
    EXPECT_NEAR(halfway.R, 0.5f, 0.1f);
    EXPECT_NEAR(halfway.B, 0.5f, 0.1f);
    EXPECT_EQ(drawGate(6), Blue);
    EXPECT_EQ(drawGate(6, 1), Red) << "this layer does not fade";
    m_view.Subject.y = 2;
    EXPECT_EQ(drawGate(6), Red) << "it is lower than the subject";
}

TEST_F(World, FogTakesWhatIsHighUpToTheSkyBehindItAndOtherThingsToItsColor) {
    m_globals.Set(ShaderName("_FogColor"), Green);
    m_globals.Set(ShaderName("_FogParameters"), glm::vec4(20, 1 / 40.0f, 0, 0));
    m_view.HazyLayers = 1;
    m_view.Background = Blue;
    // Fog is full from 60 on, so both distant cubes vanish, while the near one is high up too but
    // keeps its colour.
    Draw({Cube({0, 12, 80}, Red, 10), Cube({0, -12, 80}, Red, 10), Cube({0, 3, 9}, Red)});
    EXPECT_EQ(At(0, 0.26f), Blue);
    EXPECT_EQ(At(0, -0.26f), Green);
    EXPECT_EQ(At(0, 0.58f), Red);
}

TEST_F(World, LightsAFaceByItsDirection) {
    Material lit;
    DrawItem cube = Cube({0, -2, 5}, {}, 2);
    cube.Material = &lit;
    Draw({cube});
    const Color top = At(0, -0.42f), front = At(0, -0.9f);
    EXPECT_GT(top.R, 0.95f);
    EXPECT_LT(front.R, top.R - 0.05f);
    EXPECT_GT(front.R, 0.6f);
}

TEST_F(World, BlendsTransparentItemsBackToFront) {
    Material glass = m_unlit;
    glass.IsTransparent = true;
    const auto pane = [&](float distance, Color color) {
        DrawItem item = Cube({0, 0, distance}, color.WithAlpha(0.5f));
        item.Material = &glass;
        item.Matrix = glm::scale(item.Matrix, {3, 3, 0.001f});
        return item;
    };
    // The panes are listed nearest first, so blending them in this order would leave blue on top
    // and fail the first check.
    Draw({pane(4, Red), pane(6, Blue), Cube({0, 0, 9}, Green, 5)});
    const Color seen = At(0, 0);
    EXPECT_GT(seen.R, seen.B + 0.1f);
    EXPECT_GT(seen.B, seen.G + 0.1f);
    EXPECT_GT(seen.G, 0.05f);
}

TEST_F(World, DrawsASkyItemBehindEverythingElse) {
    Material sky;
    sky.Kind = Material::Shader::Sky;
    for (const char* part : {"_SkyTop", "_SkyMiddle", "_SkyHorizon"}) sky.Values.Set(ShaderName(part), Blue);
    sky.Values.Set(ShaderName("_SunSize"), 0.0f);
    m_globals.Set(ShaderName("_FogColor"), Blue);
    Draw({Cube({0, 0, 5}, Red), {.Material = &sky}});
    EXPECT_EQ(At(0, 0), Red);
    EXPECT_EQ(At(0, 0.8f), Blue);
}

// The part below the horizon is only cleared, so its border must follow the camera's pitch and roll.
TEST_F(World, DrawsTheSkyAboveTheHorizonAndTheFogColorBelow) {
    Material sky;
    sky.Kind = Material::Shader::Sky;
    for (const char* part : {"_SkyTop", "_SkyMiddle", "_SkyHorizon"}) sky.Values.Set(ShaderName(part), Blue);
    sky.Values.Set(ShaderName("_SunSize"), 0.0f);
    sky.Values.Set(ShaderName("_SkyHeights"), glm::vec4(0.5f, 0.1f, 0, 0));
    m_globals.Set(ShaderName("_FogColor"), Green);
    for (const glm::vec3 degrees :
         {glm::vec3(0), {20, 0, 0}, {-20, 0, 0}, {10, 0, 50}, {0, 0, 180}, {80, 0, 0}}) {
        m_view.Rotation = glm::quat(glm::radians(degrees));
        Draw({{.Material = &sky}});
        for (float y = -0.95f; y < 1; y += 0.1f) {
            for (const float x : {-0.95f, 0.95f}) {
                // The camera is at the origin, so the point is also a direction, and its
                // normalised y is the sine of the angle above the horizon. The skipped band is
                // about 6 degrees to either side.
                const glm::vec3 point = m_view.ViewportToWorld({(x + 1) / 2, (y + 1) / 2, 1}, 90.0f / 160);
                const float height = glm::normalize(point).y;
                if (std::abs(height) < 0.1f) continue; // the two colours blend here
                ASSERT_EQ(At(x, y), height > 0 ? Blue : Green) << degrees.x << " " << degrees.z << " " << y;
            }
        }
    }
}

TEST_F(World, SharesVerticesOnlyWhereTheyAreEqual) {
    // Corners are shared within a face but not between faces, whose normals differ: 24 instead of
    // 8.
    EXPECT_EQ(m_cube.Positions().size(), 6u * 4);
    Mesh halves;
    MeshBuilder builder;
    // The triangles meet at the diagonal, where equal positions have different colours. Sharing
    // those corners would mix red and blue.
    builder.SetColor(Red).Triangle({-1, -1, 3}, {-1, 1, 3}, {1, 1, 3});
    builder.SetColor(Blue).Triangle({-1, -1, 3}, {1, 1, 3}, {1, -1, 3}).Build(halves);
    Draw({{&halves, &m_unlit}});
    EXPECT_EQ(At(-0.5f, 0), Red);
    EXPECT_EQ(At(0.5f, 0), Blue);
}

TEST_F(World, CullsByDistanceAndLayerMask) {
    std::vector<DrawItem> items{Cube({0, 0, 10}, Red, 3)};
    items[0].Layer = 5;
    // The near side of the cube is at 10 - 1.5 = 8.5, so it is culled at 7 and kept at 9, although
    // its centre is farther.
    m_view.CullDistances[5] = 7;
    Draw(items);
    EXPECT_EQ(At(0, 0), m_view.Background);
    m_view.CullDistances[5] = 9; // its near side is closer
    Draw(items);
    EXPECT_EQ(At(0, 0), Red);
    m_view.Layers = ~(1u << 5);
    Draw(items);
    EXPECT_EQ(At(0, 0), m_view.Background);
}

TEST_F(World, DrawsASecondViewOverTheScreenAndKeepsTheFirst) {
    Draw({Cube({0, 0, 5}, Blue)});
    View menu;
    menu.HalfHeight = 5;
    // Clearing only the depth keeps the first view's colours and stops its items from hiding the
    // menu.
    menu.ClearMode = View::Clear::Depth;
    const DrawItem above = Cube({0, 4, 5}, Red);
    m_renderer.DrawWorld(menu, m_globals, std::span(&above, 1));
    m_picture = m_renderer.ReadScreen();
    EXPECT_EQ(At(0, 0), Blue);
    EXPECT_EQ(At(0, 0.8f), Red);

    m_renderer.BeginFrame(m_screen.Size());
    m_renderer.DrawLastWorld({});
    m_picture = m_renderer.ReadScreen();
    EXPECT_EQ(At(0, 0), Blue);
    EXPECT_EQ(At(0, 0.8f), m_view.Background);

    m_renderer.BeginFrame({45, 80}); // the window shrank meanwhile
    m_renderer.DrawLastWorld({});
    m_picture = m_renderer.ReadScreen();
    EXPECT_EQ(At(0, 0), Blue);
    EXPECT_EQ(At(0.9f, 0), m_view.Background);

    m_renderer.BeginFrame(m_screen.Size());
    m_renderer.ForgetLastWorld();
    m_renderer.DrawLastWorld(Green);
    m_picture = m_renderer.ReadScreen();
    EXPECT_EQ(At(0, 0), Green);

    GLuint later = 0; // may get the name of the released texture
    glGenTextures(1, &later);
    // A name counts as a texture only after its first binding. If the renderer still held the old
    // name, it could delete or overwrite this one.
    glBindTexture(GL_TEXTURE_2D, later);
    Draw({Cube({0, 0, 5}, Blue)});
    EXPECT_EQ(At(0, 0), Blue);
    EXPECT_TRUE(glIsTexture(later));
    glDeleteTextures(1, &later);
}

TEST(View, ConvertsBetweenWorldAndViewport) {
    View view;
    view.Position = {3, 2, -4};
    // This turns forwards into x and right into -z, so the point at z = -5 below is to the right
    // of the centre.
    view.Rotation = glm::angleAxis(glm::radians(90.0f), glm::vec3(0, 1, 0)); // looks along x
    EXPECT_LT(glm::distance(view.WorldToViewport({13, 2, -4}, 0.5f), {0.5f, 0.5f, 10}), 1e-4f);
    EXPECT_GT(view.WorldToViewport({13, 2, -5}, 0.5f).x, 0.5f);
    // 0 stands for perspective, a positive value for an orthographic view.
    for (const float halfHeight : {0.0f, 5.0f}) {
        view.HalfHeight = halfHeight;
        const glm::vec3 point(9, 3, -6);
        EXPECT_LT(glm::distance(view.ViewportToWorld(view.WorldToViewport(point, 0.5f), 0.5f), point), 1e-3f);
    }
}

} // namespace
} // namespace platform
