#include "core/time/TimeUtils.h"

#include "core/values/Saturating.h"

#include <chrono>

namespace Zephrun {

int64_t TimeUtils::ToUnixTime(DateTime date) {
    return std::chrono::round<std::chrono::milliseconds>(date - Epoch()).count();
}

int32_t TimeUtils::DeltaSecondsToMilliseconds(float seconds) {
    return SaturatingCast<int32_t>(seconds * 1000.0f);
}

int64_t TimeUtils::SecondsToMilliseconds(double seconds) { return SaturatingCast<int64_t>(seconds * 1000.0); }

platform::DateTime TimeUtils::GetNextDatePastUtcMidnight(DateTime startTime,
                                                         int64_t millisecondsPastMidnight) {
    const int64_t today = ToUnixTime(startTime.Midnight()) + millisecondsPastMidnight;
    return FromUnixTime(ToUnixTime(startTime) < today ? today : today + MillisecondsPerDay);
}

} // namespace Zephrun
