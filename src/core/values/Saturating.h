#pragma once

#include <cmath>
#include <concepts>
#include <limits>

namespace Zephrun {

// Without its fraction. What the whole number cannot hold becomes its first or last value, no number 0.
template <std::integral Whole, std::floating_point Real>
Whole SaturatingCast(Real value) {
    using Limits = std::numeric_limits<Whole>;
    if (std::isnan(value)) return 0;
    // Where the last value has no exact form, this is the first one above it.
    if (value >= static_cast<Real>(Limits::max())) return Limits::max();
    if (value <= static_cast<Real>(Limits::min())) return Limits::min();
    return static_cast<Whole>(value);
}

} // namespace Zephrun
