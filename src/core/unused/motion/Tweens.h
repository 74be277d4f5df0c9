#pragma once

#include <cstdint>

namespace Zephrun {

// Applies an easing curve to a ratio.
class Tweens {
public:
    enum class Method : int32_t {
        Linear = 0,
        EaseIn = 1,
        EaseOut = 2,
        EaseInOut = 3,
        BounceIn = 4,
        BounceOut = 5
    };

    // The ratio is clamped to 0..1.
    static float Sample(Method method, float ratio, bool steeperCurves = false);
};

} // namespace Zephrun
