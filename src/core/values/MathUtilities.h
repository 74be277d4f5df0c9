#pragma once

#include "core/values/Saturating.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <type_traits>

#include <glm/vec3.hpp>

namespace Zephrun {

class MathUtilities {
public:
    // Strictly within: a value is not within no tolerance of itself.
    static bool WithinTolerance(double value, double target, double tolerance) {
        return target - tolerance < value && value < target + tolerance;
    }
    // The same direction, in degrees above -180 and up to 180.
    static float ShortestAngle(float angle);
    static float NormalisedToPercent(float value) { return value * 100; }
    static float PercentToNormalised(float value) { return value * 0.01f; }

    // `t` is limited to 0..1; a half goes to the even whole number.
    template <class T>
    static T Lerp(T a, T b, float t) {
        const float from = static_cast<float>(a);
        const float between = from + (static_cast<float>(b) - from) * std::clamp(t, 0.0f, 1.0f);
        if constexpr (std::is_integral_v<T>)
            return SaturatingCast<T>(std::nearbyint(between));
        else
            return between;
    }
    // A half goes to the even one. Of 0 there is only one multiple.
    static int32_t RoundToMultipleOf(float number, int32_t multiple);

    // From the point to the nearest one on the line; the direction has the length 1.
    static glm::vec3 GetClosestPointOnLine(const glm::vec3& origin, const glm::vec3& direction,
                                           const glm::vec3& point);

    // A, B and C of the curve Ax² + Bx + C through three points, which stand at different x.
    static glm::vec3 QuadraticFromPoints(float x0, float y0, float x1, float y1, float x2, float y2);
    static float QuadraticEvaluate(float x, const glm::vec3& coefficients) {
        return coefficients.z + (coefficients.y * x + coefficients.x * x * x);
    }
};

} // namespace Zephrun
