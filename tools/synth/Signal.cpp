/*
 * Converts between units, mixes and measures signals, and filters them sample by sample. A Filter
 * keeps its state between calls of Process and can be tuned again at any time, but gives only
 * zeros until it is first tuned.
 */
#include "Signal.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace synth {

size_t ToSamples(double seconds) { return std::lround(seconds * sampleRate); }

double FromDecibels(double decibels) { return std::pow(10, decibels / 20); }

double ToDecibels(double factor) { return 20 * std::log10(factor); }

void MixInto(Signal& target, const Signal& source, double gain, size_t offset) {
    target.resize(std::max(target.size(), offset + source.size()));
    for (size_t i = 0; i < source.size(); ++i) target[offset + i] += static_cast<float>(gain) * source[i];
}

double Peak(const Signal& signal) {
    float peak = 0;
    for (const float sample : signal) peak = std::max(peak, std::abs(sample));
    return peak;
}

// Keeps a running sum of squares over 3200 samples. A shorter signal is still divided by the whole
// window, so a brief click counts as quieter than a long tone of the same height.
double HighestRms(const Signal& signal) {
    const size_t window = ToSamples(0.1);
    double energy = 0, highest = 0;
    for (size_t i = 0; i < signal.size(); ++i) {
        energy += signal[i] * signal[i];
        if (i >= window) energy -= signal[i - window] * signal[i - window];
        highest = std::max(highest, energy);
    }
    return std::sqrt(highest / window);
}

void Filter::Tune(double hertz, double resonance) {
    constexpr double highest = 0.48 * sampleRate; // the tangent has a pole at half the sample rate
    m_gain = std::tan(std::numbers::pi * std::min(hertz, highest) / sampleRate);
    m_damping = 1 / resonance;
    m_scale = 1 / (1 + m_gain * (m_gain + m_damping));
}

Filter::Output Filter::Process(double input) {
    // Solves for the high output within the same sample, so the feedback has no delay.
    const double high = (input - (m_gain + m_damping) * m_band - m_low) * m_scale;
    const double band = m_band + m_gain * high;
    const double low = m_low + m_gain * band;
    // Each integrator adds half of its step before the output and half after it, which is the
    // trapezoidal rule.
    m_band = band + m_gain * high;
    m_low = low + m_gain * band;
    // The damping scales the band to a gain of 1 at its centre, whatever the resonance.
    return {low, band * m_damping, high};
}

} // namespace synth
