#include "core/unused/motion/AnimationExtensions.h"

#include "platform/animation/Animation.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class FadingClips : public EngineTest {
protected:
    FadingClips() {
        m_engine.AddModule<Animation>();
        auto clip = std::make_shared<Clip>();
        clip->Name = "turn";
        clip->Length = 10;
        clip->Loops = true;
        clip->Tracks.push_back(
            {{}, Property(Object::s_class, "LocalPosition"), {Curve::Line(0, 8, 10, 8)}, {}});
        auto next = std::make_shared<Clip>(*clip);
        next->Name = "next";
        m_player.AddClip(std::move(next));
        m_player.AddClip(std::move(clip));
        m_player.Play("turn");
        RunFrames(1, 0.25);
    }

    Object& m_object = Object::Make("object");
    ClipPlayer& m_player = m_object.Add<ClipPlayer>();
};

TEST_F(FadingClips, StopImmediatelyOrAfterTheFade) {
    EXPECT_EQ(m_object.LocalPosition().x, 8);
    EXPECT_FALSE(AnimationExtensions::Stop(nullptr, "turn", 1).IsRunning());
    EXPECT_FALSE(AnimationExtensions::Stop(&m_player, "other", 1).IsRunning());
    const RoutineHandle fade = AnimationExtensions::Stop(&m_player, "turn", 0.5f);
    RunFrames(1, 0.25);
    EXPECT_EQ(m_object.LocalPosition().x, 4);
    EXPECT_TRUE(m_player.IsPlaying());
    RunFrames(2, 0.25);
    EXPECT_EQ(m_object.LocalPosition().x, 0);
    EXPECT_FALSE(m_player.IsPlaying());
    EXPECT_FALSE(fade.IsRunning());

    m_player.Play("turn");
    AnimationExtensions::Stop(&m_player, "turn");
    EXPECT_FALSE(m_player.IsPlaying());
}

TEST_F(FadingClips, DoNotStopTheNextClip) {
    const RoutineHandle fade = AnimationExtensions::Stop(&m_player, "turn", 0.5f);
    m_player.Play("next");
    RunFrames(1, 0.25);
    EXPECT_FALSE(fade.IsRunning());
    EXPECT_TRUE(m_player.IsPlaying());
}

} // namespace
