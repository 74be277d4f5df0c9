/*
 * Checks how the interface starts: its first page opens when the scene is loaded and the pages
 * have been requested, in whichever order the two happen. The fixture writes small pages and a
 * scene whose GuiInitializer names the first menu page and an overlay to be loaded in advance.
 */
#include "ui/scene/GuiInitializer.h"

#include "platform/interface/PointerSystem.h"
#include "platform/window/Screen.h"
#include "tests/ui/PageTest.h"

namespace {

using namespace Zephrun;

class InterfaceStartUp : public PageTest {
protected:
    InterfaceStartUp() {
        WritePage(Menu::splash);
        WritePage(Menu::landing);
        WritePage(Overlay::info);
        WriteScene("s_gui", R"(<object><PointerSystem/>
                                       <GuiInitializer m_eventSystem="this" m_defaultMenuPageIdentifier="splash"
                                                       m_alwaysLoadedOverlays="info"/></object>)");
    }
};

TEST_F(InterfaceStartUp, OpensTheFirstPagesOnceWhenRequestedAndLoaded) {
    // This early request must be remembered, because nothing asks again before the splash page is
    // expected.
    GuiInitializer::OpenPages(); // before the scene is loaded
    Scenes::Load("s_gui");
    Settle();
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::splash);
    // The overlay is loaded in advance but stays closed until it is needed.
    EXPECT_TRUE(Scenes::IsLoaded("s_overlay_info"));
    EXPECT_FALSE(OverlaySystem::Instance()->AnyOpen());

    m_menus.CloseAllPages();
    Settle();
    // The first pages have been opened already, so another request does nothing, even with no menu
    // page left.
    GuiInitializer::OpenPages();
    Settle();
    EXPECT_TRUE(m_menus.Empty());
}

TEST_F(InterfaceStartUp, TheFirstPageCanBeOverridden) {
    Scenes::Load("s_gui");
    Settle();
    EXPECT_TRUE(m_menus.Empty());
    GuiInitializer::OverrideDefaultPage(Menu::landing);
    // None does not cancel the earlier choice, and the landing page still opens.
    GuiInitializer::OverrideDefaultPage(Menu::None);
    GuiInitializer::OpenPages();
    Settle();
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::landing);
    GuiInitializer::OverrideDefaultPage(Menu::splash);
    GuiInitializer::ResetToInitialMenuPage();
    Settle();
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::splash);
}

TEST_F(InterfaceStartUp, ScalesTheDragThresholdWithPixelDensity) {
    // Set before the scene is loaded, since the threshold is expected one frame after loading.
    Screen::Set({1080, 1920}, 420);
    Scenes::Load("s_gui");
    RunFrames(1);
    EXPECT_EQ(PointerSystem::Current()->dragThreshold, 34);
}

} // namespace
