/*
 * Stateless float calculations for angles, rounding, lines and parabolas.
 */
#include "core/values/MathUtilities.h"

#include "core/values/Wrapping.h"
#include "platform/maths/Smoothing.h"

#include <glm/geometric.hpp>

namespace Zephrun {

float MathUtilities::ShortestAngle(float angle) { return platform::ShortestAngleDelta(0, angle); }

int32_t MathUtilities::RoundToMultipleOf(float number, int32_t multiple) {
    // For 25 and 10, 2.5 rounds to 2 and gives 20. Dividing by a multiple of 0 yields infinity or
    // NaN, which the cast turns into an integer before it is multiplied by 0.
    return WrappingMultiply(multiple,
                            SaturatingCast<int32_t>(std::nearbyint(number / static_cast<float>(multiple))));
}

glm::vec3 MathUtilities::GetClosestPointOnLine(const glm::vec3& origin, const glm::vec3& direction,
                                               const glm::vec3& point) {
    const glm::vec3 offset = origin - point;
    // Subtracting the part along the line leaves the perpendicular offset.
    return offset - glm::dot(offset, direction) * direction;
}

// The slopes of the two chords determine A and B. C then follows from the first point.
glm::vec3 MathUtilities::QuadraticFromPoints(float x0, float y0, float x1, float y1, float x2, float y2) {
    const float first = (y1 - y0) / (x1 - x0);
    const float second = (y2 - y0) / (x2 - x0);
    // For (0, 0), (1, 1) and (3, 9) the slopes are 1 and 3, so A is 2 / 2 = 1 and B is 0.
    const float a = (second - first) / (x2 - x1);
    const float b = first - a * (x0 + x1);
    return {a, b, y0 - a * x0 * x0 - b * x0};
}

} // namespace Zephrun
