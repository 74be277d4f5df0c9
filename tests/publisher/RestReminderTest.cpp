#include "platform/interface/Rectangle.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "tests/GameTest.h"

namespace {

using namespace Zephrun;

class RestReminder : public GameTest {
protected:
    static void PlayFor(int minutes) {
        for (int i = 0; i < minutes; ++i) MarovoSDKUtil::Instance().ShowAntiAddiction();
    }
    static bool IsAbove(std::string_view element) {
        const auto cornersOf = [](std::string_view path) {
            return Scenes::FindObject(path)->Get<Rectangle>()->WorldCorners();
        };
        return cornersOf("rest reminder/canvas/SafeZone/place")[0].y > cornersOf(element)[1].y;
    }
};

TEST_F(RestReminder, ComesOnceAnHourAboveTheBarsOfMenusAndRuns) {
    Start();
    TapAndWait("start");
    PlayFor(59);
    EXPECT_FALSE(Shows("已经玩了"));
    PlayFor(1);
    RunFor(1);
    EXPECT_TRUE(Shows("已经玩了1小时，"));
    EXPECT_TRUE(IsAbove("info/SafeZone/bar/rings"));
    Photograph("build/rest_landing.png");
    RunFor(9);
    EXPECT_FALSE(Shows("已经玩了"));

    StartRun();
    PlayFor(60);
    RunFor(1);
    EXPECT_TRUE(Shows("已经玩了2小时，"));
    EXPECT_TRUE(IsAbove("ingame HUD/SafeZone/Upper HUD/rings"));
    Photograph("build/rest_run.png");
}

TEST_F(RestReminder, CountsFromTheLastRest) {
    Start();
    TapAndWait("start");
    PlayFor(59);
    PassTime(std::chrono::hours(2)); // the machine sleeps
    PlayFor(1);                      // before the first touch
    RunFor(1);
    EXPECT_FALSE(Shows("已经玩了"));

    TapAndWait("settings");
    PlayFor(40);
    PassTime(std::chrono::hours(2));
    RunFor(1);
    TapAndWait("back");
    PlayFor(20);
    RunFor(1);
    EXPECT_FALSE(Shows("已经玩了"));

    // The game stays open, and nobody touches it.
    for (int minute = 0; minute < 35; ++minute) {
        PassTime(std::chrono::minutes(1));
        PlayFor(1);
    }
    RunFor(10);
    Tap("settings");
    PlayFor(10);
    RunFor(1);
    EXPECT_FALSE(Shows("已经玩了"));
}

} // namespace
