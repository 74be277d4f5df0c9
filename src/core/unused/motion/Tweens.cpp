#include "core/unused/motion/Tweens.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Zephrun {
namespace {

constexpr float halfPi = std::numbers::pi_v<float> / 2;
constexpr float twoPi = std::numbers::pi_v<float> * 2;

float EaseInOut(float v, bool steeper) {
    const float w = v - std::sin(twoPi * v) / twoPi;
    if (!steeper) return w;
    const float a = 2 * w - 1;
    const float b = 1 - std::abs(a);
    return std::copysign(1 - b * b, a) * 0.5f + 0.5f;
}

// Four arcs, each lower than the one before.
float BounceLogic(float x) {
    constexpr float k = 7.5625f;
    const auto arc = [x](float middle, float floor) { return k * (x - middle) * (x - middle) + floor; };
    if (x < 0.363636f) return arc(0, 0);
    if (x < 0.727272f) return arc(0.545454f, 0.75f);
    if (x < 0.90909f) return arc(0.818181f, 0.9375f);
    return arc(0.9545454f, 0.984375f);
}

} // namespace

float Tweens::Sample(Method method, float ratio, bool steeperCurves) {
    const float v = std::clamp(ratio, 0.0f, 1.0f);
    switch (method) {
    case Method::EaseIn: {
        const float a = 1 - std::sin((1 - v) * halfPi);
        return steeperCurves ? a * a : a;
    }
    case Method::EaseOut: {
        const float rest = 1 - std::sin(v * halfPi);
        return steeperCurves ? 1 - rest * rest : 1 - rest;
    }
    case Method::EaseInOut:
        return EaseInOut(v, steeperCurves);
    case Method::BounceIn:
        return BounceLogic(v);
    case Method::BounceOut:
        return 1 - BounceLogic(1 - v);
    default:
        return v;
    }
}

} // namespace Zephrun
