#pragma once

#include <cmath>
#include <concepts>
#include <limits>

namespace Zephrun {

// Truncates to an integer and clamps to the integer type's range. NaN becomes 0.
template <std::integral Integer, std::floating_point Real>
Integer SaturatingCast(Real value) {
    using Limits = std::numeric_limits<Integer>;
    if (std::isnan(value)) return 0;
    // If the maximum is not exactly representable as a Real, the cast rounds it up, so >= is still correct.
    if (value >= static_cast<Real>(Limits::max())) return Limits::max();
    if (value <= static_cast<Real>(Limits::min())) return Limits::min();
    return static_cast<Integer>(value);
}

} // namespace Zephrun
