#include "platform/drawing/pictures/Workers.h"
#include "platform/files/SettingsFile.h"
#include "platform/interface/CanvasPainter.h"
#include "platform/objects/Layers.h"
#include "screens/landing/MenuHud.h"
#include "screens/team/CharacterSelectPage.h"
#include "shell/LayerNames.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguageState.h"
#include "shell/text/PQLanguageStrings.h"
#include "shell/text/PQLanguageUtilities.h"
#include "shell/time/TimeDelta.h"
#include "shell/time/TimeScaler.h"
#include "tests/AllocationCount.h"
#include "tests/platform/interface/InterfaceTest.h"
#include "ui/backkey/AndroidBackButtonManager.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/loading/GuiPageRegistry.h"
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
    EXPECT_EQ(Texts(), "信使|商店|设置|灯灵|活动|任务|开跑|0|0|信箱|");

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

TEST_F(FirstPages, LeadOnWhereverTheSplashIsTouched) {
    Tap("eyes");
    RunFrames(90);
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

TEST_F(FirstPages, OpenTheTeamBuilderOnTheRunnerThatWasTouched) {
    Tap("start");
    RunFrames(90);
    using enum CharacterSelectPage::SelectMode;
    for (const auto& [slot, mode] :
         {std::pair("left", CharacterLeft), {"right", CharacterRight}, {"centre", CharacterCentre}}) {
        Tap(slot);
        EXPECT_EQ(CharacterSelectPage::ScreenSelectMode(), mode);
    }
}

TEST_F(FirstPages, BringTheMenuBarBackWithItsInbox) {
    Tap("start");
    RunFrames(90);
    GuiPageRegistry::Instance()->GetGuiPageIfLoaded<MenuHud>()->ShowTickets();
    RunFrames(1);
    EXPECT_TRUE(Texts().ends_with("|0|0|0|"));
    Tap("back");
    RunFrames(90);
    EXPECT_EQ(Texts(), "开始|");
    Tap("start");
    RunFrames(90);
    EXPECT_TRUE(Texts().ends_with("|0|0|信箱|"));
}

TEST_F(FirstPages, GiveAMessageTheRoomThatItNeedsAndOnlyItsButtons) {
    DialogGeneralInformation::DisplayProperties message;
    message.m_informationLabelID = LanguageStringIdentifier::LEGAL_DISCLOSURE_BODY_OVERAGE_ROW_GP;
    message.m_confirmationLabelID = LanguageStringIdentifier::LABEL_ARE_YOU_SURE;
    message.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    message.m_negativeButtonEnabled = message.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(message, false);
    RunFrames(60);
    const Object& page = DialogSystem::Instance()->CurrentPage()->Owner();
    const auto corners = [&](const char* name) {
        return page.FindDescendant(name)->Get<Rectangle>()->WorldCorners();
    };
    const auto top = [&](const char* name) { return corners(name)[1].y; };
    const auto bottom = [&](const char* name) { return corners(name)[0].y; };
    EXPECT_GT(bottom("paragraph"), top("confirmation"));
    EXPECT_GT(bottom("confirmation"), top("confirm"));
    EXPECT_GT(bottom("confirm"), bottom("panel"));
    EXPECT_FALSE(page.FindDescendant("heading")->IsActive());

    PressBack(); // there is no way out but the answer
    Tap("confirm");
    RunFrames(60);
    EXPECT_EQ(Texts(), "开始|");
}

TEST_F(FirstPages, AllocateNothingWhileEverythingOnThemMoves) {
    Tap("start");
    CanvasPainter painter;
    const auto watch = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            RunFrames(1);
            painter.Paint();
            Workers::Get().Wait();
        }
    };
    watch(200);
    const AllocationCount allocations;
    watch(400);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

// Fingers and the back key, faster than any fade.
TEST_F(FirstPages, SurviveAnImpatientPlayer) {
    Random::Seed(3);
    for (int step = 0; step < 600; ++step) {
        const glm::vec2 places[] = {
            {360, 130}, {54, 1224}, {220, 430}, {654, 900}}; // start, back, cancel, close
        if (Random::Range(0, 3) == 0) {
            AndroidBackButtonManager::Instance()->BackToExit();
        } else {
            Input::Device().Press(0, places[Random::Range(0, 4)]);
            RunFrames(1);
            Input::Device().Lift(0);
        }
        RunFrames(Random::Range(2, 5), 0.04);
    }
    RunFrames(90);
    if (!DialogSystem::Instance()->Empty() || MenuSystem::Instance()->CanMoveBack()) PressBack();
    EXPECT_EQ(Texts(), "开始|");
    EXPECT_FALSE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::dialog_background));
    Tap("start");
    RunFrames(90);
    EXPECT_TRUE(Texts().ends_with("|开跑|0|0|信箱|"));
}

TEST_F(FirstPages, TakeNoTouchWhileAPurchaseIsOnItsWay) {
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::purchase_blocker);
    RunFrames(30);
    Tap("start");
    RunFrames(90);
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::splash);
}

} // namespace
