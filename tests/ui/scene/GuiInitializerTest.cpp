#include "ui/scene/GuiInitializer.h"

#include "tests/ui/PageTest.h"
#include "ui/loading/GuiPageLoader.h"

namespace {

using namespace Zephrun;
using Menu = MenuPageIdentifier;

class StartOfTheInterface : public PageTest {
protected:
    StartOfTheInterface() {
        for (const char* id : {"splash", "landing"}) {
            WriteScene("s_menu_" + std::string(id), "<page kind='Menu' id='" + std::string(id) + "'/>");
        }
        WriteScene("s_overlay_info", "<page kind='Overlay' id='info'/>");
        WriteScene("s_gui", R"(<object><GuiInitializer m_defaultMenuPageIdentifier="splash"
                                                       m_alwaysLoadedOverlays="info"/></object>)");
    }
    MenuSystem& m_menus = *MenuSystem::Instance();
};

TEST_F(StartOfTheInterface, OpensOnceAsSoonAsBothSidesAreReady) {
    GuiInitializer::OpenPages(); // before the scene is there
    Scenes::Load("s_gui");
    Settle();
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::splash);
    EXPECT_TRUE(Scenes::IsLoaded("s_overlay_info"));
    EXPECT_FALSE(OverlaySystem::Instance()->AnyOpen());

    m_menus.CloseAllPages();
    Settle();
    GuiInitializer::OpenPages();
    Settle();
    EXPECT_TRUE(m_menus.Empty());
}

TEST_F(StartOfTheInterface, FollowsALinkToAnotherFirstPage) {
    Scenes::Load("s_gui");
    Settle();
    EXPECT_TRUE(m_menus.Empty());
    GuiInitializer::OverrideDefaultPage(Menu::landing);
    GuiInitializer::OverrideDefaultPage(Menu::None);
    GuiInitializer::OpenPages();
    Settle();
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::landing);
    GuiInitializer::OverrideDefaultPage(Menu::splash);
    GuiInitializer::ResetToInitialMenuPage();
    Settle();
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::splash);
}

} // namespace
