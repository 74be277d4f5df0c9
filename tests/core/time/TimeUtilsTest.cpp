#include "core/time/TimeUtils.h"

namespace Zephrun {
namespace {

using platform::DateTime;
using platform::TimeSpan;
using namespace std::chrono_literals;

DateTime At(std::chrono::year_month_day day, TimeSpan timeOfDay = {}) { return DateTime(day, timeOfDay); }

TEST(TimeUtils, RoundsToTheNearestMillisecond) {
    const DateTime epoch = TimeUtils::FromUnixTime(0);
    EXPECT_EQ(epoch, At(1970y / 1 / 1));
    struct {
        int64_t ticks, milliseconds;
    } const cases[] = {{14'999, 1}, {15'000, 2}, {25'000, 2}, {25'001, 3}, {-15'000, -2}, {-5'000, 0}};
    for (const auto& [ticks, milliseconds] : cases) {
        EXPECT_EQ(TimeUtils::ToUnixTime(epoch + TimeSpan(ticks)), milliseconds) << ticks << " ticks";
    }
}

TEST(TimeUtils, ParsesOnlyItsOwnDateFormats) {
    EXPECT_EQ(TimeUtils::DateFromString("31/12/2020"), At(2020y / 12 / 31));
    EXPECT_EQ(TimeUtils::DateTimeFromString("01/02/2021 17:05"), At(2021y / 2 / 1, 17h + 5min));
    EXPECT_EQ(TimeUtils::DateTimeToString(At(2021y / 2 / 1, 17h + 5min)), "01/02/2021 17:05");
    for (std::string_view other : {"2020-12-31", "31/12/20", "32/12/2020", "", "31/12/2020 "}) {
        EXPECT_FALSE(TimeUtils::DateFromString(other)) << other;
    }
}

TEST(TimeUtils, TruncatesAndClampsMilliseconds) {
    EXPECT_EQ(TimeUtils::DeltaSecondsToMilliseconds(-1.9999f), -1999);
    EXPECT_EQ(TimeUtils::SecondsToMilliseconds(1.9999), 1999);
    EXPECT_EQ(TimeUtils::DeltaSecondsToMilliseconds(1e9f), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(TimeUtils::SecondsToMilliseconds(-1e300), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(TimeUtils::SecondsToMilliseconds(std::nan("")), 0);
}

TEST(TimeUtils, FindsTheNextTimePastMidnight) {
    const DateTime noon = At(2020y / 2 / 28, 12h);
    struct {
        std::chrono::milliseconds pastMidnight;
        DateTime next;
    } const cases[] = {
        {1h, At(2020y / 2 / 29, 1h)}, {13h, At(2020y / 2 / 28, 13h)}, {12h, At(2020y / 2 / 29, 12h)}};
    for (const auto& [pastMidnight, next] : cases) {
        EXPECT_EQ(TimeUtils::GetNextDatePastUtcMidnight(noon, pastMidnight.count()), next) << next.ToText();
    }
}

TEST(TimeUtils, ReportsAThresholdAtOneCheckOnly) {
    EXPECT_TRUE(TimeUtils::HasTimePassedThresholdSinceLastCheck(9, 10, 10));
    EXPECT_FALSE(TimeUtils::HasTimePassedThresholdSinceLastCheck(10, 10, 11));
    EXPECT_FALSE(TimeUtils::HasTimePassedThresholdSinceLastCheck(8, 10, 9));
}

} // namespace
} // namespace Zephrun
