/*
 * Measures how loud a signal sounds, and imitates a phone's loudspeaker. Both measurements weigh
 * the frequencies first and then convert a mean square into loudness: one averages overlapping
 * blocks and skips the quiet ones, the other takes the loudest stretch.
 */
#include "Loudness.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace synth {
namespace {

// A mean square of 0 gives minus infinity, which is not above any threshold.
double ToLoudness(double meanSquare) { return 10 * std::log10(meanSquare) - 0.691; }

// The mean of the blocks that are louder than the threshold.
double MeanAbove(double threshold, const std::vector<double>& meanSquares) {
    double sum = 0;
    int count = 0;
    for (const double meanSquare : meanSquares) {
        if (ToLoudness(meanSquare) <= threshold) continue;
        sum += meanSquare;
        ++count;
    }
    // If no block is loud enough, this is the logarithm of 0 and not 0 / 0, so a silent signal
    // ends up at minus infinity instead of NaN.
    return ToLoudness(sum / std::max(count, 1));
}

// Weighs the frequencies like the ear: a shelf raises the high ones, and a high-pass removes the lowest.
Signal Weigh(const Signal& signal) {
    constexpr double shelfHertz = 1681.97, shelfResonance = 0.7072, shelfHigh = 1.5849, shelfBand = 1.2585;
    constexpr double highpassHertz = 38.14, highpassResonance = 0.5003;
    Filter shelf, highpass;
    shelf.Tune(shelfHertz, shelfResonance);
    highpass.Tune(highpassHertz, highpassResonance);
    Signal weighted;
    weighted.reserve(signal.size());
    for (const float sample : signal) {
        const Filter::Output bands = shelf.Process(sample);
        // The gain of 1.5849 raises the high frequencies by 4 dB, while the low ones pass
        // unchanged.
        const double shelved = bands.Low + shelfBand * bands.Band + shelfHigh * bands.High;
        weighted.push_back(static_cast<float>(highpass.Process(shelved).High));
    }
    return weighted;
}

} // namespace

double MeanLoudness(const Signal& signal) {
    const Signal weighted = Weigh(signal);
    constexpr double silence = -70, pause = -10; // the second is relative to the mean
    // Blocks of 0.4 s start every 0.1 s and so overlap by three quarters. A shorter signal is
    // measured as one block.
    const size_t block = std::min(ToSamples(0.4), weighted.size()), step = ToSamples(0.1);
    std::vector<double> meanSquares;
    for (size_t start = 0; start + block <= weighted.size(); start += step) {
        const float* samples = weighted.data() + start;
        meanSquares.push_back(std::inner_product(samples, samples + block, samples, 0.0) / block);
    }
    // The inner mean leaves out silence and sets the bar for the outer one: if it is -20, blocks
    // at -30 or below count as pauses.
    return MeanAbove(MeanAbove(silence, meanSquares) + pause, meanSquares);
}

double HighestLoudness(const Signal& signal) {
    const double rms = HighestRms(Weigh(signal));
    return ToLoudness(rms * rms);
}

Signal PlayOnPhone(const Signal& signal) {
    constexpr double lowestHertz = 400;
    Filter filter;
    filter.Tune(lowestHertz, std::sqrt(0.5));
    Signal played;
    played.reserve(signal.size());
    for (const float sample : signal) played.push_back(static_cast<float>(filter.Process(sample).High));
    return played;
}

} // namespace synth
