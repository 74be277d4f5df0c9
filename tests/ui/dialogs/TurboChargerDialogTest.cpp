#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

TEST_F(GameTest, TheTurboDialogOffersTheTurboWhileNoneIsRunning) {
    ReplaceData(
        "scenes/pages/s_dialog_turbo_charger.xml",
        "<page kind='Dialog' id='turbo_charger' class='TurboChargerDialog'"
        " m_onNoBoosterActive='offer.SetActive(true)' m_onBoosterActive='running.SetActive(true)'>"
        "<group rect='fill'><text name='offer' active='false' text='offer'/>"
        "<text name='running' active='false' text='running'/><button name='close' "
        "rect='center 0 0 200 100' onClick='page.TriggerTurboChargeAd(); page.Close()'/></group></page>");
    Start();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::turbo_charger);
    WaitForPages();
    EXPECT_TRUE(IsVisible("offer"));
    EXPECT_FALSE(IsVisible("running"));
    Tap("close");
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
