#include "platform/sound/SoundVoice.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "platform/sound/SoundDevice.h"
#include "platform/sound/SoundOutput.h"
#include "tests/AllocationCount.h"
#include "tests/TestFolder.h"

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
    voice.Settings.Pitch = 2;
    voice.Advance(0.19);
    EXPECT_TRUE(voice.IsPlaying());
    voice.Advance(0.02);
    EXPECT_FALSE(voice.IsPlaying());

    voice.Settings.Pitch = 1;
    voice.Settings.IsLoop = true;
    voice.Play(clip);
    voice.Advance(10.9);
    voice.Settings.IsLoop = false;
    voice.Advance(0.05);
    EXPECT_TRUE(voice.IsPlaying());
    voice.Advance(0.1);
    EXPECT_FALSE(voice.IsPlaying());
}

// Listens to OpenAL's real mix through its loopback device.
class SoundMix : public testing::Test {
protected:
    static constexpr float FullPeak = Loudness / 32768.0f;
    static constexpr int FrameLength = Rate / 50; // in samples

    void Open() { m_device = &m_output.OpenLoopback(Rate); }
    // Runs frames, and returns their peak. The left side is appended to m_heard.
    float Listen(double seconds) {
        float peak = 0;
        for (int frame = 0; frame < seconds * Rate / FrameLength; ++frame) {
            m_output.Update();
            std::array<float, 2 * FrameLength> stereo;
            m_device->Render(stereo);
            for (int i = 0; i < FrameLength; ++i) {
                m_heard.push_back(stereo[2 * i]);
                peak = std::max(peak, std::abs(stereo[2 * i]));
            }
            m_voice.Advance(static_cast<double>(FrameLength) / Rate);
        }
        return peak;
    }
    // A click is a step between two samples that is larger than any within the tone.
    bool HasClicked() const {
        constexpr float steepestStep = FullPeak * 440 * 6.2831853f / Rate;
        return std::ranges::adjacent_find(m_heard, [](float a, float b) {
                   return std::abs(a - b) > 1.2f * steepestStep;
               }) != m_heard.end();
    }

    SoundOutput m_output;
    SoundDevice* m_device = nullptr;
    SoundVoice m_voice{m_output, "musicVolume"};
    std::vector<float> m_heard;
};

TEST_F(SoundMix, AppliesTheVolumeAndTheMixerGain) {
    Open();
    m_voice.Play(MakeTone(10));
    const struct {
        float Volume, Decibels, Gain;
    } cases[] = {{1, 0, 1}, {0.5f, 0, 0.5f}, {1, -20, 0.1f}, {1, SoundOutput::SilentDecibels, 0}, {3, 0, 1}};
    for (const auto& [volume, decibels, gain] : cases) {
        m_voice.Settings.Volume = volume;
        m_output.SetDecibels("musicVolume", decibels);
        Listen(0.04);
        EXPECT_NEAR(Listen(0.1), FullPeak * gain, 0.001f) << volume << " at " << decibels << " dB";
    }
    EXPECT_FALSE(HasClicked());
}

TEST_F(SoundMix, ALoopIsStreamedWithoutAGap) {
    Open();
    const std::shared_ptr<SoundClip> clip = MakeTone(0.5);
    std::vector<int16_t> samples(clip->FrameCount());
    clip->Read(0, samples);
    m_voice.Settings.IsLoop = true;
    m_voice.Play(clip);
    Listen(8);
    for (std::size_t i = 0; i < m_heard.size(); ++i)
        ASSERT_NEAR(m_heard[i], samples[i % samples.size()] / 32768.0f, 0.001f) << "sample " << i;
}

TEST_F(SoundMix, PausingResumingAndStoppingDoNotClick) {
    Open();
    m_voice.Play(MakeTone(10));
    for (void (SoundVoice::*silence)() : {&SoundVoice::Pause, &SoundVoice::Pause, &SoundVoice::Stop}) {
        m_voice.Resume();
        EXPECT_NEAR(Listen(0.12), FullPeak, 0.001f);
        (m_voice.*silence)();
        Listen(0.02);
        EXPECT_EQ(Listen(0.1), 0);
    }
    EXPECT_FALSE(HasClicked());
}

TEST_F(SoundMix, AClipThatStartedBeforeTheDeviceOpenedIsHeard) {
    m_voice.Play(MakeTone(1));
    m_voice.Advance(0.51);
    Open();
    EXPECT_NEAR(Listen(0.55), FullPeak, 0.001f);
    EXPECT_EQ(Listen(0.1), 0);
}

TEST_F(SoundMix, AClipContinuesOnAnotherDevice) {
    Open();
    m_voice.Play(MakeTone(1));
    Listen(0.51);
    Open();
    EXPECT_NEAR(Listen(0.55), FullPeak, 0.001f);
    EXPECT_EQ(Listen(0.1), 0);
}

TEST_F(SoundMix, ASlowFrameDoesNotCutAClipOff) {
    Open();
    m_voice.Play(MakeTone(0.2));
    m_voice.Advance(0.5);
    EXPECT_FALSE(m_voice.IsPlaying());
    Listen(0.16);
    EXPECT_NEAR(Listen(0.02), FullPeak, 0.001f);
}

TEST_F(SoundMix, ALoopContinuesAfterItsQueueHasRunEmpty) {
    Open();
    m_voice.Settings.IsLoop = true;
    m_voice.Play(MakeTone(0.5));
    std::vector<float> stall(2 * 5 * Rate);
    m_device->Render(stall);
    ASSERT_NEAR(stall.back(), 0, 0.001f);
    Listen(4);
    EXPECT_NEAR(Listen(0.02), FullPeak, 0.001f);
}

TEST_F(SoundMix, AClipWaitsForAFreeChannel) {
    Open();
    SoundVoice other(m_output, "sfxVolume");
    other.Settings.Volume = 0;
    while (m_output.FindFreeChannel()) {
        other.Play(MakeTone(0.2));
        other.PlayOut();
    }
    m_voice.Play(MakeTone(1));
    EXPECT_EQ(Listen(0.1), 0);
    EXPECT_NEAR(Listen(0.3), FullPeak, 0.001f);
}

TEST_F(SoundMix, AClipThatStartsSeveralTimesInAFrameIsHeardOnce) {
    Open();
    const std::shared_ptr<SoundClip> clip = MakeTone(1);
    SoundVoice second(m_output, "sfxVolume");
    m_voice.Play(clip);
    m_voice.Play(clip); // replaces the first start, so it is heard
    second.Play(clip);
    EXPECT_NEAR(Listen(0.2), FullPeak, 0.001f);
    second.Advance(0.2);
    EXPECT_TRUE(second.IsPlaying());
    EXPECT_NEAR(Listen(0.2), FullPeak, 0.001f);
    second.Play(clip);
    EXPECT_GT(Listen(0.2), 1.1f * FullPeak) << "it is not the same frame any more";

    m_voice.Play(clip);
    second.Settings.Pitch = 1.5f;
    second.Play(clip);
    EXPECT_GT(Listen(0.2), 1.1f * FullPeak) << "they are a chord";
}

TEST_F(SoundMix, AVoiceIsHeardUnlessAnotherStillPlaysItsClipAsLoudly) {
    Open();
    const std::shared_ptr<SoundClip> clip = MakeTone(1);
    SoundVoice first(m_output, "sfxVolume");
    const auto playBoth = [&] {
        first.Stop();
        m_voice.Stop();
        Listen(0.1);
        first.Play(clip);
        m_voice.Play(clip);
        return Listen(0.1);
    };
    EXPECT_NEAR(playBoth(), FullPeak, 0.001f);
    first.Stop();
    Listen(0.04);
    EXPECT_NEAR(Listen(0.1), FullPeak, 0.001f) << "the first has stopped";

    first.Settings.Volume = 0.1f;
    EXPECT_NEAR(playBoth(), 1.1f * FullPeak, 0.001f) << "the first is quiet";

    first.Settings.Volume = 1;
    m_output.SetDecibels("sfxVolume", SoundOutput::SilentDecibels);
    EXPECT_NEAR(playBoth(), FullPeak, 0.001f) << "the first one's mixer volume is off";
}

TEST_F(SoundMix, ChannelsAreReused) {
    Open();
    const std::shared_ptr<SoundClip> clip = MakeTone(0.2);
    m_heard.reserve(20 * Rate);
    constexpr int count = 100;
    const auto playMany = [&] {
        for (int i = 0; i < count; ++i) {
            m_voice.Play(clip);
            if (i % 2) m_voice.PlayOut();
            ASSERT_GT(Listen(0.04), FullPeak / 2);
        }
        Listen(0.3);
    };
    playMany();
    const AllocationCount allocations;
    playMany();
    EXPECT_LE(allocations.SinceStart(), count) << "only OpenAL allocates, one list node per queued buffer";
    EXPECT_EQ(clip.use_count(), 1);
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
    const std::shared_ptr<SoundClip> clip = load(head, std::string_view("\1\0\2\0\3\0\4\0more", 12));
    EXPECT_EQ(clip->Length(), 4.0 / 8000);
    std::array<int16_t, 3> samples{9, 9, 9};
    clip->Read(2, samples);
    EXPECT_EQ(samples, (std::array<int16_t, 3>{3, 4, 0}));
    Resources::AddFolder(folder.Path());
    const std::shared_ptr<SoundClip> found = Resources::Load<SoundClip>("a");
    Resources::Reset();
    ASSERT_TRUE(found);
    EXPECT_EQ(found->Name(), "a");

    EXPECT_THROW(load("no wave", ""), DataError);
    EXPECT_THROW(load(head.substr(0, 36), ""), DataError);
    EXPECT_THROW(load(head, "1234"), DataError);
    EXPECT_THROW(SoundClip::LoadFile(folder / "missing.wav"), DataError);
}

} // namespace
} // namespace platform
