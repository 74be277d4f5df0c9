#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "tests/GameTest.h"

namespace {

using namespace platform;

class StyleGalleryTest : public GameTest {
protected:
    StyleGalleryTest() {
        Launch("style_gallery");
        RunFor(1);
    }
    static bool IsShown(const std::string& text) { return std::ranges::count(VisibleTexts(), text) > 0; }
    static float Left(const Object& object) { return object.Get<Rectangle>()->WorldCorners()[0].x; }
};

TEST_F(StyleGalleryTest, EachTabShowsOnlyItsOwnContent) {
    const std::pair<const char*, const char*> tabs[] = {{"buttonTab", "grey"},
                                                        {"textTab", "huge"},
                                                        {"colorTab", "coral"},
                                                        {"effectTab", "particles"},
                                                        {"listTab", "goldPrice"}};
    for (const auto& [tapped, unused] : tabs) {
        Tap(tapped);
        Tap(tapped); // a selected tab stays selected
        for (const auto& [tab, content] : tabs) EXPECT_EQ(IsShown(content), tab == tapped) << content;
    }
}

TEST_F(StyleGalleryTest, PriceButtonsReactUnlessDisabled) {
    for (const char* button : {"buyWithGold", "buyWithKorrin", "buyWithMoney", "soldOut"}) Tap(button);
    EXPECT_EQ(Scenes::FindObject("purchases")->Get<Text>()->text, "3");
}

TEST_F(StyleGalleryTest, APriceShowsItsCurrencyAndStaysInsideItsButton) {
    const Object& button = *Scenes::FindObject("buyWithKorrin");
    const Object& icon = *button.FindDescendant("korrinIcon");
    EXPECT_TRUE(icon.IsActive());
    EXPECT_FALSE(button.FindDescendant("goldIcon")->IsActive());

    const float before = Left(icon);
    button.FindDescendant("label")->Get<Text>()->text = "12,500,000";
    RunFrame();
    EXPECT_LT(Left(icon), before);
    EXPECT_GT(Left(icon), Left(button));
}

TEST_F(StyleGalleryTest, AQuietFrameAllocatesNothing) { EXPECT_EQ(CountAllocations(0.5), 0); }

} // namespace
