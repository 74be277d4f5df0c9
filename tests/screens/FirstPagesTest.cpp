#include "platform/files/SettingsFile.h"
#include "platform/objects/Layers.h"
#include "shell/LayerNames.h"
#include "shell/text/PQLanguageState.h"
#include "shell/text/PQLanguageStrings.h"
#include "shell/text/PQLanguageUtilities.h"
#include "shell/time/TimeDelta.h"
#include "shell/time/TimeScaler.h"
#include "tests/platform/interface/InterfaceTest.h"
#include "ui/backkey/AndroidBackButtonManager.h"
#include "ui/scene/GuiInitializer.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

// The game's own pages, touched as a player would.
class FirstPages : public InterfaceTest {
protected:
    FirstPages() {
        Resources::AddFolder(SOURCE_FOLDER "/data");
        Layers::SetNames(LayerNames::All);
        Object& common = Object::Make("common");
        common.Add<TimeScaler>();
        common.Add<TimeDelta>();
        common.Add<PQLanguageState>();
        common.Add<PQLanguageStrings>();
        common.Add<PQLanguageUtilities>();
        Scenes::Load("s_gui");
        GuiInitializer::OpenPages();
        RunFrames(90);
    }

    static std::string Texts() {
        std::string all;
        for (const std::string& text : VisibleTexts()) all += text + "|";
        return all;
    }
    void PressBack() {
        AndroidBackButtonManager::Instance()->BackToExit();
        RunFrames(90);
    }
};

TEST_F(FirstPages, LeadFromTheSplashToTheLandingPageAndBackToTheQuestion) {
    EXPECT_EQ(Texts(), "开始|");
    Tap("start");
    RunFrames(90);
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
    EXPECT_EQ(Texts(), "信使|商店|设置|灯灵|活动|开跑|0|0|信箱|");

    PressBack();
    EXPECT_EQ(Texts(), "开始|");
    PressBack();
    EXPECT_EQ(Texts(), "开始|离开游戏|确定要离开吗？\n你的进度已经保存。|再玩一会|离开|");
    PressBack();
    EXPECT_EQ(Texts(), "开始|");

    PressBack();
    Tap("confirm");
    EXPECT_TRUE(m_engine.IsQuitting());
}

TEST_F(FirstPages, WaitForTheNetwork) {
    const std::string question = "开始|没有网络|现在连不上服务器。\n请检查网络，稍后再试。|退出|再试一次|";
    SettingsFile::Override("device.network", "none");
    RunFrames(90);
    EXPECT_EQ(Texts(), question);
    Tap("close");
    RunFrames(90);
    EXPECT_EQ(Texts(), question);
    SettingsFile::Override("device.network", "local");
    PressBack();
    EXPECT_EQ(Texts(), "开始|");
}

TEST_F(FirstPages, EndTheGameTwoSecondsAfterALogOut) {
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::ZNLogutOut);
    RunFrames(110);
    EXPECT_FALSE(m_engine.IsQuitting());
    DialogSystem::Instance()->CurrentPage()->Close();
    RunFrames(15);
    EXPECT_TRUE(m_engine.IsQuitting());
}

TEST_F(FirstPages, TakeNoTouchWhileAPurchaseIsOnItsWay) {
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::purchase_blocker);
    RunFrames(30);
    Tap("start");
    RunFrames(90);
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::splash);
}

} // namespace
