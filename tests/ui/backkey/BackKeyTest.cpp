#include "platform/interface/Button.h"
#include "tests/ui/PageTest.h"
#include "ui/backkey/AndroidBackButtonManager.h"

namespace {

using namespace Zephrun;

class BackKey : public PageTest {
protected:
    BackKey() {
        Object::Make("back key").Add<AndroidBackButtonManager>();
        for (const Menu page : {Menu::splash, Menu::landing, Menu::inbox}) WritePage(page);
        WritePage(Menu::settings, "", "<object><button name='CloseButton'/></object>");
        WritePage(Dialog::tickets, "", "<object><button name='buy'/><button name='cancel'/></object>");
        WritePage(Dialog::general_information);
        WritePage(Overlay::info, "m_overlayTarget='Menu'",
                  "<object><OpenPreviousMenuPage m_defaultPage='inbox'/></object>");
    }

    void Press() {
        AndroidBackButtonManager::Instance()->BackToExit();
        Settle();
    }
    // Counts the button's clicks in m_presses.
    void Wire(const GuiPage& page, std::string_view button) {
        auto* wired = page.Owner().FindChild("object/" + std::string(button))->Get<Button>();
        wired->onClick.Add(&m_presses, &Counter::Count);
    }

    struct Counter {
        void Count() { ++Presses; }
        int Presses = 0;
    } m_presses;
};

TEST_F(BackKey, ClicksTheDialogsCancelButtonAndNeverReachesTheMenu) {
    m_menus.MoveToPage(Menu::landing);
    Settle();
    m_dialogs.ShowPage(Dialog::tickets);
    Settle();
    Wire(*m_dialogs.CurrentPage(), "cancel");
    Press();
    EXPECT_EQ(m_presses.Presses, 1);
    m_dialogs.CloseCurrentPage();
    m_dialogs.ShowPage(Dialog::general_information); // has no cancel button, but consumes the key
    Settle();
    Press();
    EXPECT_TRUE(m_dialogs.IsPageOpen(Dialog::general_information));
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::landing);
}

TEST_F(BackKey, GoesBackThroughTheMenusThenAsksToQuit) {
    m_menus.MoveToPage(Menu::splash);
    Settle();
    m_menus.MoveToPage(Menu::landing);
    Settle();
    Press();
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::splash);
    Press();
    EXPECT_EQ(m_dialogs.CurrentPageID(), Dialog::general_information);
}

TEST_F(BackKey, ClicksAMenusCloseButtonIfThereIsNoPreviousPage) {
    m_menus.MoveToPage(Menu::settings);
    Settle();
    Wire(*m_menus.CurrentPage(), "CloseButton");
    Press();
    EXPECT_EQ(m_presses.Presses, 1);
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::settings);
}

TEST_F(BackKey, UsesTheBackCommandOfAnOverlay) {
    OverlaySystem::Instance()->ShowPage(Overlay::info);
    Settle();
    m_menus.MoveToPage(Menu::landing);
    Settle();
    Press();
    EXPECT_EQ(m_menus.CurrentPageID(), Menu::inbox);
    EXPECT_FALSE(m_menus.CanMoveBack());
}

} // namespace
