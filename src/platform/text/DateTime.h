#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

// Counts ticks of 100 nanoseconds; takes every duration of the standard library.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

// A date and time of day from the year 1 to the year 9999. What would lie outside is the first or the last
// one.
class DateTime {
public:
    enum class Kind { Unspecified = 0, Utc = 1, Local = 2 };

    // Written and read by ToText and Parse: d, dd, M, MM, yyyy, H and HH (24 hours), h and hh (12 hours), mm,
    // ss, fffffff (ticks), tt (AM or PM). Everything else stands for itself. ToText also knows yy.
    static constexpr std::string_view GeneralFormat = "M/d/yyyy h:mm:ss tt";

    // The first moment of the year 1, which also stands for "never".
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

    // In the device's time zone. A date of unspecified kind counts as UTC for ToLocal and as local for ToUtc.
    DateTime ToLocal() const;
    DateTime ToUtc() const;
    static TimeSpan LocalOffset(DateTime utc);

    // The form that profiles keep: the kind in the top two bits, the ticks below, those of a local date in
    // UTC.
    int64_t ToPacked() const;
    static DateTime FromPacked(int64_t packed);

    std::string ToText(std::string_view format = GeneralFormat) const;
    static std::optional<DateTime> Parse(std::string_view text, std::string_view format = GeneralFormat);

    // Only the date and time count, not the kind.
    friend auto operator<=>(DateTime a, DateTime b) { return a.SinceYearOne() <=> b.SinceYearOne(); }
    friend bool operator==(DateTime a, DateTime b) { return a.SinceYearOne() == b.SinceYearOne(); }
    friend TimeSpan operator-(DateTime a, DateTime b) { return a.SinceYearOne() - b.SinceYearOne(); }
    friend DateTime operator+(DateTime date, TimeSpan span);
    friend DateTime operator-(DateTime date, TimeSpan span) { return date + -span; }

private:
    static constexpr uint64_t TickBits = (uint64_t(1) << 62) - 1;

    uint64_t m_data = 0; // kind and ticks as in the packed form, but the ticks of a local date are its own
};

} // namespace platform
