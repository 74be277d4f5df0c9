#include "platform/sound/SoundVoice.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "platform/sound/SoundOutput.h"
#include "tests/TestFolder.h"

#include <thread>

#include <SDL.h>

namespace platform {
namespace {

constexpr int Rate = 22050;
constexpr int Loudness = 8000;

std::shared_ptr<SoundClip> MakeTone(double seconds) {
    std::vector<int16_t> samples(static_cast<std::size_t>(seconds * Rate));
    for (std::size_t i = 0; i < samples.size(); ++i) {
        samples[i] = static_cast<int16_t>(Loudness * std::sin(i * 440 * 6.2831853 / Rate));
    }
    return std::make_shared<SoundClip>(std::move(samples), Rate);
}

TEST(SoundVoice, EndsAfterItsLengthWithoutADevice) {
    SoundOutput output;
    SoundVoice voice(output, "sfxVolume");
    const std::shared_ptr<SoundClip> clip = MakeTone(1);
    EXPECT_EQ(clip->Length(), 1);
    voice.Play(clip);
    voice.Advance(0.6);
    EXPECT_TRUE(voice.IsPlaying());

    voice.Pause();
    voice.Advance(5);
    EXPECT_FALSE(voice.IsPlaying());
    EXPECT_TRUE(voice.IsPaused());
    voice.Resume();
    voice.Pitch = 2;
    voice.Advance(0.19);
    EXPECT_TRUE(voice.IsPlaying());
    voice.Advance(0.02);
    EXPECT_FALSE(voice.IsPlaying());

    voice.Pitch = 1;
    voice.IsLoop = true;
    voice.Play(clip);
    voice.Advance(10.9);
    voice.IsLoop = false;
    voice.Advance(0.05);
    EXPECT_TRUE(voice.IsPlaying());
    voice.Advance(0.1);
    EXPECT_FALSE(voice.IsPlaying());
}

// Selects the OpenAL backend that writes its output to a WAV file.
class Recording {
public:
    Recording() {
        Files::WriteWhole(
            m_folder / "conf",
            "drivers = wave\nsample-type = int16\nchannels = stereo\nfrequency = 22050\n[wave]\nfile = " +
                (m_folder / "heard.wav") + "\n");
        setenv("ALSOFT_CONF", (m_folder / "conf").c_str(), 1);
    }

    // The peak sample of the recording.
    int Loudest() const {
        SDL_AudioSpec spec;
        Uint8* bytes = nullptr;
        Uint32 length = 0;
        if (!SDL_LoadWAV((m_folder / "heard.wav").c_str(), &spec, &bytes, &length)) return -1;
        const auto* const samples = reinterpret_cast<const int16_t*>(bytes);
        const int loudest = length ? *std::max_element(samples, samples + length / 2) : 0;
        SDL_FreeWAV(bytes);
        return loudest;
    }

private:
    TestFolder m_folder;
};

TEST(SoundVoice, AppliesItsVolumeAndTheMixerGain) {
    const Recording recording;
    const auto measurePeak = [&](float volume, float decibels) {
        {
            SoundOutput output;
            output.Open();
            EXPECT_TRUE(output.Device());
            output.SetDecibels("musicVolume", decibels);
            SoundVoice voice(output, "musicVolume");
            voice.Volume = volume;
            voice.Play(MakeTone(0.1));
            for (int i = 0; i < 500 && voice.IsPlaying(); ++i) {
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
                voice.Advance(0.005);
            }
            EXPECT_FALSE(voice.IsPlaying());
        }
        return recording.Loudest();
    };
    const int full = measurePeak(1, 0);
    EXPECT_GT(full, Loudness / 2);
    EXPECT_NEAR(measurePeak(0.5f, 0), full / 2, full / 50);
    EXPECT_NEAR(measurePeak(1, -20), full / 10, full / 50);
    EXPECT_LE(measurePeak(1, SoundOutput::SilentDecibels), 1); // the backend dithers
}

TEST(SoundClip, ReadsWaveFiles) {
    const TestFolder folder;
    const auto load = [&](std::string_view head, std::string_view samples) {
        Files::WriteWhole(folder / "a.wav", std::string(head).append(samples));
        return std::static_pointer_cast<SoundClip>(SoundClip::LoadFile(folder / "a.wav"));
    };
    // WAV header: 8000 Hz, 16-bit, mono, 8 bytes of data.
    const std::string_view head("RIFF\x2C\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1F\0\0\x80\x3E\0\0\2\0\x10\0"
                                "data\x08\0\0\0",
                                44);
    EXPECT_EQ(load(head, "12345678")->Length(), 4.0 / 8000);
    Resources::AddFolder(folder.Path());
    const std::shared_ptr<SoundClip> found = Resources::Load<SoundClip>("a");
    Resources::Reset();
    ASSERT_TRUE(found);
    EXPECT_EQ(found->Name(), "a");

    EXPECT_THROW(load("no wave", ""), DataError);
    EXPECT_THROW(SoundClip::LoadFile(folder / "missing.wav"), DataError);
}

} // namespace
} // namespace platform
