/*
 * Renders a note by playing each layer in a Voice of its own and mixing the results. A Voice first
 * works out when it ends, then goes through time in blocks: Advance updates the pitch, harmonics
 * and filters, and the samples of the block pass from the tone or noise through the filters to the
 * volume. Phases and filter states carry over from block to block, so changes of pitch do not
 * break the wave.
 */
#include "Voice.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace synth {
namespace {

constexpr double turn = 2 * std::numbers::pi;
constexpr double hertzOfA4 = 440;
constexpr double defaultRelease = 0.02;
constexpr double endFade = 0.004; // no layer stops abruptly, whatever its envelope
constexpr double slideTime = 0.09;
constexpr double quietestHarmonic = 0.0003; // -70 dB

// Harmonics fade out over this band, so none reaches half the sample rate and aliases.
constexpr double fadeBandStart = 0.42 * sampleRate;
constexpr double fadeBandEnd = 0.48 * sampleRate;

// Envelopes, pitch and filters are updated once per block, which is half a millisecond.
constexpr size_t blockSize = 16;
constexpr double blockTime = static_cast<double>(blockSize) / sampleRate;

// Rises smoothly from 0 at 0 to 1 at 1.
double SmoothStep(double x) {
    x = std::clamp(x, 0.0, 1.0);
    return x * x * (3 - 2 * x);
}

// One layer of one note.
class Voice {
public:
    // The earliest limit ends the layer: its decay, its last volume point, or the note's length
    // plus the release. With a decay of 0.5 and a note of 0.1 s, it ends at 0.5 s, but at 0.15 s
    // if it also has a release of 0.05. A layer without any limit gets the default release, so the
    // end is always finite.
    Voice(const Layer& layer, const Note& note, uint32_t seed) : m_layer(layer), m_note(note), m_noise(seed) {
        if (layer.Decay) m_end = *layer.Decay;
        // A single point is a constant volume and sets no end.
        if (layer.Volume.Points.size() > 1) m_end = std::min(m_end, layer.Volume.Points.back().Time);
        m_release = layer.Release;
        if (std::isinf(m_end) && !m_release) m_release = defaultRelease;
        if (m_release) m_end = std::min(m_end, note.Length + *m_release);
    }

    Signal Play() {
        Signal signal;
        double volume = 0;
        for (double time = 0; time < m_end; time += blockTime) {
            Advance(time);
            // The volume moves in a straight line to its value at the end of the block, because a
            // jump at each block would be heard as a buzz.
            const double volumeStep = (VolumeAt(time + blockTime) - volume) / blockSize;
            for (size_t i = 0; i < blockSize; ++i) {
                const double source = m_layer.Harmonics.empty() ? NextNoise() : NextTone();
                signal.push_back(static_cast<float>(Filtered(source) * volume));
                volume += volumeStep;
            }
        }
        return signal;
    }

private:
    // Must run before VolumeAt in each block, which uses the new tremolo phase. The phases are
    // summed up rather than computed from the time, so that a changing rate does not make them
    // jump.
    void Advance(double time) {
        m_vibratoPhase += turn * m_layer.VibratoRate.At(time) * blockTime;
        m_tremoloPhase += turn * m_layer.TremoloRate.At(time) * blockTime;
        // The pitch at the middle of the block stands for all of it.
        const double hertz = HertzAt(time + blockTime / 2);
        m_phaseStep = turn * hertz / sampleRate;
        WeighHarmonics(hertz, time);

        const auto tune = [&](Filter& filter, const Envelope& frequency) {
            // When the filters follow a pitch of 440 Hz, a lowpass of 4 lies at 1760 Hz.
            const double unit = m_layer.FiltersFollowPitch ? hertz : 1;
            if (frequency.IsSet()) filter.Tune(unit * frequency.ExponentialAt(time), m_layer.Resonance);
        };
        tune(m_lowpass, m_layer.Lowpass);
        tune(m_highpass, m_layer.Highpass);
        tune(m_bandpass, m_layer.Bandpass);
    }

    // A pitch in Hertz replaces the note's pitch, ratio and slide, but bend and vibrato still
    // apply. Otherwise 12 semitones double the frequency: a pitch of 3 gives 440 * 2^(3/12), about
    // 523 Hz.
    double HertzAt(double time) const {
        const double bend = m_layer.Bend.At(time) + m_layer.Vibrato.At(time) * std::sin(m_vibratoPhase);
        if (m_layer.Hertz.IsSet()) return m_layer.Hertz.ExponentialAt(time) * std::exp2(bend / 12);
        const double slide = m_note.Slide * (1 - SmoothStep(time / slideTime));
        return hertzOfA4 * m_layer.Ratio * std::exp2((m_note.Pitch + slide + bend) / 12);
    }

    double VolumeAt(double time) const {
        double volume = m_layer.Volume.At(time) * SmoothStep(time / m_layer.Attack);
        // Falls evenly in decibels: -30 dB after half of the decay, and -60 dB at its end.
        if (m_layer.Decay) volume *= FromDecibels(-60 * time / *m_layer.Decay);
        if (m_release) volume *= 1 - SmoothStep((time - m_note.Length) / *m_release);
        // Swings between 1 and 1 minus the depth, starting at 1.
        volume *= 1 - m_layer.Tremolo.At(time) * (1 - std::cos(m_tremoloPhase)) / 2;
        return volume * SmoothStep((m_end - time) / endFade);
    }

    // Damping adds up with both time and harmonic: at 10 dB per second, after 0.5 s, the second
    // harmonic has lost 5 dB and the third 10 dB, while the first loses nothing.
    void WeighHarmonics(double hertz, double time) {
        const double loss = FromDecibels(-m_layer.Damping * time);
        m_amplitudes.clear();
        double damped = 1;
        for (const double amplitude : m_layer.Harmonics) {
            // The position in the list gives the harmonic's number, so amplitudes of zero must
            // stay in it.
            const double frequency = hertz * (m_amplitudes.size() + 1);
            // Frequencies only rise and the damping only grows along the list, so all later
            // harmonics can be dropped too.
            if (frequency >= fadeBandEnd || damped < quietestHarmonic) break;
            const double fade = SmoothStep((fadeBandEnd - frequency) / (fadeBandEnd - fadeBandStart));
            m_amplitudes.push_back(amplitude * damped * fade);
            damped *= loss;
        }
    }

    // Sums the harmonics with one sine and cosine: sin((n + 1)x) = 2 cos(x) sin(nx) - sin((n - 1)x).
    double NextTone() {
        const double twiceCosine = 2 * std::cos(m_phase);
        double sine = std::sin(m_phase), sineBelow = 0, sum = 0;
        for (const double amplitude : m_amplitudes) {
            sum += amplitude * sine;
            const double sineAbove = twiceCosine * sine - sineBelow;
            sineBelow = sine;
            sine = sineAbove;
        }
        m_phase += m_phaseStep;
        if (m_phase > turn) m_phase -= turn;
        return sum;
    }

    // A xorshift generator, because the standard distributions differ between libraries.
    double NextNoise() {
        // The state must not be zero, since these shifts would keep it there.
        m_noise ^= m_noise << 13;
        m_noise ^= m_noise >> 17;
        m_noise ^= m_noise << 5;
        return m_noise * (2.0 / UINT32_MAX) - 1;
    }

    double Filtered(double sample) {
        if (m_layer.Lowpass.IsSet()) sample = m_lowpass.Process(sample).Low;
        if (m_layer.Highpass.IsSet()) sample = m_highpass.Process(sample).High;
        if (m_layer.Bandpass.IsSet()) sample = m_bandpass.Process(sample).Band;
        return sample;
    }

    // Only references are kept, so the layer and the note must outlive the voice.
    const Layer& m_layer;
    const Note& m_note;
    double m_end = INFINITY;
    std::optional<double> m_release;
    uint32_t m_noise;
    std::vector<double> m_amplitudes;
    double m_phase = 0;
    double m_phaseStep = 0;
    double m_vibratoPhase = 0;
    double m_tremoloPhase = 0;
    Filter m_lowpass;
    Filter m_highpass;
    Filter m_bandpass;
};

} // namespace

Signal PlayNote(const Instrument& instrument, const Note& note) {
    constexpr uint32_t seedStep = 0x9E3779B9; // gives each layer unrelated noise
    Signal signal;
    uint32_t seed = 0;
    for (const Layer& layer : instrument) {
        // The seed depends only on the layer's place in the instrument, so its noise is the same
        // in every note.
        seed += seedStep;
        MixInto(signal, Voice(layer, note, seed).Play(), FromDecibels(layer.Gain), ToSamples(layer.Delay));
    }
    return signal;
}

} // namespace synth
