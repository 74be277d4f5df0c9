#include "Reverb.h"

#include <cmath>

namespace synth {
namespace {

// In samples. The lengths are primes, so their echoes do not coincide.
constexpr size_t diffuserLengths[] = {113, 167, 281, 397};
constexpr size_t echoLengths[] = {809, 971, 1151, 1327, 1523, 1733, 1949, 2179};
constexpr float diffusion = 0.6f;
constexpr float brightness = 0.7f;  // below 1, high frequencies die away sooner
constexpr double lowestHertz = 200; // reverberation below this only blurs the bass

class DelayLine {
public:
    explicit DelayLine(size_t length) : m_samples(length) {}

    float Oldest() const { return m_samples[m_position]; }
    void Push(float sample) {
        m_samples[m_position] = sample;
        if (++m_position == m_samples.size()) m_position = 0;
    }

private:
    Signal m_samples;
    size_t m_position = 0;
};

struct Echo {
    DelayLine Line;
    float Feedback;
    float Output = 0;
};

// An all-pass filter: it smears a click over time without colouring it.
float Diffuse(DelayLine& line, float input) {
    const float delayed = line.Oldest();
    const float stored = input + diffusion * delayed;
    line.Push(stored);
    return delayed - diffusion * stored;
}

// A feedback delay network: a Householder matrix feeds every line into all others without changing the
// total energy.
float Circulate(std::vector<Echo>& echoes, float input) {
    float sum = 0, output = 0, sign = 1;
    for (Echo& echo : echoes) {
        echo.Output += brightness * (echo.Feedback * echo.Line.Oldest() - echo.Output);
        sum += echo.Output;
        output += sign * echo.Output;
        sign = -sign;
    }
    for (Echo& echo : echoes) echo.Line.Push(input + echo.Output - 2 * sum / echoes.size());
    return output;
}

} // namespace

Signal Reverberate(const Signal& dry, double decayTime) {
    std::vector<DelayLine> diffusers(std::begin(diffuserLengths), std::end(diffuserLengths));
    std::vector<Echo> echoes;
    for (const size_t length : echoLengths) {
        const double feedback = FromDecibels(-60.0 * length / ToSamples(decayTime));
        echoes.push_back({DelayLine(length), static_cast<float>(feedback)});
    }
    Filter lowCut;
    lowCut.Tune(lowestHertz, std::sqrt(0.5));

    const float scale = 1 / std::sqrt(static_cast<float>(echoes.size()));
    Signal wet = dry;
    wet.resize(dry.size() + ToSamples(decayTime));
    for (float& sample : wet) {
        sample = static_cast<float>(lowCut.Process(sample).High);
        for (DelayLine& diffuser : diffusers) sample = Diffuse(diffuser, sample);
        sample = scale * Circulate(echoes, sample);
    }
    return wet;
}

} // namespace synth
