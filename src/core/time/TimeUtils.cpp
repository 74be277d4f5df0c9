#include "core/time/TimeUtils.h"

#include <chrono>
#include <cmath>
#include <limits>

namespace Zephrun {
namespace {

using std::chrono::milliseconds;

template <class Whole, class Real>
Whole Truncate(Real value) {
    // The last value of a 64-bit integer has no exact floating-point form; the first one above it has.
    constexpr Real Beyond = -static_cast<Real>(std::numeric_limits<Whole>::min());
    if (std::isnan(value)) return 0;
    if (value >= Beyond) return std::numeric_limits<Whole>::max();
    if (value < -Beyond) return std::numeric_limits<Whole>::min();
    return static_cast<Whole>(value);
}

} // namespace

int64_t TimeUtils::ToUnixTime(DateTime date) {
    return std::chrono::round<milliseconds>(date - FromUnixTime(0)).count();
}

int32_t TimeUtils::DeltaSecondsToMilliseconds(float seconds) { return Truncate<int32_t>(seconds * 1000.0f); }

int64_t TimeUtils::SecondsToMilliseconds(double seconds) { return Truncate<int64_t>(seconds * 1000.0); }

platform::DateTime TimeUtils::GetNextDatePastUtcMidnight(DateTime startTime,
                                                         int64_t millisecondsPastMidnight) {
    const int64_t today = ToUnixTime(startTime.Midnight()) + millisecondsPastMidnight;
    return FromUnixTime(ToUnixTime(startTime) < today ? today : today + MillisecondsPerDay);
}

} // namespace Zephrun
