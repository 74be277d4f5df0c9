#include "shell/device/SupportedDevices.h"
#include "shell/device/SupportedFeatures.h"
#include "tests/platform/interface/InterfaceTest.h"
#include "ui/effects/BetterShadow.h"
#include "ui/effects/Gradient.h"

namespace Zephrun {
namespace {

class Effects : public InterfaceTest {
protected:
    template <class T>
    static T& Find() {
        return *Scenes::FindFirst<T>();
    }
    // Runs the effect, written as in a layout file, on vertices at these points.
    std::vector<MeshVertex> Apply(const std::string& effect, const std::vector<glm::vec2>& points) {
        Scenes::Unload("test");
        RunFrames(1);
        Show("<image>" + effect + "</image>");
        std::vector<MeshVertex> vertices;
        for (const glm::vec2& point : points) vertices.push_back({.Position = {point, 0}});
        Find<MeshEffect>().ModifyMesh(vertices);
        return vertices;
    }
    const InterfaceQuads& Quads() {
        m_hasChanged = false;
        Graphic& graphic = Find<Graphic>();
        return graphic.FinalQuads(*graphic.Get<Rectangle>(), 1, m_hasChanged);
    }

    bool m_hasChanged = false;
};

TEST_F(Effects, ArcAndShearMoveVertices) {
    // The arc takes the pivot 0.5 as a length, so its middle is at x = 0.5.
    const std::vector<glm::vec2> line{{-49.5f, 0}, {0.5f, 10}, {50.5f, 0}};
    const std::vector<glm::vec2> upright{{5, 0}, {5, 10}, {5, 20}};
    const std::tuple<const char*, std::vector<glm::vec2>, std::vector<glm::vec2>> cases[] = {
        {"<Arc m_angle='90'/>", line, {{-45.016f, -18.646f}, {0, 10}, {45.016f, -18.646f}}},
        {"<Arc m_angle='-90'/>", line, {{-45.016f, 18.646f}, {0, 10}, {45.016f, 18.646f}}},
        {"<Arc m_mode='ForceRadius' m_angle='1' m_radius='100'/>",
         line,
         {{-47.943f, -12.242f}, {0, 10}, {47.943f, -12.242f}}},
        {"<Arc m_mode='ForceBoth' m_angle='180' m_radius='20'/>", line, {{-20, -20}, {0, 10}, {20, -20}}},
        {"<Arc m_mode='ForceRadius' m_angle='0.9'/>", line, line},
        {"<Arc m_mode='ForceRadius' m_angle='1' m_radius='0'/>", line, line},
        {"<Arc m_angle='90'/>", upright, upright},
        {"<Shear m_horizontal='1'/>", upright, {{-5, 0}, {5, 10}, {15, 20}}},
        {"<Shear m_horizontal='1' m_vertical='0.5'/>", {{0, 0}, {20, 10}}, {{-5, -5}, {25, 15}}},
    };
    for (const auto& [effect, points, expected] : cases) {
        const std::vector<MeshVertex> vertices = Apply(effect, points);
        for (std::size_t i = 0; i < points.size(); ++i)
            EXPECT_LT(glm::distance(glm::vec2(vertices[i].Position), expected[i]), 0.01f) << effect << i;
    }
}

TEST_F(Effects, GradientBlendsAlongItsDirection) {
    const std::pair<std::string, std::array<int, 3>> cases[] = {
        {"m_direction='0 0'", {0, 100, 200}},   {"m_direction='0 -3'", {200, 100, 0}},
        {"m_offset='0.5'", {100, 200, 200}},    {"m_scale='2'", {50, 100, 150}},
        {"m_scale='0'", {255, 255, 255}},       {"m_scale='-1'", {255, 255, 255}},
        {"m_direction='1 0'", {255, 255, 255}}, // no extent
    };
    for (const auto& [settings, reds] : cases) {
        const std::vector<MeshVertex> vertices = Apply(
            "<Gradient m_start='#000000' m_end='#C80000' " + settings + "/>", {{5, 0}, {5, 10}, {5, 20}});
        for (int i = 0; i < 3; ++i) EXPECT_FLOAT_EQ(vertices[i].Tint.R * 255, reds[i]) << settings;
    }
}

TEST_F(Effects, GradientKeepsATextsOutlineAndRebuildsForANewColour) {
    Show("<text text='A' color='#00FF00' outline='#000080'><Gradient m_start='#FF0000' "
         "m_end='#FF0000'/></text>");
    EXPECT_EQ(Quads().Vertices.front().Tint, Color::Rgb(0x000080));
    EXPECT_EQ(Quads().Vertices.back().Tint, Color(1, 0, 0));
    Find<Gradient>().SetStartColour(Color(1, 0, 0));
    Quads();
    EXPECT_FALSE(m_hasChanged);
    Find<Gradient>().SetStartColour(Color(0, 0, 1));
    EXPECT_EQ(Quads().Vertices.back().Tint, Color(0, 0, 1));
}

TEST_F(Effects, GradientReplacesTheAlphaOfItsGraphic) {
    Show("<image color='#00FF0000'><Gradient m_start='#FF0000' m_end='#FF0000'/></image>");
    EXPECT_EQ(Quads().Vertices.front().Tint * Find<Graphic>().FinalTint(), Color(1, 0, 0));
}

TEST_F(Effects, ASlantedGraphicIsNotSnappedToPixels) {
    Show("<image><Shear m_horizontal='0.2'/></image>");
    EXPECT_FALSE(Quads().CanSnap);
}

TEST_F(Effects, ChevronBarWritesTheFractionOfItsWidth) {
    const std::string bar = "<ProgressLadderChevronBar/>";
    EXPECT_EQ(Apply(bar, {{-10, 0}, {0, 7}, {30, 0}})[1].Coordinates[1], glm::vec2(0.25f, 0));
    EXPECT_EQ(Apply(bar, {{5, 0}, {5, 7}})[1].Coordinates[1], glm::vec2(0)) << "no width";
}

TEST_F(Effects, BetterShadowRemovesItselfWithoutTheDetailedInterface) {
    for (const bool isDetailed : {false, true}) {
        Show(std::string("<object><SupportedDevices/><SupportedFeatures><m_features>") +
             "<item m_featureType='DetailedUI' m_supportedDevices='" + (isDetailed ? "-1" : "0") +
             "'/></m_features></SupportedFeatures></object><image name='it' "
             "active='false'><BetterShadow/></image>");
        Object& image = *Find<Canvas>().Owner().FindDescendant("it");
        image.SetActive(true);
        EXPECT_EQ(Quads().Vertices.size(), isDetailed ? 16u : 8u);
        RunFrames(1);
        EXPECT_EQ(image.Get<BetterShadow>() != nullptr, isDetailed);
        Scenes::Unload("test");
        RunFrames(1);
    }
}

} // namespace
} // namespace Zephrun
