#pragma once

#include "platform/text/DateTime.h"

#include <optional>
#include <string>
#include <string_view>

namespace Zephrun {

// Converts between dates, strings and Unix time. Servers and records store Unix time in milliseconds.
class TimeUtils {
    using DateTime = platform::DateTime;

public:
    static constexpr int32_t MillisecondsPerSecond = 1000;
    static constexpr double SecondsPerMillisecond = 0.001;
    static constexpr int32_t SecondsPerMinute = 60;
    static constexpr int32_t MinutesPerHour = 60;
    static constexpr int32_t HoursPerDay = 24;
    static constexpr int32_t SecondsPerHour = 3600;
    static constexpr int32_t SecondsPerDay = 86400;
    static constexpr int32_t MillisecondsPerHour = 3600000;
    static constexpr int32_t MillisecondsPerMinute = 60000;
    static constexpr int32_t MillisecondsPerDay = 86400000;
    static constexpr std::string_view DateTimeStringFormat = "dd/MM/yyyy HH:mm";
    static constexpr std::string_view DateStringFormat = "dd/MM/yyyy";

    static DateTime Epoch() { return FromUnixTime(0); }
    static DateTime FromUnixTime(int64_t unixTime) { return DateTime::FromUnixMilliseconds(unixTime); }
    static int64_t ToUnixTime(DateTime date); // rounds to the nearest millisecond, ties to even

    static std::optional<DateTime> DateFromString(std::string_view date) {
        return DateTime::Parse(date, DateStringFormat);
    }
    static std::optional<DateTime> DateTimeFromString(std::string_view dateTime) {
        return DateTime::Parse(dateTime, DateTimeStringFormat);
    }
    static std::string DateToString(DateTime date) { return date.ToText(DateStringFormat); }
    static std::string DateTimeToString(DateTime dateTime) { return dateTime.ToText(DateTimeStringFormat); }

    // Conversions to milliseconds truncate the fraction and clamp to the range of the result type.
    static double MillisecondsToSeconds(int64_t milliseconds) { return milliseconds * SecondsPerMillisecond; }
    static float DeltaMillisecondsToSeconds(int64_t milliseconds) { return milliseconds * 0.001f; }
    static int32_t DeltaSecondsToMilliseconds(float seconds);
    static int64_t SecondsToMilliseconds(double seconds);

    // Returns the first time strictly after `startTime` that is the given offset past a UTC midnight.
    static DateTime GetNextDatePastUtcMidnight(DateTime startTime, int64_t millisecondsPastMidnight);

    // Works with numbers and dates. Returns true only for the first check at or after the threshold.
    template <class T>
    static bool HasTimePassedThresholdSinceLastCheck(T previousCheck, T threshold, T currentTime) {
        return previousCheck < threshold && threshold <= currentTime;
    }
};

} // namespace Zephrun
