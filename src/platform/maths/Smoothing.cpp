/*
 * Moves a value towards its target like a damped spring, carrying the velocity from step to step.
 * The angle variant first replaces the target with the equivalent one nearest to the current
 * angle, so its result can leave 0..360.
 */
#include "platform/maths/Smoothing.h"

#include <algorithm>
#include <cmath>

namespace platform {

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta) {
    if (delta <= 0) return current;
    const float omega = 2 / std::max(smoothTime, 0.0001f);
    const float x = omega * delta;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x); // approximates e^-x
    const float change = current - target;
    const float drive = (velocity + omega * change) * delta;
    const float result = target + (change + drive) * decay;
    // Positive only if the result lies beyond the target, seen from the start.
    if ((target - current) * (result - target) > 0) { // overshot
        velocity = 0;
        return target;
    }
    velocity = (velocity - omega * drive) * decay;
    return result;
}

float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float delta) {
    return SmoothDamp(current, current + ShortestAngleDelta(current, target), velocity, smoothTime, delta);
}

float ShortestAngleDelta(float from, float to) {
    const float turn = std::remainder(to - from, 360.0f);
    // Both signs mean the same half turn.
    return turn == -180 ? 180 : turn;
}

} // namespace platform
