#include "Mixer.h"

#include "Element.h"
#include "Loudness.h"
#include "Reverb.h"
#include "Voice.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

namespace synth {
namespace {

constexpr int highestPeak = -6;       // in dB; leaves room for the sounds that play at the same time
constexpr double inaudibleTail = -54; // in dB below the peak
constexpr double tailFade = 0.01;     // in seconds
constexpr double rumbleHertz = 25;
constexpr double rumbleSettlingTime = 0.2;

Signal PlayTrack(const Track& track) {
    // A tune repeats a few dozen different notes, so each is computed once.
    std::map<std::array<long, 3>, Signal> played;
    Signal signal;
    for (const Note& note : track.Notes) {
        const std::array key{std::lround(note.Pitch * 100), std::lround(note.Slide * 100),
                             std::lround(note.Length * 1000)};
        Signal& samples = played[key];
        if (samples.empty()) samples = PlayNote(track.Layers, note);
        MixInto(signal, samples, FromDecibels(note.Gain), ToSamples(note.Start));
    }
    return signal;
}

// Removes any constant offset, and what is too low to hear.
void RemoveRumble(Signal& signal) {
    Filter filter;
    filter.Tune(rumbleHertz, std::sqrt(0.5));
    signal.resize(signal.size() + ToSamples(rumbleSettlingTime));
    for (float& sample : signal) sample = static_cast<float>(filter.Process(sample).High);
}

// Adds what rings past the end to the start, where it would sound if the notes were played again.
void WrapTail(Signal& signal, size_t length) {
    for (size_t i = length; i < signal.size(); ++i) signal[i % length] += signal[i];
    signal.resize(length);
}

void TrimTail(Signal& signal) {
    const double threshold = Peak(signal) * FromDecibels(inaudibleTail);
    size_t end = signal.size();
    while (std::abs(signal[end - 1]) < threshold) --end;
    const size_t fade = ToSamples(tailFade);
    signal.resize(end + fade);
    for (size_t i = 0; i < fade; ++i) signal[signal.size() - 1 - i] *= static_cast<float>(i) / fade;
}

void SetLevel(Signal& signal, const Score& score) {
    const double loudness = score.LoopLength ? MeanLoudness(signal) : HighestLoudness(signal);
    const double gain = FromDecibels(score.Level - loudness);
    for (float& sample : signal) sample *= static_cast<float>(gain);
    const double excess = ToDecibels(Peak(signal)) - highestPeak;
    if (excess <= 0) return;
    Fail(score.Place, "the sound peaks above " + std::to_string(highestPeak) + " dB; lower its level to " +
                          std::to_string(static_cast<int>(std::floor(score.Level - excess))));
}

} // namespace

Signal Mix(const Score& score) {
    Signal mix, reverbInput;
    for (const Track& track : score.Tracks) {
        const Signal signal = PlayTrack(track);
        const double loudness = HighestRms(signal);
        if (loudness == 0) Fail(track.Place, "the track is silent");
        const double gain = FromDecibels(track.Level) / loudness;
        MixInto(mix, signal, gain);
        if (track.Reverb > 0) MixInto(reverbInput, signal, gain * track.Reverb);
    }
    if (!reverbInput.empty()) MixInto(mix, Reverberate(reverbInput, score.Room), 1);
    RemoveRumble(mix);
    if (score.LoopLength)
        WrapTail(mix, ToSamples(*score.LoopLength));
    else
        TrimTail(mix);
    SetLevel(mix, score);
    return mix;
}

} // namespace synth
