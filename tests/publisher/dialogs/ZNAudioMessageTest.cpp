#include "publisher/dialogs/ZNAudioMessage.h"
#include "tests/RunTest.h"

namespace {

using namespace Zephrun;

class Subtitle : public RunTest {
protected:
    static bool IsShown(std::string_view text) {
        return ScreenText().find("|" + std::string(text) + "|") != std::string::npos;
    }
};

TEST_F(Subtitle, StaysHalfASecondLongerThanItsVoice) {
    StartOn(PlainRoad);
    RunFor(4); // until the voice of the intro has ended
    ZNAudioMessage::ShowMessage("jump", 2);
    EXPECT_FALSE(IsShown("放马过来！"));
    ZNAudioMessage::ShowMessage("velko_vo_intro", 2);
    RunFor(2.4);
    EXPECT_TRUE(IsShown("放马过来！"));
    RunFor(0.2);
    EXPECT_FALSE(IsShown("放马过来！"));

    ZNAudioMessage::ShowMessage("velko_vo_intro", 2);
    RunFor(1);
    ZNAudioMessage::ShowMessage("velko_vo_dash", 2); // replaces the first one
    EXPECT_FALSE(IsShown("放马过来！"));
    RunFor(2.4);
    EXPECT_TRUE(IsShown("全速冲刺！"));
}

TEST_F(Subtitle, AppearsWhenTheCourierSpeaks) {
    SetRoad(R"(<segment name="Plain-01"/>)");
    Start();
    TapAndWait("start");
    Tap("start");
    RunUntil([] { return IsShown("放马过来！"); });
}

} // namespace
