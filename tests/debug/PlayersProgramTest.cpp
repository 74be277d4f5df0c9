/*
 * Without the development build, the settings offer no button for the debug menu, and even direct
 * requests for the page debug and the dialog level_adjus leave the player on the settings page.
 */
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class PlayersProgram : public GameTest {};

TEST_F(PlayersProgram, HasNoDebugMenu) {
    Start();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::settings);
    WaitForPages();
    EXPECT_FALSE(IsVisible("debugMenu"));
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::debug);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::level_adjus);
    RunFor(1);
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::settings);
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
