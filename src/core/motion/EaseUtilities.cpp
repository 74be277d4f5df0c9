#include "core/motion/EaseUtilities.h"

#include <cmath>
#include <numbers>

namespace Zephrun {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

// --- The "In" curve of each family; the "Out" and "InOut" curves are derived from it ---

float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quartic(float t) { return t * t * t * t; }
float Quintic(float t) { return t * t * t * t * t; }

// Clamps the curve to 0 before its start and to 1 after its end.
template <auto curve>
float Clamped(float t) {
    return t <= 0 ? 0 : t >= 1 ? 1 : curve(t);
}

float Sinusoidal(float t) { return 1 - std::cos(t * pi / 2); }
float Exponential(float t) { return std::exp2(10 * (t - 1)); }

// Oscillates with growing amplitude. `period` is a fraction of the duration.
float ElasticWithPeriod(float period, float t) {
    return Exponential(t) * std::cos((t - 1) * 2 * pi / period);
}
float Elastic(float t) { return ElasticWithPeriod(0.3f, t); }
float ElasticForInOut(float t) { return ElasticWithPeriod(0.45f, t); }

// Dips below 0 before it rises.
float BackWithOvershoot(float overshoot, float t) { return t * t * ((overshoot + 1) * t - overshoot); }
float Back(float t) { return BackWithOvershoot(1.70158f, t); }
float BackForInOut(float t) { return BackWithOvershoot(2.5949094f, t); }

// Played backwards, Bounce rebounds three times, each time lower. SmallBounce rebounds once.
float Bounce(float t) {
    const float x = 1 - t;
    const auto arc = [x](float middle, float floor) {
        return 1 - (7.5625f * (x - middle) * (x - middle) + floor);
    };
    if (x < 0.36363637f) return arc(0, 0);
    if (x < 0.72727275f) return arc(0.54545456f, 0.75f);
    if (x < 0.90909094f) return arc(0.8181818f, 0.9375f);
    return arc(0.95454544f, 0.984375f);
}
float SmallBounce(float t) {
    const float x = 1 - t;
    return 1 - (x < 0.6f ? 2.7777777f * x * x : (x - 0.8f) * (x - 0.8f) + 0.96f);
}

} // namespace

// `start` is the family's "In" curve. `half` is the "In" curve used for the two halves of "InOut".
#define DEFINE_FAMILY(Name, start, half)                                                                     \
    float EaseUtilities::In##Name(float t) { return start(t); }                                              \
    float EaseUtilities::Out##Name(float t) { return 1 - start(1 - t); }                                     \
    float EaseUtilities::InOut##Name(float t) { return t < 0.5f ? half(2 * t) / 2 : 1 - half(2 - 2 * t) / 2; }

DEFINE_FAMILY(Quad, Quad, Quad)
DEFINE_FAMILY(Cubic, Cubic, Cubic)
DEFINE_FAMILY(Quartic, Quartic, Quartic)
DEFINE_FAMILY(Quintic, Quintic, Quintic)
DEFINE_FAMILY(Sinusoidal, Clamped<Sinusoidal>, Clamped<Sinusoidal>)
DEFINE_FAMILY(Exponential, Clamped<Exponential>, Clamped<Exponential>)
DEFINE_FAMILY(Elastic, Clamped<Elastic>, Clamped<ElasticForInOut>)
DEFINE_FAMILY(Bounce, Bounce, Bounce)
DEFINE_FAMILY(SmallBounce, SmallBounce, SmallBounce)
DEFINE_FAMILY(Back, Back, BackForInOut)

float EaseUtilities::Ease(EaseType type, float t) {
    using Curve = float (*)(float);
    constexpr Curve curves[] = {InQuad,      OutQuad,       InOutQuad,      InCubic,          OutCubic,
                                InOutCubic,  InQuartic,     OutQuartic,     InOutQuartic,     InQuintic,
                                OutQuintic,  InOutQuintic,  InSinusoidal,   OutSinusoidal,    InOutSinusoidal,
                                InElastic,   OutElastic,    InOutElastic,   InBounce,         OutBounce,
                                InOutBounce, InSmallBounce, OutSmallBounce, InOutSmallBounce, InBack,
                                OutBack,     InOutBack};
    const auto index = static_cast<std::size_t>(type);
    return index < std::size(curves) ? curves[index](t) : t;
}

float EaseUtilities::InQuadIntegral(float t) { return Cubic(t) / 3; }
float EaseUtilities::OutQuadIntergral(float t) { return Quad(t) - Cubic(t) / 3; }
float EaseUtilities::InOutQuadIntergral(float t) {
    return t < 0.5f ? 2 * Cubic(t) / 3 : 2 * Quad(t) - 2 * Cubic(t) / 3 - t;
}

} // namespace Zephrun
