#include "shell/settings/GlobalSettings.h"

#include "platform/sound/SoundOutput.h"
#include "tests/profile/ProfileTest.h"

namespace {

using namespace Zephrun;

class SoundSettings : public ProfileTest {
protected:
    SoundSettings() {
        RunFrames(1);
        Load();
    }

    static float Gain(const std::string& volume) { return Engine::State<SoundOutput>().GainOf(volume); }

    GlobalSettings& m_settings = Object::Make("settings").Add<GlobalSettings>();
};

TEST_F(SoundSettings, NewPlayerHasFullVolumeAndNoAge) {
    EXPECT_EQ(Live().MusicVolume, 1);
    EXPECT_EQ(Live().SFXVolume, 1);
    EXPECT_EQ(Live().PlayersAge, -1);
    EXPECT_EQ(Live().PlayersAgeRangeMin, -1);
    EXPECT_EQ(Gain("musicVolume"), 1);
}

TEST_F(SoundSettings, VolumeChangeIsAppliedAndSaved) {
    m_settings.ChangeMusicVolume(0);
    EXPECT_EQ(Gain("musicVolume"), 0);
    EXPECT_EQ(Live().MusicVolume, 0);
    PlayerStateWriter("Saving Settings").Dispose();
    Load();
    EXPECT_EQ(m_settings.MusicVolume(), 0);
    EXPECT_EQ(m_settings.SfxVolume(), 1);
}

TEST_F(SoundSettings, MuteLastsUntilAudioIsRestored) {
    m_settings.TemporarilyMuteAudio();
    EXPECT_EQ(Gain("sfxVolume"), 0);
    EXPECT_EQ(m_settings.SfxVolume(), 1);
    m_settings.RestoreMutedAudio();
    EXPECT_EQ(Gain("sfxVolume"), 1);
    EXPECT_LT(Gain("musicVolume"), 0.01f);
    RunFrames(61);
    EXPECT_EQ(Gain("musicVolume"), 1);

    m_settings.TemporarilyMuteAudio();
    m_settings.CancelChanges();
    EXPECT_EQ(Gain("musicVolume"), 1) << "without a fade";
}

} // namespace
