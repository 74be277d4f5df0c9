#include "platform/drawing/MeshBuilder.h"
#include "platform/drawing/Renderer.h"
#include "platform/window/Offscreen.h"

#include <glm/gtc/matrix_transform.hpp>

namespace platform {
namespace {

constexpr Colour Red{1, 0, 0};
constexpr Colour Green{0, 1, 0};
constexpr Colour Blue{0, 0, 1};

// A small screen and a cube of one unit; each test puts things in front of the camera and looks at pixels.
class World : public testing::Test {
protected:
    World() {
        MeshBuilder().Place(glm::translate(glm::mat4(1), {0, -0.5f, 0})).Box({1, 1, 1}).Build(m_cube);
        m_unlit.Kind = Material::Shader::Unlit;
        m_view.Background = Colour{0, 0, 0};
    }

    DrawItem Cube(glm::vec3 position, Colour colour, float size = 1) {
        return {&m_cube, &m_unlit, glm::scale(glm::translate(glm::mat4(1), position), glm::vec3(size)),
                colour};
    }

    void Draw(std::span<const DrawItem> items) {
        m_renderer.BeginFrame(m_screen.Size());
        m_renderer.DrawWorld(m_view, m_globals, items);
        m_picture = m_renderer.ReadScreen();
    }
    void Draw(std::initializer_list<DrawItem> items) { Draw(std::span(items.begin(), items.size())); }

    // 0, 0 is the middle, 1 the picture's edge.
    Colour At(float x, float y) const {
        return m_picture.ColourAt(int((x + 1) / 2 * m_picture.Size.x), int((y + 1) / 2 * m_picture.Size.y));
    }

    Offscreen m_screen{{90, 160}};
    Renderer m_renderer;
    Mesh m_cube;
    Material m_unlit;
    View m_view;
    ShaderValues m_globals;
    Pixels m_picture;
};

TEST_F(World, ShowsXToTheRightYUpAndTheNearerThingInFront) {
    Draw({Cube({1, 0, 6}, Red), Cube({0, 2, 6}, Green), Cube({0, 0, 5}, Blue), Cube({0, 0, 8}, Red, 2)});
    EXPECT_EQ(At(0, 0), Blue);
    EXPECT_EQ(At(0.5f, 0), Red);
    EXPECT_EQ(At(0, 0.6f), Green);
    EXPECT_EQ(At(-0.5f, -0.6f), m_view.Background);
}

} // namespace
} // namespace platform
