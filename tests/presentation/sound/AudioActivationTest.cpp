#include "presentation/sound/AudioActivation.h"

#include "platform/data/Resources.h"
#include "platform/sound/AudioSource.h"
#include "shell/flow/PauseSystem.h"
#include "shell/settings/GlobalSettings.h"
#include "tests/RunTest.h"
#include "tests/SoundLog.h"

namespace {

using namespace Zephrun;

class TriggeredSound : public RunTest {
protected:
    using Names = SoundLog::Names;

    TriggeredSound() {
        // WAV header: 100 Hz, 16-bit, mono, one second.
        constexpr std::string_view head(
            "RIFF\xEC\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x64\0\0\0\xC8\0\0\0\2\0\x10\0data\xC8\0\0\0", 44);
        for (const std::string name : {"a", "b", "c"})
            ReplaceData("test/" + name + ".wav", std::string(head).append(200, '\0'));
    }

    // Makes an object with these components, and the inactive children "one" and "two" as triggers.
    void Make(const std::string& components) {
        const std::string file = "test/speaker" + std::to_string(++m_files);
        ReplaceData(file + ".xml", "<object>" + components +
                                       R"(<object name="one" active="false"/>
                                          <object name="two" active="false"/></object>)");
        Object::DestroyNow(m_speaker.Get());
        m_speaker = &Resources::LoadObject(file)->Copy();
    }
    void MakeLoop() {
        Make(R"(<AudioSource clip="test/a" loop="true"/>
                <AudioActivation m_triggerObject="one" m_reactToPause="true"/>)");
    }
    void Set(std::string_view trigger, bool isActive) {
        m_speaker->FindChild(trigger)->SetActive(isActive);
        RunFrame();
    }
    void Pulse() {
        Set("one", true);
        Set("one", false);
    }
    void Pause() {
        PauseSystem::Instance()->RequestPause(true);
        RunFor(1.5);
    }
    void Resume() {
        PauseSystem::Instance()->RequestUnpause();
        RunUntil([] { return !PauseSystem::IsGamePaused(); });
        RunFrame();
    }
    AudioSource& Source() const { return *m_speaker->Get<AudioSource>(); }
    Names Started() { return m_sounds.Take("test/"); }

    SoundLog m_sounds;
    Ref<Object> m_speaker;
    int m_files = 0;
};

TEST_F(TriggeredSound, StartsOnceAndStopsWithItsTriggerOnlyIfAskedTo) {
    const struct {
        std::string Loop, StopOnDisable;
        bool PlaysOn;
    } cases[] = {{"false", "false", true}, {"true", "false", false}, {"false", "true", false}};
    for (const auto& [loop, stopOnDisable, playsOn] : cases) {
        Make("<AudioSource clip='test/a' loop='" + loop +
             "'/><AudioActivation m_triggerObject='one' m_stopOnDisable='" + stopOnDisable + "'/>");
        Pulse();
        EXPECT_EQ(Source().IsPlaying(), playsOn);
        Set("one", true);
        RunFor(3);
        EXPECT_EQ(Started(), (Names{"a", "a"}));
    }
}

TEST_F(TriggeredSound, ChoosesItsClip) {
    const struct {
        std::string Choice, Clips;
        Names Expected;
    } cases[] = {{"Cycle", "test/a, test/b, test/c", {"b", "c", "a", "b"}},
                 {"Cycle", "", {"c", "c", "c", "c"}},
                 {"UseAudioSource", "test/a, test/b", {"c", "c", "c", "c"}},
                 {"Random", "test/a, test/b", {"b", "a", "a", "b"}}};
    Random::Queue({0.9f, 0.1f, 0.4f, 0.6f});
    for (const auto& [choice, clips, expected] : cases) {
        Make("<AudioSource clip='test/c'/><AudioActivation m_triggerObject='one' m_clipChoice='" + choice +
             "' m_clipsToChooseFrom='" + clips + "'/>");
        for (int i = 0; i < 4; ++i) Pulse();
        EXPECT_EQ(Started(), expected) << choice;
    }
}

TEST_F(TriggeredSound, DrawsItsPitchInSemitones) {
    Make(R"(<AudioSource clip="test/a"/><AudioActivation m_triggerObject="one" m_randomisePitch="true"/>)");
    Random::Queue({0.75f});
    Pulse();
    EXPECT_NEAR(Source().pitch, std::sqrt(2.0f), 0.001f);
}

TEST_F(TriggeredSound, DoesNotStopASoundThatAnotherComponentStartedOnItsSource) {
    Make(R"(<AudioSource clip="test/a" loop="true"/>
            <AudioActivation m_triggerObject="two"/><AudioActivation m_triggerObject="one"/>)");
    Set("two", true);
    Set("two", false);
    Set("one", true);
    m_speaker->FindChild("one")->SetActive(false);
    Set("two", true);
    EXPECT_TRUE(Source().IsPlaying());
}

TEST_F(TriggeredSound, StartsAgainWhenItsPooledObjectIsReused) {
    MakeLoop();
    Set("one", true);
    m_speaker->SetActive(false);
    m_speaker->SetActive(true);
    RunFrame();
    EXPECT_TRUE(Source().IsPlaying());
}

TEST_F(TriggeredSound, FollowsThePauseAndTheSetting) {
    StartOn(PlainRoad);
    GlobalSettings::Instance()->ChangeSfxVolume(0);
    MakeLoop();
    Set("one", true);
    EXPECT_EQ(Source().volume, 0);
    Pause();
    EXPECT_FALSE(Source().IsPlaying());
    GlobalSettings::Instance()->ChangeSfxVolume(1);
    Resume();
    EXPECT_TRUE(Source().IsPlaying());
    EXPECT_EQ(Source().volume, 1);
    EXPECT_EQ(Started(), Names{"a"}) << "it resumes instead of starting again";

    Pause();
    Set("one", false);
    Resume();
    EXPECT_FALSE(Source().IsPlaying()) << "the trigger ended during the pause";
}

TEST_F(TriggeredSound, APausedSoundEndsWithTheRun) {
    StartOn(PlainRoad);
    Make(R"(<AudioSource clip="test/a"/><AudioActivation m_triggerObject="one" m_reactToPause="true"/>)");
    Set("one", true);
    Pause();
    PauseSystem::Instance()->RequestQuit();
    RunFrame();
    EXPECT_FALSE(Source().IsPlaying()) << "although its trigger is still active";
    Set("one", false);
    Set("one", true);
    EXPECT_TRUE(Source().IsPlaying());
}

} // namespace
