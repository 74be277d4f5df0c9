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

} // namespace
