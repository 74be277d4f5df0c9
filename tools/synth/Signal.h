#pragma once

#include <cstddef>
#include <vector>

namespace synth {

// Keeps everything up to 15 kHz, in two thirds of the memory that 48 kHz would take.
constexpr int sampleRate = 32000;

// Mono samples; full scale is -1 to 1.
using Signal = std::vector<float>;

size_t ToSamples(double seconds);
double FromDecibels(double decibels);
double ToDecibels(double factor);

// Adds `source` to `target` from the sample `offset` on, and lengthens the target if needed.
void MixInto(Signal& target, const Signal& source, double gain, size_t offset = 0);

double Peak(const Signal& signal);
// The RMS of the loudest 100 ms.
double HighestRms(const Signal& signal);

// A two-pole state-variable filter, which stays stable while its frequency moves.
class Filter {
public:
    struct Output {
        double Low;
        double Band;
        double High;
    };

    void Tune(double hertz, double resonance);
    Output Process(double input);

private:
    double m_gain = 0;
    double m_damping = 0;
    double m_scale = 0;
    double m_band = 0;
    double m_low = 0;
};

} // namespace synth
