/*
 * Checks how a rectangle's placement in its parent becomes a position in the world, and what
 * happens to it when the parent changes. The tests build small trees under one parent of 400 by
 * 300 units, change a size, pivot, anchor or parent, and compare world rectangles and anchored
 * positions with fixed numbers. In the world y points up, while a placement counts its distances
 * inwards from the edges it names.
 */
#include "platform/interface/Rectangle.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

class RectangleTest : public EngineTest {
protected:
    static Rectangle& Make(std::string_view placement, Object* parent) {
        Rectangle& rectangle = Object::Make("rectangle", parent).Add<Rectangle>();
        Place(rectangle, placement);
        return rectangle;
    }
    // Apart from Make because ASSERT_TRUE returns from the function on failure and so needs one
    // that returns void.
    static void Place(Rectangle& rectangle, std::string_view text) {
        Placement placement;
        ASSERT_TRUE(FromText(text, placement)) << text;
        rectangle.SetRect(placement);
    }
    // Returns the rectangle in world space as left, bottom, width and height.
    static glm::vec4 WorldRect(const Rectangle& rectangle) {
        const auto corners = rectangle.WorldCorners();
        return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
    }

    // Covers 0, 0 to 400, 300.
    Rectangle& m_parent = Make("center 200 150 400 300", nullptr);
};

TEST_F(RectangleTest, ParsesPlacements) {
    // "fill" takes left, top, right and bottom margins: 10 20 30 40 leaves 400 - 10 - 30 = 360 by
    // 300 - 20 - 40 = 240 units. A "*" stretches that axis and turns its offset into a margin on
    // both sides, so "top 10 20 * 60" is 400 - 2 * 10 = 380 wide. The two last numbers of
    // "topLeft" are the pivot, which does not move the covered area.
    const std::pair<const char*, glm::vec4> cases[] = {
        {"fill", {0, 0, 400, 300}},
        {"fill 10 20 30 40", {10, 40, 360, 240}},
        {"center 0 40 100 60", {150, 160, 100, 60}},
        {"left 10 20 100 60", {10, 140, 100, 60}},
        {"right 10 20 100 60", {290, 140, 100, 60}},
        {"top 10 20 100 60", {160, 220, 100, 60}},
        {"bottomRight 10 20 100 60", {290, 20, 100, 60}},
        {"topLeft 10 20 100 60 0 1", {10, 220, 100, 60}},
        {"top 10 20 * 60", {10, 220, 380, 60}},
        {"left 10 20 100 *", {10, 20, 100, 260}},
    };
    for (const auto& [text, covered] : cases) {
        EXPECT_EQ(WorldRect(Make(text, &m_parent.Owner())), covered) << text;
    }
    Placement placement;
    for (const char* wrong :
         {"", "middle 0 0 1 1", "fill 10", "center 0 0 10", "center * 0 10 10", "fill 0 0 * 0"}) {
        EXPECT_FALSE(FromText(wrong, placement)) << wrong;
    }
}

TEST_F(RectangleTest, FollowsItsParentAtOnce) {
    const Rectangle& row = Make("top 10 20 * 60", &m_parent.Owner());
    const Rectangle& corner = Make("bottomRight 5 5 10 10", &row.Owner());
    // The pivot stays at x = 200, so the parent now reaches from -100 to 500 and the row from -90
    // to 490. No frame runs in between: the grandchild has to be right at once too.
    m_parent.SetSize({600, 300});
    EXPECT_EQ(WorldRect(row), glm::vec4(-90, 220, 580, 60));
    EXPECT_EQ(WorldRect(corner), glm::vec4(475, 225, 10, 10));
    // The parent's position is kept and its left edge moves there, from -100 to 200, which takes
    // the row along to 210.
    m_parent.SetPivot({0, 0.5f});
    EXPECT_EQ(WorldRect(row), glm::vec4(210, 220, 580, 60));
    EXPECT_EQ(corner.AnchoredPosition(), glm::vec2(-10, 10));
}

TEST_F(RectangleTest, AnchoredAndLocalPositionNeverDisagree) {
    Rectangle& rectangle = Make("topLeft 0 0 10 10 0 1", &m_parent.Owner());
    Object& object = rectangle.Owner();
    object.SetLocalPosition(object.LocalPosition() + glm::vec3(30, -40, 5));
    EXPECT_EQ(rectangle.AnchoredPosition(), glm::vec2(30, -40));
    // The top left anchor lies at -200, 150 from the parent's pivot, so 1, 2 gives -199, 152. The
    // depth of 5 has to survive.
    rectangle.SetAnchoredPosition({1, 2});
    EXPECT_EQ(object.LocalPosition(), glm::vec3(-199, 152, 5));
    // New anchors keep the anchored position, so the object jumps by the parent's width of 400.
    rectangle.SetAnchors({1, 1}, {1, 1});
    EXPECT_EQ(object.LocalPosition(), glm::vec3(201, 152, 5));
}

TEST_F(RectangleTest, ReparentingKeepsThePlacementOrTheWorldPose) {
    Rectangle& small = Make("center 200 150 40 30", nullptr);
    Rectangle& rectangle = Make("bottomLeft 1 2 10 10", &m_parent.Owner());
    // The small parent's bottom left corner is at 180, 135. Keeping the local pose keeps the
    // offsets 1 and 2 from it.
    rectangle.Owner().SetParent(&small.Owner(), Object::Keep::LocalPose);
    EXPECT_EQ(WorldRect(rectangle), glm::vec4(181, 137, 10, 10));
    // Without the second argument the world pose is kept, and the anchored position is computed
    // anew: the centre, 181 + 5 and 137 + 5.
    rectangle.Owner().SetParent(&m_parent.Owner());
    EXPECT_EQ(WorldRect(rectangle), glm::vec4(181, 137, 10, 10));
    EXPECT_EQ(rectangle.AnchoredPosition(), glm::vec2(186, 142));

    // A copy keeps the placement and not the world pose: 180 + 186 - 5 = 361.
    const Rectangle& copy = *rectangle.Owner().Copy(&small.Owner()).Get<Rectangle>();
    EXPECT_EQ(copy.AnchoredPosition(), glm::vec2(186, 142));
    EXPECT_EQ(WorldRect(copy), glm::vec4(361, 272, 10, 10));
}

} // namespace
