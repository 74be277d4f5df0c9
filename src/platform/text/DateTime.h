#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

// A duration in ticks of 100 nanoseconds. Standard durations convert to it.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

// A date and time from the year 1 to the year 9999. Values outside that range are clamped.
class DateTime {
public:
    enum class Kind { Unspecified = 0, Utc = 1, Local = 2 };

    // Format specifiers for ToText and Parse: d, dd, M, MM, yyyy, H and HH (24-hour), h and hh (12-hour), mm,
    // ss, fffffff (ticks), tt (AM or PM). All other characters are literal. ToText also supports yy.
    static constexpr std::string_view GeneralFormat = "M/d/yyyy h:mm:ss tt";

    // The start of the year 1, which is also used to mean "never".
    constexpr DateTime() = default;
    explicit DateTime(TimeSpan sinceYearOne, Kind kind = Kind::Unspecified);
    explicit DateTime(std::chrono::year_month_day day, TimeSpan timeOfDay = {},
                      Kind kind = Kind::Unspecified);
    static DateTime FromClock(std::chrono::system_clock::time_point moment);
    static DateTime FromUnixMilliseconds(int64_t milliseconds);

    TimeSpan SinceYearOne() const { return TimeSpan(static_cast<int64_t>(m_data & TickBits)); }
    int64_t ToUnixMilliseconds() const; // rounded down
    Kind GetKind() const { return static_cast<Kind>(m_data >> 62); }

    std::chrono::year_month_day Day() const;
    TimeSpan TimeOfDay() const;
    DateTime Midnight() const; // at the start of this day

    // These use the device's time zone. ToLocal treats an unspecified kind as UTC; ToUtc treats it as local.
    DateTime ToLocal() const;
    DateTime ToUtc() const;
    static TimeSpan LocalOffset(DateTime utc);

    // The format stored in profiles: the kind in the top two bits and the ticks in the rest. A local date's
    // ticks are stored in UTC.
    int64_t ToPacked() const;
    static DateTime FromPacked(int64_t packed);

    std::string ToText(std::string_view format = GeneralFormat) const;
    static std::optional<DateTime> Parse(std::string_view text, std::string_view format = GeneralFormat);

    // Comparisons ignore the kind.
    friend auto operator<=>(DateTime a, DateTime b) { return a.SinceYearOne() <=> b.SinceYearOne(); }
    friend bool operator==(DateTime a, DateTime b) { return a.SinceYearOne() == b.SinceYearOne(); }
    friend TimeSpan operator-(DateTime a, DateTime b) { return a.SinceYearOne() - b.SinceYearOne(); }
    friend DateTime operator+(DateTime date, TimeSpan span);
    friend DateTime operator-(DateTime date, TimeSpan span) { return date + -span; }

private:
    static constexpr uint64_t TickBits = (uint64_t(1) << 62) - 1;

    uint64_t m_data = 0; // like the packed format, but a local date's ticks are in local time
};

} // namespace platform
