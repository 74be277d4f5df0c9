#include "tests/ui/PageTest.h"
#include "ui/commands/OpenPreviousMenuPage.h"
#include "ui/commands/ToggleMenuPage.h"

namespace {

using namespace Zephrun;

class GuardedPage : public MenuPage {
    REFLECTED
public:
    bool CanLeavePage() override { return false; }
};
DESCRIBE(GuardedPage, MenuPage)

class MenuCommands : public PageTest {
protected:
    MenuCommands() {
        for (const Menu page : {Menu::settings, Menu::inbox, Menu::landing, Menu::events}) WritePage(page);
        WritePage(Menu::results, "class='GuardedPage'");
        WriteScene("commands",
                   "<object><OpenPreviousMenuPage/>"
                   "<ToggleMenuPage m_pageToOpen='inbox' m_defaultPreviousPage='events'/></object>");
        Scenes::Load("commands");
        m_menus.MoveToPage(Menu::landing);
        Settle();
    }

    // Runs the command and returns the resulting page.
    template <class Command>
    PageId RunCommand() {
        Scenes::FindFirst<Command>()->OpenPage();
        Settle();
        return m_menus.CurrentPageID();
    }
};

TEST_F(MenuCommands, BackOpensThePreviousPageOrTheDefaultPageOrTheSettings) {
    EXPECT_EQ(RunCommand<OpenPreviousMenuPage>(), Menu::settings);
    EXPECT_EQ(RunCommand<OpenPreviousMenuPage>(), Menu::landing);

    auto& back = *Scenes::FindFirst<OpenPreviousMenuPage>();
    back.PushDefaultPage(Menu::inbox);
    back.PushDefaultPage(Menu::events);
    back.PopDefaultPage();
    EXPECT_EQ(RunCommand<OpenPreviousMenuPage>(), Menu::inbox);
    EXPECT_FALSE(m_menus.CanMoveBack());
    back.PopDefaultPage();
    EXPECT_EQ(back.GetDefaultPage(), Menu::None) << "only one earlier default is remembered";
}

TEST_F(MenuCommands, ToggleOpensThePageAndThenLeavesIt) {
    EXPECT_EQ(RunCommand<ToggleMenuPage>(), Menu::inbox);
    EXPECT_EQ(RunCommand<ToggleMenuPage>(), Menu::landing);

    m_menus.MoveToPage(Menu::inbox, true);
    Settle();
    EXPECT_EQ(RunCommand<ToggleMenuPage>(), Menu::events);
    EXPECT_FALSE(m_menus.CanMoveBack());
}

TEST_F(MenuCommands, APageCanBlockGoingBack) {
    m_menus.MoveToPage(Menu::results);
    Settle();
    EXPECT_EQ(RunCommand<OpenPreviousMenuPage>(), Menu::results);
}

} // namespace
