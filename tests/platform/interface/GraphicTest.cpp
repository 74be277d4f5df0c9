/*
 * Checks when a Graphic rebuilds its quads and what these contain. Quads takes a size and a scale
 * and sets a flag if the result differs from the last one, which spares the caller needless work.
 * Images are checked for their fill and texts for their height, which a column takes over as the
 * height of its row.
 */
#include "platform/interface/Image.h"
#include "tests/platform/interface/InterfaceTest.h"

#include <limits>

namespace {

using namespace platform;

class GraphicTest : public InterfaceTest {
protected:
    template <class T>
    static T& Find(std::string_view name) {
        return *Scenes::FindObject(name)->Get<T>();
    }
    // Returns true if the quads differ from those of the last call.
    static bool HasChanged(Graphic& graphic) {
        bool hasChanged = false;
        graphic.Quads({100, 40}, 1, hasChanged);
        return hasChanged;
    }
};

TEST_F(GraphicTest, RebuildsQuadsOnlyWhenAValueChanges) {
    Show(R"xml(<image name="image"/><text name="text" text="a"/>)xml");
    Image& image = Find<Image>("image");
    Text& text = Find<Text>("text");
    // The first calls build the quads and so always count as a change. They are made here to start
    // from a known state.
    HasChanged(image), HasChanged(text);
    image.color = Color(1, 0, 0); // a tint, which is not part of the quads
    // The result equals the full image from before, so a clamped value must not count as new.
    image.fillAmount = 2;         // clamped to 1
    text.text = "a";
    EXPECT_FALSE(HasChanged(image));
    EXPECT_FALSE(HasChanged(text));
    image.fillAmount = 0.5f;
    text.text = "b";
    EXPECT_TRUE(HasChanged(image));
    EXPECT_TRUE(HasChanged(text));
    // Unlike an image, a text has its colour in the quads, so a new colour is a change.
    text.color = Color(1, 0, 0);
    EXPECT_TRUE(HasChanged(text));
}

TEST_F(GraphicTest, FillAmountCropsAnImage) {
    Show(R"xml(<image name="image"/>)xml");
    Image& image = Find<Image>("image");
    Pixels pixels({2, 2});
    image.sprite = Picture::FromPixels(pixels);
    // Returns the upper right corner, which moves with the fill, or a default vertex if nothing is
    // drawn.
    const auto corner = [&](float amount) {
        image.fillAmount = amount;
        bool hasChanged = false;
        const InterfaceQuads& quads = image.Quads({100, 40}, 1, hasChanged);
        return quads.Vertices.empty() ? InterfaceVertex() : quads.Vertices[2];
    };
    // A quarter of the width 100 is 25. The picture is cropped and not squeezed, so the texture
    // coordinate ends at 0.25 as well.
    EXPECT_EQ(corner(0.25f).Position, glm::vec2(25, 40));
    EXPECT_EQ(corner(0.25f).Coordinates, glm::vec2(0.25f, 1));
    image.fillsUpwards = true;
    EXPECT_EQ(corner(0.5f).Position, glm::vec2(100, 20));
    // A fill that is not a number must show nothing. If it reached the vertex, the comparison
    // would fail, as NaN equals no number.
    EXPECT_EQ(corner(std::numeric_limits<float>::quiet_NaN()).Position.y, 0);
}

TEST_F(GraphicTest, AParagraphIsAsHighAsItsText) {
    // Twenty characters of about 20 units need 400, but the column is 300 wide, so the text breaks
    // into two lines.
    Show(R"xml(<column name="list" rect="top 0 0 300 0">
                 <paragraph name="text" rect="top 0 0 * 0" size="20" text="一二三四五六七八九十一二三四五六七八九十"/>
               </column>)xml");
    const float twoLines = Find<Rectangle>("list").Size().y;
    EXPECT_GT(twoLines, 40);
    EXPECT_EQ(Find<Text>("text").Height(), twoLines);
    Find<Text>("text").text = "一";
    RunFrames(1);
    EXPECT_NEAR(Find<Rectangle>("list").Size().y, twoLines / 2, 0.01f);
}

} // namespace
