/*
 * Checks which canvases are drawn, in what order and at what size, and how columns and rows lay
 * out their children. Tests build a scene from markup with Show, change components found by name,
 * and then read the visible texts or the rectangles. Most sizes are in canvas units with y
 * pointing up, so places below an upper edge are negative. Layout follows in the next frame, or at
 * once through LayOutNow.
 */
#include "platform/interface/Canvas.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/LineLayout.h"
#include "platform/window/Screen.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

class CanvasTest : public InterfaceTest {
protected:
    using Texts = std::vector<std::string>;
    template <class T>
    static T& Find(std::string_view name) {
        // The name must exist and carry a T, as neither pointer is checked.
        return *Scenes::FindObject(name)->Get<T>();
    }
};

TEST_F(CanvasTest, HidesDisabledAndTransparentElements) {
    Show(R"xml(<group name="page"><text text="a"/>
              <canvas name="part"><text text="b"/></canvas>
              <text name="c" text="c" color="#FFFFFF00"/>
            </group><text text="d"/>)xml");
    EXPECT_EQ(VisibleTexts(), (Texts{"a", "b", "d"}));
    // Disabling the canvas component is enough to hide the text below it, though the object stays
    // active.
    Find<Canvas>("part").SetEnabled(false);
    EXPECT_EQ(VisibleTexts(), (Texts{"a", "d"}));
    Find<CanvasGroup>("page").alpha = 0;
    EXPECT_EQ(VisibleTexts(), Texts{"d"});
    Find<Camera>("camera").SetEnabled(false);
    EXPECT_EQ(VisibleTexts(), Texts{});
}

TEST_F(CanvasTest, SortsByCameraOrderThenCanvasOrderThenAge) {
    Show("");
    // Gives each text its own canvas and camera, so that both orders can be set freely.
    const auto add = [](const char* name, int cameraOrder, int order) {
        Object& object = Object::Make(name);
        object.Add<Rectangle>();
        object.Add<Text>().text = name;
        Canvas& canvas = object.Add<Canvas>();
        canvas.order = order;
        Camera& camera = Object::Make("camera").Add<Camera>();
        camera.order = cameraOrder;
        canvas.SetCamera(&camera);
    };
    // The dialog is added first but drawn last, so age alone would give a wrong order. Among the
    // three canvases of camera order 1, high comes last by its canvas order, and old precedes
    // young by age.
    add("dialog", 3, 0);
    add("old", 1, 0);
    add("high", 1, 5);
    add("young", 1, 0);
    EXPECT_EQ(VisibleTexts(), (Texts{"old", "young", "high", "dialog"}));
}

TEST_F(CanvasTest, FitsTheReferenceSizeAndIsTenWorldUnitsHigh) {
    Show(R"xml(<image name="image" rect="center 0 0 720 1280"/>)xml");
    Find<Camera>("camera").Owner().SetPosition({100, 0, 0});
    Screen::Set({2000, 640});
    RunFrames(1);
    // The scale is the smaller of 2000 / 720 and 640 / 1280, which is 0.5. The canvas is therefore
    // 2000 / 0.5 = 4000 wide and 640 / 0.5 = 1280 high.
    EXPECT_EQ(Find<Rectangle>("canvas").Size(), glm::vec2(4000, 1280));
    const auto corners = Find<Rectangle>("image").WorldCorners();
    EXPECT_NEAR(corners[0].y, -5, 1e-4);
    EXPECT_NEAR(corners[2].y, 5, 1e-4);
    EXPECT_NEAR(corners[2].x - corners[0].x, 10 * 720.0 / 1280, 1e-4);
    // The canvas follows its camera: the left and right edges lie evenly around x = 100, so they
    // add up to 200.
    EXPECT_NEAR(corners[2].x + corners[0].x, 200, 1e-3);
}

TEST_F(CanvasTest, ListsGrowWithTheirActiveRows) {
    Show(R"xml(<column name="list" rect="top 0 100 * 0" before="10" after="20" spacing="5">
              <image name="background"/>
              <image name="a" rect="top 30 0 * 100"/>
              <image name="b" rect="top 0 0 200 50"/>
              <row name="c" rect="top 0 0 0 40">
                <image rect="left 0 0 30 40"/><image rect="left 0 0 30 40"/>
              </row>
            </column>)xml");
    // Gives the upper edge from the middle of the rectangle, relative to the parent's upper edge.
    const auto top = [](std::string_view name) {
        const auto& rectangle = Find<Rectangle>(name);
        return rectangle.AnchoredPosition().y + rectangle.Size().y / 2;
    };
    // The height is 10 before, rows of 100, 50 and 40, two gaps of 5 and 20 after, which makes
    // 230. The background has no rect, so it fills the list and does not count as a row.
    EXPECT_EQ(Find<Rectangle>("list").Size(), glm::vec2(720, 230));
    EXPECT_EQ(Find<Rectangle>("background").Size(), glm::vec2(720, 230));
    EXPECT_EQ(top("list"), -100);
    EXPECT_EQ(top("a"), -10);
    // Above b lie 10 before, the 100 of a and one gap of 5.
    EXPECT_EQ(top("b"), -115);
    EXPECT_EQ(Find<Rectangle>("c").Size().x, 60);
    Scenes::FindObject("a")->SetActive(false);
    Find<VerticalLayout>("list").before = 0;
    Find<VerticalLayout>("list").LayOutNow();
    // Without a and the space before, 50 + 5 + 40 + 20 = 115 remain. The inactive row takes its
    // gap with it.
    EXPECT_EQ(Find<Rectangle>("list").Size(), glm::vec2(720, 115));
    EXPECT_EQ(top("b"), 0);
    EXPECT_EQ(top("list"), -100);
}

TEST_F(CanvasTest, AColumnGlidesToItsNewHeightWhileItsLastRowStays) {
    Show(R"xml(<column name="list" rect="bottom 0 100 200 0" glide="0.2">
              <image name="a" rect="top 0 0 200 100"/><image name="b" rect="top 0 0 200 100"/>
            </column>)xml");
    const auto height = [] { return Find<Rectangle>("list").Size().y; };
    // The column is anchored at the bottom, so b, the last row, must stay here while the upper
    // edge moves.
    const float place = Find<Rectangle>("b").Owner().Position().y;
    EXPECT_EQ(height(), 200);
    for (const bool isShown : {false, true}) {
        Scenes::FindObject("a")->SetActive(isShown);
        const float end = isShown ? 200 : 100;
        RunFrames(1);
        // After one frame the height is still near its start, which is 300 - end: 200 when
        // shrinking to 100, and 100 when growing to 200.
        EXPECT_NEAR(height(), 300 - end, 30);
        for (int frame = 0; frame < 20; ++frame) {
            const float before = std::abs(height() - end);
            RunFrames(1);
            // The distance may never grow, so the glide must not overshoot its end.
            EXPECT_LE(std::abs(height() - end), before);
            EXPECT_NEAR(Find<Rectangle>("b").Owner().Position().y, place, 0.01);
        }
        EXPECT_EQ(height(), end);
    }
}

} // namespace
