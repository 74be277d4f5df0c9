/*
 * Plays the menu, a run, its results and a boss fight while the sound is rendered into memory, and
 * checks that no sample reaches full scale. RecordedGame renders one frame's worth of sound after
 * each frame of the game, so the recording keeps pace with the play. After each part, the test
 * takes the samples and the list of started clips together. If a folder is given, it plays
 * everything three times, with a different volume muted each time, and writes the parts to files.
 */
#include "content/scoring/Dashing.h"
#include "platform/files/Files.h"
#include "platform/sound/SoundClip.h"
#include "platform/sound/SoundDevice.h"
#include "platform/sound/SoundOutput.h"
#include "platform/text/Format.h"
#include "runner/character/Team.h"
#include "tests/Autopilot.h"
#include "tests/EventFixtures.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

using namespace Zephrun;

// Plays the game and records OpenAL's real mix of it, without one of the mixer volumes.
class RecordedGame : public GameDriver {
public:
    static constexpr int Rate = 32000; // that of the game's clips

    explicit RecordedGame(std::string mutedVolume) : m_mutedVolume(std::move(mutedVolume)) {
        SoundOutput& output = Engine::State<SoundOutput>();
        m_device = &output.OpenLoopback(Rate);
        // The time follows from the samples recorded so far: 48000 of them give 1.50. It starts at
        // 0 again after Take(), so TakeClips() has to be called along with it. The callback keeps
        // a pointer to this object, which therefore must not move.
        output.OnClipStarted = [this](const SoundClip& clip) {
            m_clips += Format("{0:0.00} {1}\n", static_cast<double>(m_left.size()) / Rate, clip.Name());
        };
    }

    void RunFrame() override {
        GameDriver::RunFrame();
        SoundOutput& output = Engine::State<SoundOutput>();
        // Repeated after every frame and before Update(), so that a volume the game has just set
        // is not heard.
        if (!m_mutedVolume.empty()) output.SetDecibels(m_mutedVolume, SoundOutput::SilentDecibels);
        output.Update();
        constexpr int frameRate = 60;
        ++m_frames;
        // A frame lasts 533 1/3 samples. The difference between the rounded totals gives 533, 533
        // and 534, so three frames make exactly 1600 and no error builds up.
        std::vector<float> stereo(2 * (m_frames * Rate / frameRate - (m_frames - 1) * Rate / frameRate));
        m_device->Render(stereo);
        for (std::size_t i = 0; i < stereo.size(); i += 2)
            m_left.push_back(stereo[i]); // both sides are equal
    }

    // Returns what was recorded since the last call.
    std::vector<float> Take() { return std::exchange(m_left, {}); }
    // The clips that started since the last call, with their times in the recording.
    std::string TakeClips() { return std::exchange(m_clips, {}); }

private:
    const std::string m_mutedVolume;
    SoundDevice* m_device = nullptr;
    int64_t m_frames = 0;
    std::vector<float> m_left;
    std::string m_clips;
};

// tools/record_play.sh sets the folder for the recording. Without one, this only looks for clipping.
TEST(RecordedPlay, TheMixNeverClips) {
    const char* const folder = std::getenv("ZEPHRUN_RECORDING");
    // The name says what is left to hear, so "_music" goes with the muted effects.
    const struct {
        std::string Name, MutedVolume;
    } mixes[] = {{"", ""}, {"_music", "sfxVolume"}, {"_effects", "musicVolume"}};
    for (const auto& [name, mutedVolume] : std::span(mixes).first(folder ? 3 : 1)) {
        RecordedGame game(mutedVolume);
        const auto endPart = [&, &name = name](const std::string& part) {
            const std::vector<float> samples = game.Take();
            const std::string clips = game.TakeClips();
            // Needs at least one sample, so frames must have run since the last part.
            const auto [lowest, highest] = std::ranges::minmax_element(samples);
            // The lowest sample is negated so that both directions count: -0.98 and 0.7 give a
            // peak of 0.98, which passes, while 1 fails.
            EXPECT_LT(std::max(-*lowest, *highest), 1) << "in the " << part;
            if (!folder) return;
            const std::string file = folder + ("/" + part);
            // The file holds the bare floats, without a header, so a reader has to know the rate
            // and that there is one channel.
            const std::string_view bytes(reinterpret_cast<const char*>(samples.data()),
                                         samples.size() * sizeof(float));
            platform::Files::WriteWhole(file + name + ".f32", bytes);
            // Has no suffix for the mix, so each mix writes this list anew.
            platform::Files::WriteWhole(file + ".txt", clips);
        };
        game.Start();
        game.RunFor(5);
        game.TapAndWait("start");
        game.RunFor(5);
        endPart("menu");

        game.StartRun();
        Autopilot autopilot(game);
        autopilot.SetSeeksPrizes(true);
        autopilot.PlayFor(20);
        Dashing::Instance()->RequestInstantDash();
        autopilot.PlayFor(20);
        endPart("run");

        // Ends the run at a fixed point, as the autopilot might otherwise go on for long.
        Team::RunningCharacter()->KillPlayer();
        game.RunUntil([] { return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::results; });
        game.RunFor(10);
        endPart("results");

        game.StartEventRun(MakeEventWith("boss", "vorbek"));
        autopilot.PlayFor(40);
        endPart("boss");
    }
}

} // namespace
