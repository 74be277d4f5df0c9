/*
 * Converts 100-nanosecond ticks since the year 1 to and from calendar fields, Unix time, local
 * time and text. The constructors clamp the ticks and pack the kind above them, so arithmetic
 * reads SinceYearOne() and builds a new value. ToText and Parse both cut the format into runs of
 * one character and share Parts as the set of fields. ToLocal, ToUtc and the packed form depend on
 * LocalOffset.
 */
#include "platform/text/DateTime.h"

#include "platform/text/Format.h"
#include "platform/text/Unicode.h"

#include <charconv>
#include <ctime>

namespace platform {
namespace {

using namespace std::chrono_literals;
using std::chrono::days;
using std::chrono::floor;
using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr sys_days YearOne = sys_days(1y / 1 / 1);
constexpr TimeSpan LastMoment = TimeSpan(sys_days(10000y / 1 / 1) - YearOne) - TimeSpan(1);
constexpr TimeSpan UnixEpoch = sys_days(1970y / 1 / 1) - YearOne;

// Consumes the leading run of equal characters, such as "yyyy".
std::string_view TakeRun(std::string_view& format) {
    const std::size_t length = std::min(format.find_first_not_of(format[0]), format.size());
    const std::string_view run = format.substr(0, length);
    format.remove_prefix(length);
    return run;
}

// The fields of a formatted date.
struct Parts {
    // Parse keeps these defaults for fields that its format lacks, so "H:mm" gives a time on
    // January 1 of the year 1.
    int Year = 1, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0, Ticks = 0;
    bool Afternoon = false;

    // Returns the field for a format letter, or null for any other character.
    int* Find(char letter) {
        switch (letter) {
        case 'y':
            return &Year;
        case 'M':
            return &Month;
        case 'd':
            return &Day;
        case 'H':
        case 'h':
            return &Hour;
        case 'm':
            return &Minute;
        case 's':
            return &Second;
        case 'f':
            return &Ticks;
        default:
            return nullptr;
        }
    }
};

// A single format letter consumes one or two digits; a longer run consumes exactly its length.
bool TakeNumber(std::string_view& text, std::size_t length, int& number) {
    // With a length of 1, "123" gives 12 and leaves "3". With a length of 4 it fails, because
    // there are too few digits.
    const std::size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
    const std::size_t taken = length == 1 ? std::min<std::size_t>(digits, 2) : length;
    if (digits < taken || taken == 0) return false;
    std::from_chars(text.data(), text.data() + taken, number);
    text.remove_prefix(taken);
    return true;
}

// The hour must come before tt in the format: it is checked here, and the default hour of 0 is
// outside 1 to 12.
bool TakeAmPm(std::string_view& text, Parts& parts) {
    const std::string_view amPm = text.substr(0, 2);
    parts.Afternoon = EqualsIgnoringCase(amPm, "PM");
    if (!parts.Afternoon && !EqualsIgnoringCase(amPm, "AM")) return false;
    text.remove_prefix(2);
    return parts.Hour >= 1 && parts.Hour <= 12;
}

std::optional<DateTime> Compose(const Parts& parts) {
    const year_month_day day(std::chrono::year(parts.Year), std::chrono::month(parts.Month),
                             std::chrono::day(parts.Day));
    // ok() accepts the year 0, so that needs its own test. Without the time tests, hour 24 would
    // quietly become the next day.
    if (!day.ok() || parts.Year < 1 || parts.Hour > 23 || parts.Minute > 59 || parts.Second > 59) return {};
    return DateTime(day, parts.Hour * 1h + parts.Minute * 1min + parts.Second * 1s + TimeSpan(parts.Ticks));
}

void AppendPadded(std::string& text, int number, std::size_t width) {
    DigitBuffer buffer;
    const std::string_view digits = ToDigits(number, buffer);
    text.append(width - std::min(width, digits.size()), '0').append(digits);
}

} // namespace

// The clamp comes before the kind is added: LastMoment is below 2^62 ticks, so the top two bits
// stay free.
DateTime::DateTime(TimeSpan sinceYearOne, Kind kind)
    : m_data(std::clamp(sinceYearOne, TimeSpan(0), LastMoment).count() | static_cast<uint64_t>(kind) << 62) {}

DateTime::DateTime(year_month_day day, TimeSpan timeOfDay, Kind kind)
    : DateTime(sys_days(day) - YearOne + timeOfDay, kind) {}

DateTime DateTime::FromClock(std::chrono::system_clock::time_point moment) {
    return DateTime(UnixEpoch + floor<TimeSpan>(moment.time_since_epoch()), Kind::Utc);
}

DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds) {
    // The clamp comes before the conversion, because a large count of milliseconds times 10,000
    // would overflow the ticks.
    constexpr int64_t first = floor<std::chrono::milliseconds>(-UnixEpoch).count();
    constexpr int64_t last = floor<std::chrono::milliseconds>(LastMoment - UnixEpoch).count();
    return DateTime(UnixEpoch + std::chrono::milliseconds(std::clamp(milliseconds, first, last)), Kind::Utc);
}

int64_t DateTime::ToUnixMilliseconds() const {
    return floor<std::chrono::milliseconds>(SinceYearOne() - UnixEpoch).count();
}

year_month_day DateTime::Day() const { return year_month_day(YearOne + floor<days>(SinceYearOne())); }
TimeSpan DateTime::TimeOfDay() const { return SinceYearOne() % days(1); }
DateTime DateTime::Midnight() const { return *this - TimeOfDay(); }

DateTime operator+(DateTime date, TimeSpan span) {
    // After clamping, the sum cannot overflow.
    const TimeSpan bounded = std::clamp(span, -LastMoment, LastMoment);
    return DateTime(date.SinceYearOne() + bounded, date.GetKind());
}

// Reads only the ticks and ignores the kind, so ToUtc and ToPacked can pass a local time as a
// first guess.
TimeSpan DateTime::LocalOffset(DateTime utc) {
    const std::time_t seconds = floor<std::chrono::seconds>(utc.SinceYearOne() - UnixEpoch).count();
    std::tm local{};
    localtime_r(&seconds, &local);
    return std::chrono::seconds(local.tm_gmtoff);
}

DateTime DateTime::ToLocal() const {
    if (GetKind() == Kind::Local) return *this;
    return DateTime(SinceYearOne() + LocalOffset(*this), Kind::Local);
}

DateTime DateTime::ToUtc() const {
    if (GetKind() == Kind::Utc) return *this;
    // The first offset treats local time as UTC and can fall on the wrong side of a clock change,
    // so it only serves to find a UTC time for the second lookup. If -5 h becomes -4 h at 7:00
    // UTC, local 3:30 first gives -5 h, which leads to 8:30 UTC, where the offset is -4 h. The
    // result is 7:30 UTC.
    const TimeSpan nearby = LocalOffset(*this);
    return DateTime(SinceYearOne() - LocalOffset(*this - nearby), Kind::Utc);
}

int64_t DateTime::ToPacked() const {
    if (GetKind() != Kind::Local) return static_cast<int64_t>(m_data);
    // If the UTC time is before the year 1, the ticks wrap to the top of their range.
    const TimeSpan nearby = LocalOffset(*this);
    // This stays a TimeSpan because a DateTime would clamp a negative value to 0.
    const TimeSpan utc = SinceYearOne() - LocalOffset(*this - nearby);
    return static_cast<int64_t>((utc.count() & TickBits) | (m_data & ~TickBits));
}

DateTime DateTime::FromPacked(int64_t packed) {
    const auto data = static_cast<uint64_t>(packed);
    const TimeSpan ticks(static_cast<int64_t>(data & TickBits));
    const auto kind = static_cast<Kind>(std::min<uint64_t>(data >> 62, 2));
    if (kind != Kind::Local) return DateTime(ticks, kind);
    // Undoes the wrap of ToPacked: 2^62 - 1 becomes -1. The day of margin is for late local times
    // in zones behind UTC, whose UTC ticks lie past LastMoment without having wrapped.
    const TimeSpan utc = ticks > LastMoment + days(1) ? ticks - TimeSpan(int64_t(1) << 62) : ticks;
    // Only the lookup uses a clamped time. The sum starts from the unclamped one, so dates at
    // either end of the range survive the round trip.
    return DateTime(utc + LocalOffset(DateTime(utc)), kind);
}

std::string DateTime::ToText(std::string_view format) const {
    const std::chrono::hh_mm_ss time(TimeOfDay());
    const year_month_day day = Day();
    Parts parts{int(day.year()),
                int(unsigned(day.month())),
                int(unsigned(day.day())),
                int(time.hours().count()),
                int(time.minutes().count()),
                int(time.seconds().count()),
                int(time.subseconds().count())};

    std::string text;
    while (!format.empty()) {
        const std::string_view run = TakeRun(format);
        if (run == "yy") {
            AppendPadded(text, parts.Year % 100, 2);
        } else if (run[0] == 'h') {
            // Maps 0 to 12 and 13 to 1.
            AppendPadded(text, (parts.Hour + 11) % 12 + 1, run.size());
        } else if (run[0] == 't') {
            text.append(parts.Hour < 12 ? "AM" : "PM");
        } else if (const int* const number = parts.Find(run[0])) {
            AppendPadded(text, *number, run.size());
        } else {
            text.append(run);
        }
    }
    return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view format) {
    Parts parts;
    bool hasAmPm = false;
    while (!format.empty()) {
        const std::string_view run = TakeRun(format);
        if (int* const number = parts.Find(run[0])) {
            if (!TakeNumber(text, run.size(), *number)) return {};
        } else if (run[0] == 't') {
            if (!TakeAmPm(text, parts)) return {};
            hasAmPm = true;
        } else {
            if (!text.starts_with(run)) return {};
            text.remove_prefix(run.size());
        }
    }
    // This waits until all fields are read. 12 AM becomes 0, 12 PM stays 12 and 5 PM becomes 17.
    if (hasAmPm) parts.Hour = parts.Hour % 12 + (parts.Afternoon ? 12 : 0);
    return text.empty() ? Compose(parts) : std::nullopt;
}

} // namespace platform
