#include "presentation/sound/MusicManager.h"

#include "platform/sound/AudioSource.h"
#include "platform/sound/SoundDevice.h"
#include "shell/flow/PauseSystem.h"
#include "shell/settings/GlobalSettings.h"
#include "tests/RunTest.h"
#include "tests/SoundLog.h"
#include "track/builder/TracksManager.h"

namespace {

using namespace Zephrun;

class Music : public RunTest {
protected:
    using Names = SoundLog::Names;
    static constexpr float PausedVolume = 0.4f;

    static MusicManager& Manager() { return *MusicManager::Instance(); }
    static const AudioSource& Source() { return *Manager().Get<AudioSource>(); }
    static float Volume() { return Source().volume; }
    static void ChangeVolume(float target, float fadeTime, float duration, float returnTime) {
        Manager().StartRoutine(Manager().ChangeVolumeOfCurrentMusic(target, fadeTime, duration, returnTime));
    }
    Names Started() { return m_sounds.Take("sounds/music/"); }

    void Pause() {
        PauseSystem::Instance()->RequestPause(true);
        RunUntil([] { return IsVisible("resume"); });
        WaitForPages();
    }
    void Resume() {
        Tap("resume");
        RunUntil([] { return !PauseSystem::IsGamePaused(); });
    }

    SoundLog m_sounds;
};

TEST_F(Music, ATemporaryChangeFadesHoldsAndReturnsAtAnySetting) {
    Start();
    for (const float setting : {1.0f, 0.5f}) {
        GlobalSettings::Instance()->ChangeMusicVolume(setting);
        ChangeVolume(0.5f, 2, 3, 1);
        RunFor(0.5 * setting);
        EXPECT_NEAR(Volume(), 0.75f * setting, 0.02f);
        RunFor(0.5 * setting + 2.9);
        EXPECT_NEAR(Volume(), 0.5f * setting, 0.02f);
        RunFor(0.1 + 0.25 * setting);
        EXPECT_NEAR(Volume(), 0.75f * setting, 0.05f);
        RunFor(1);
        EXPECT_NEAR(Volume(), setting, 0.001f);
    }
    ChangeVolume(0.2f, 0, 1, 1);
    RunFor(3);
    EXPECT_FLOAT_EQ(Volume(), 0.1f) << "a change without a fade never returns";
}

TEST_F(Music, ATransitionFadesOutBeforeItStartsTheNextClip) {
    Start();
    Started();
    Manager().TransitionCurrentMusicToJunctionMusic(0.8f, 1, 0.5f);
    RunFor(0.9);
    EXPECT_NEAR(Volume(), 0.1f, 0.03f);
    EXPECT_EQ(Started(), Names{});
    RunFor(1);
    EXPECT_NEAR(Volume(), 0.8f, 0.04f);
    EXPECT_EQ(Started(), Names{"junction"});
}

TEST_F(Music, FollowsTheGameFromTheMenusThroughARunAndBack) {
    SetRoad(PlainRoad);
    Start();
    EXPECT_EQ(Started(), Names{"menu"});
    for (const std::string zone : {"Zone2", "Zone4_valentines"}) {
        // The zone changes behind the curtain, as it does for an event.
        BeginRun();
        RunFor(0.7);
        TracksManager::Instance()->ResetTrack(0, {zone}, true);
        StartRun();
        EXPECT_EQ(Started(), Names{zone});
        EXPECT_EQ(Volume(), 1);

        Pause();
        EXPECT_EQ(Volume(), PausedVolume);
        Resume();
        RunFor(0.1);
        Pause(); // during the fade
        EXPECT_EQ(Volume(), PausedVolume);
        Resume();
        RunFor(1);
        EXPECT_EQ(Volume(), 1);

        Pause();
        Resume();
        Pause();
        PauseSystem::Instance()->RequestQuit();
        WaitForResults();
        RunFor(2.5);
        EXPECT_EQ(Started(), Names{"menu"});
        EXPECT_EQ(Volume(), 1);
        EXPECT_TRUE(Source().IsPlaying());
    }
}

// Listens to OpenAL's real mix of the game.
class GameMix : public Music {
protected:
    static constexpr int Rate = 24000;
    static constexpr float Audible = 0.01f;

    void Connect() { m_device = &Engine::State<SoundOutput>().OpenLoopback(Rate); }
    void RunFrame() override {
        Music::RunFrame();
        if (!m_device) return;
        Engine::State<SoundOutput>().Update();
        std::array<float, 2 * Rate / 60> samples;
        m_device->Render(samples);
        for (const float sample : samples) m_peak = std::max(m_peak, std::abs(sample));
    }
    float PeakOver(double seconds) {
        m_peak = 0;
        RunFor(seconds);
        return m_peak;
    }

    SoundDevice* m_device = nullptr;
    float m_peak = 0;
};

TEST_F(GameMix, TheSwitchesActAtOnceOnAllSoundsAndSurviveARestart) {
    StartOn(PlainRoad);
    Connect();
    Pause();
    Tap("showSettings");
    RunFor(3);
    EXPECT_GT(PeakOver(0.5), Audible);
    Tap("music");
    Tap("sound");
    RunFrame();
    EXPECT_EQ(PeakOver(0.2), 0);
    m_peak = 0;
    Resume();
    Swipe(Direction::Up);
    RunFor(1);
    EXPECT_EQ(m_peak, 0);

    m_device = nullptr;
    Restart();
    Connect();
    StartRun();
    Pause();
    Tap("showSettings");
    RunFor(3);
    EXPECT_EQ(m_peak, 0);
    Tap("sound");
    EXPECT_GT(PeakOver(0.1), Audible) << "the switch's own sound";
    RunFor(1);
    EXPECT_EQ(PeakOver(0.5), 0);
    Tap("sound");
    Tap("music");
    EXPECT_GT(PeakOver(0.3), Audible);
    EXPECT_EQ(Volume(), PausedVolume);
}

} // namespace
