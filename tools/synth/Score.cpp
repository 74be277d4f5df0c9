/*
 * Evaluates an envelope by blending the two points around a moment, in equal steps or in equal
 * ratios.
 */
#include "Score.h"

#include <cmath>

namespace synth {
namespace {

// Needs at least one point, and the points in order of time.
template <class Blend>
double Interpolate(const std::vector<Envelope::Point>& points, double time, Blend blend) {
    if (time <= points.front().Time) return points.front().Value;
    for (size_t i = 1; i < points.size(); ++i) {
        const Envelope::Point &from = points[i - 1], &to = points[i];
        // No time lies between two points at the same time, so they make a jump without a division
        // by zero.
        if (time < to.Time) return blend(from.Value, to.Value, (time - from.Time) / (to.Time - from.Time));
    }
    return points.back().Value;
}

} // namespace

double Envelope::At(double time) const {
    return Interpolate(Points, time, [](double from, double to, double t) { return from + (to - from) * t; });
}

// Halfway from 200 to 800 this gives 400, not 500.
double Envelope::ExponentialAt(double time) const {
    return Interpolate(Points, time,
                       [](double from, double to, double t) { return from * std::pow(to / from, t); });
}

} // namespace synth
