#include "publisher/dialogs/ZNAudioMessage.h"

#include "platform/interface/Rectangle.h"
#include "tests/RunTest.h"

namespace {

using namespace Zephrun;

class Subtitle : public RunTest {
protected:
    static bool IsShown(std::string_view text) {
        return ScreenText().find("|" + std::string(text) + "|") != std::string::npos;
    }
    static Object& Find(std::string_view name) {
        return *Scenes::FindObject("ingame HUD")->FindDescendant(name);
    }
    static std::array<glm::vec3, 4> CornersOf(std::string_view name) {
        return Find(name).Get<Rectangle>()->WorldCorners();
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

TEST_F(Subtitle, ExistsForEveryVoiceAndLeavesTheScoreFree) {
    StartOn(PlainRoad);
    RunFor(4);
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator(SOURCE_FOLDER "/data/sounds/voices")) {
        const std::string voice = entry.path().stem();
        if (voice == "instruments") continue; // a library
        ++count;
        ZNAudioMessage::ShowMessage(voice, 0.2f);
        RunFor(0.3); // until it has popped in
        ASSERT_TRUE(Find("subtitle").IsActive()) << voice;
        const auto box = CornersOf("box");
        const auto distance = CornersOf("distance");
        EXPECT_LT(box[1].y, distance[0].y) << voice;
        EXPECT_GT(box[0].x, CornersOf("multiplier")[2].x) << voice;
        RunFor(0.5);
        EXPECT_FALSE(Find("subtitle").IsActive()) << voice;
    }
    EXPECT_EQ(count, 22);
}

TEST_F(Subtitle, AppearsWhenTheCourierSpeaks) {
    SetRoad(R"(<segment name="Plain-01"/>)");
    Start();
    TapAndWait("start");
    Tap("start");
    RunUntil([] { return IsShown("放马过来！"); });
}

} // namespace
