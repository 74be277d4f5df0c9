#include "platform/text/DateTime.h"
#include "tests/TimeZone.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

constexpr const char* Berlin = "CET-1CEST,M3.5.0,M10.5.0/3";
const DateTime LastMoment = DateTime(TimeSpan::max());

TEST(DateTime, ConvertsUnixMilliseconds) {
    const DateTime date(2025y / 1 / 2, 16h);
    EXPECT_EQ(date.ToUnixMilliseconds(), 1735833600000);
    EXPECT_EQ(DateTime::FromUnixMilliseconds(1735833600000), date);
    EXPECT_EQ(DateTime::FromUnixMilliseconds(0), DateTime(1970y / 1 / 1));
    EXPECT_EQ((DateTime(1970y / 1 / 1) + TimeSpan(19999)).ToUnixMilliseconds(), 1);
    EXPECT_EQ(DateTime::FromClock(std::chrono::system_clock::time_point(1500ms)).ToUnixMilliseconds(), 1500);
}

TEST(DateTime, ClampsToItsRange) {
    EXPECT_EQ(LastMoment.ToText("yyyy-MM-dd HH:mm:ss.fffffff"), "9999-12-31 23:59:59.9999999");
    EXPECT_EQ(DateTime::FromUnixMilliseconds(std::numeric_limits<int64_t>::min()), DateTime());
    EXPECT_EQ(DateTime::FromUnixMilliseconds(std::numeric_limits<int64_t>::max()).Day(), 9999y / 12 / 31);
    EXPECT_EQ(DateTime() - 1h, DateTime());
    EXPECT_EQ(LastMoment + TimeSpan::max(), LastMoment);
    EXPECT_EQ(LastMoment + TimeSpan::min(), DateTime());
}

TEST(DateTime, FormatsAndParses) {
    struct {
        DateTime Date;
        const char* Format;
        const char* Text;
    } const cases[] = {
        {DateTime(2025y / 1 / 2, 16h), DateTime::GeneralFormat.data(), "1/2/2025 4:00:00 PM"},
        {DateTime(2024y / 12 / 31, 5min), DateTime::GeneralFormat.data(), "12/31/2024 12:05:00 AM"},
        {DateTime(2024y / 12 / 31, 12h), DateTime::GeneralFormat.data(), "12/31/2024 12:00:00 PM"},
        {DateTime(2015y / 11 / 12, 18h + 11min), "dd/MM/yyyy HH:mm", "12/11/2015 18:11"},
        {DateTime(33y / 4 / 3), "yyyy-MM-dd", "0033-04-03"},
        {DateTime(2020y / 2 / 29, 1s + TimeSpan(12)), "yyyy-MM-ddTHH:mm:ss.fffffff",
         "2020-02-29T00:00:01.0000012"},
    };
    for (const auto& [date, format, text] : cases) {
        EXPECT_EQ(date.ToText(format), text);
        EXPECT_EQ(DateTime::Parse(text, format), date) << text;
    }
    EXPECT_EQ(DateTime(2025y / 1 / 2, 6h).ToText("MM/dd/yy H:mm:ss"), "01/02/25 6:00:00");
}

TEST(DateTime, RejectsInvalidStrings) {
    for (const char* const text : {"", "2020-12-31", "31/12/2020", "31/12/2020 24:00", "30/02/2020 10:00",
                                   "1/12/2020 10:00", "31/12/0000 10:00", "31/12/2020 10:00 "}) {
        EXPECT_EQ(DateTime::Parse(text, "dd/MM/yyyy HH:mm"), std::nullopt) << text;
    }
    EXPECT_EQ(DateTime::Parse("1/2/2025 13:00:00 PM"), std::nullopt);
    EXPECT_EQ(DateTime::Parse("1/2/2025 1:00:00"), std::nullopt);
}

TEST(DateTime, PackedFormKeepsTheKind) {
    const TimeZone zone(Berlin);
    const TimeSpan noon = DateTime(2025y / 7 / 1, 12h).SinceYearOne();
    const int64_t ticks = noon.count();
    EXPECT_EQ(DateTime(noon).ToPacked(), ticks);
    EXPECT_EQ(DateTime(noon, DateTime::Kind::Utc).ToPacked(), ticks | int64_t(1) << 62);
    // In summer, UTC is two hours behind local time.
    const int64_t local = DateTime(noon, DateTime::Kind::Local).ToPacked();
    EXPECT_EQ(local, std::numeric_limits<int64_t>::min() + ticks - TimeSpan(2h).count());

    const DateTime dates[] = {DateTime(noon), DateTime(noon, DateTime::Kind::Utc),
                              DateTime(noon, DateTime::Kind::Local),
                              DateTime(TimeSpan(5), DateTime::Kind::Local)};
    for (const DateTime date : dates) {
        EXPECT_EQ(DateTime::FromPacked(date.ToPacked()), date);
        EXPECT_EQ(DateTime::FromPacked(date.ToPacked()).GetKind(), date.GetKind());
    }
    EXPECT_EQ(DateTime::FromPacked(std::numeric_limits<int64_t>::max()), LastMoment);
}

TEST(DateTime, UsesTheDevicesTimeZone) {
    const TimeZone zone(Berlin);
    const DateTime winter(2025y / 1 / 1, 23h + 30min, DateTime::Kind::Utc);
    EXPECT_EQ(winter.ToLocal(), DateTime(2025y / 1 / 2, 30min));
    EXPECT_EQ(winter.ToLocal().ToUtc(), winter);
    EXPECT_EQ(DateTime::LocalOffset(DateTime(2025y / 7 / 1)), 2h);
    // Around the switch to summer time at 01:00 UTC.
    for (const int hour : {0, 1, 2}) {
        const DateTime date(2025y / 3 / 30, hour * 1h, DateTime::Kind::Utc);
        EXPECT_EQ(date.ToLocal().ToUtc(), date) << hour;
    }
}

} // namespace
} // namespace platform
