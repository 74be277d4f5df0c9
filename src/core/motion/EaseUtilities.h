#pragma once

#include <cstdint>

namespace Zephrun {

// Easing curves from 0 to 1. An "In" curve starts slowly, an "Out" curve is its mirror image and ends
// slowly, and an "InOut" curve uses one for each half. Only the sinusoidal, elastic and exponential curves
// clamp t to 0..1.
class EaseUtilities {
public:
    enum class EaseType : int32_t {
        InQuad = 0,
        OutQuad = 1,
        InOutQuad = 2,
        InCubic = 3,
        OutCubic = 4,
        InOutCubic = 5,
        InQuartic = 6,
        OutQuartic = 7,
        InOutQuartic = 8,
        InQuintic = 9,
        OutQuintic = 10,
        InOutQuintic = 11,
        InSinusoidal = 12,
        OutSinusoidal = 13,
        InOutSinusoidal = 14,
        InElastic = 15,
        OutElastic = 16,
        InOutElastic = 17,
        InBounce = 18,
        OutBounce = 19,
        InOutBounce = 20,
        InSmallBounce = 21,
        OutSmallBounce = 22,
        InOutSmallBounce = 23,
        InBack = 24,
        OutBack = 25,
        InOutBack = 26,
        NONE = 27 // linear
    };

    static float Ease(EaseType type, float t);

    static float InQuad(float t), OutQuad(float t), InOutQuad(float t);
    static float InCubic(float t), OutCubic(float t), InOutCubic(float t);
    static float InQuartic(float t), OutQuartic(float t), InOutQuartic(float t);
    static float InQuintic(float t), OutQuintic(float t), InOutQuintic(float t);
    static float InSinusoidal(float t), OutSinusoidal(float t), InOutSinusoidal(float t);
    static float InElastic(float t), OutElastic(float t), InOutElastic(float t);
    static float InBounce(float t), OutBounce(float t), InOutBounce(float t);
    static float InSmallBounce(float t), OutSmallBounce(float t), InOutSmallBounce(float t);
    static float InBack(float t), OutBack(float t), InOutBack(float t);
    static float InExponential(float t), OutExponential(float t), InOutExponential(float t);

    // The area under the curve from 0 to t. The second half of InOutQuadIntergral lacks its constant 1/6, so
    // only compare values on the same side of 0.5.
    static float InQuadIntegral(float t), OutQuadIntergral(float t), InOutQuadIntergral(float t);
};

} // namespace Zephrun
