#pragma once

#include "core/values/Saturating.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <type_traits>

#include <glm/vec3.hpp>

namespace Zephrun {

// Small numeric helpers: tolerances, angles, rounding and quadratic curves.
class MathUtilities {
public:
    // The bounds are exclusive, so a tolerance of 0 always returns false.
    static bool WithinTolerance(double value, double target, double tolerance) {
        return target - tolerance < value && value < target + tolerance;
    }
    // Wraps an angle in degrees into the range (-180, 180].
    static float ShortestAngle(float angle);
    static float NormalisedToPercent(float value) { return value * 100; }
    static float PercentToNormalised(float value) { return value * 0.01f; }

    // `t` is clamped to 0..1. Integer results are rounded to nearest, ties to even.
    template <class T>
    static T Lerp(T a, T b, float t) {
        const float from = static_cast<float>(a);
        const float between = from + (static_cast<float>(b) - from) * std::clamp(t, 0.0f, 1.0f);
        if constexpr (std::is_integral_v<T>)
            return SaturatingCast<T>(std::nearbyint(between));
        else
            return between;
    }
    // Ties round to the even multiplier. Returns 0 if `multiple` is 0.
    static int32_t RoundToMultipleOf(float number, int32_t multiple);

    // Returns the offset from `point` to the closest point on the line. `direction` must be a unit vector.
    static glm::vec3 GetClosestPointOnLine(const glm::vec3& origin, const glm::vec3& direction,
                                           const glm::vec3& point);

    // Returns A, B and C of the curve Ax² + Bx + C through three points, whose x values must differ.
    static glm::vec3 QuadraticFromPoints(float x0, float y0, float x1, float y1, float x2, float y2);
    static float QuadraticEvaluate(float x, const glm::vec3& coefficients) {
        return coefficients.z + (coefficients.y * x + coefficients.x * x * x);
    }
};

} // namespace Zephrun
