/*
 * Checks the overlays with the frame rate and the status lines, first through the debug menu and
 * then as bare text components. The menu tests open them from the run tab and follow them through
 * a run and a failing login. The component tests need no menu and feed the texts frames of a
 * chosen length, which makes the expected rate exact.
 */
#include "debug/menu/status/StatusTexts.h"
#include "platform/data/StyleSheet.h"
#include "platform/objects/Time.h"
#include "shell/flow/PauseSystem.h"
#include "tests/debug/DebugMenuTest.h"
#include "tests/platform/interface/InterfaceTest.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class StatusOverlays : public DebugMenuTest {
protected:
    // True only if both are open. A false result can still mean that one is left, so the test that
    // closes them also looks for their texts.
    static bool AreOpen() {
        const OverlaySystem& overlays = *OverlaySystem::Instance();
        return overlays.IsOpen(OverlayPageIdentifier::debug_display) &&
               overlays.IsOpen(OverlayPageIdentifier::debug_status);
    }
};

TEST_F(StatusOverlays, StayOverARunUntilTheyAreClosed) {
    StartInDebugMenu();
    OpenTab("run");
    TapAndWait("showDisplay");
    TapAndWait("showStatus");
    RunFor(1.1);
    Photograph("build/debug_run.png");
    for (const char* text : {"60.00 FPS|", "PQTime: 03/03/27 12:00:", "Version: 3.2.0 - AndroidHi ",
                             "com.zephrun.game - 1234567890 [https://", " - pid:", "****"})
        EXPECT_TRUE(Shows(text)) << text << " in " << ScreenText();
    // The limit is the number of text changes in that time, 4 + 2 = 6. A text rebuilt in every
    // frame would exceed it.
    EXPECT_LE(CountAllocations(2), 6) << "four frame rates and two times";
    BackAndWait();
    BackAndWait();
    StartRun();
    RunFor(3);
    Photograph("build/debug_in_run.png");
    EXPECT_TRUE(AreOpen() && Shows(" FPS|"));

    // The back key belongs to the run.
    BackAndWait();
    EXPECT_TRUE(PauseSystem::Instance()->IsPaused());
    EXPECT_TRUE(AreOpen());

    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::debug);
    WaitForPages();
    OpenTab("run");
    TapAndWait("hideDisplay");
    TapAndWait("hideStatus");
    EXPECT_FALSE(AreOpen() || Shows(" FPS|") || Shows("PQTime"));
}

TEST_F(StatusOverlays, CountDownToTheNextLoginWithoutAServer) {
    SetSetting("gameServer.host", "none");
    StartInDebugMenu();
    OpenTab("run");
    TapAndWait("showStatus");
    // Waiting for 2 before 1 also checks that the number counts down.
    for (const char* status : {"|InErrorLogin2 - pid:-1 T:", "|InErrorLogin1 - pid:-1 T:"})
        RunUntil([&] { return Shows(status); }, 130);
}

class StatusText : public InterfaceTest {
protected:
    static Text& Shown() { return *Scenes::FindFirst<Text>(); }
};

TEST_F(StatusText, MeterIsColouredByItsRate) {
    Show("<text><FPSText/></text>");
    // 29.9 and 30 lie on either side of the change to white, and 30 itself is already white.
    const std::tuple<double, const char*, const char*> cases[] = {
        {9.5, "9.50 FPS", "coral"}, {29.9, "29.90 FPS", "gold"}, {30, "30.00 FPS", "white"}};
    for (const auto& [rate, text, color] : cases) {
        // Runs nearly two seconds at the new rate, so that frames of the former one no longer
        // count: 9.5 gives 9 * 2 = 18 frames of 1/9.5 s, about 1.9 s.
        RunFrames(static_cast<int>(rate) * 2, 1 / rate);
        EXPECT_EQ(Shown().text, text);
        EXPECT_EQ(Shown().color, StyleSheet::GetColor(color)) << text;
    }
    Time::SetScale(0);
    RunFrames(100);
    EXPECT_EQ(Shown().text, "30.00 FPS") << "no game time has passed";
}

TEST_F(StatusText, IsDisabledWithoutATextOnItsObject) {
    Object& object = Object::Make("empty");
    const auto& meter = object.Add<FPSText>();
    const auto& clock = object.Add<PQTimeText>();
    // Both components need a Text beside them and switch themselves off without one.
    RunFrames(100);
    EXPECT_FALSE(meter.IsEnabled() || clock.IsEnabled());
}

} // namespace
