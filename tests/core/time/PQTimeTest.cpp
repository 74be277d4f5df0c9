#include "core/time/PQTime.h"
#include "platform/objects/Object.h"
#include "platform/objects/Time.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {
namespace {

using platform::DateTime;
using PQTimeTest = EngineTest;

TEST_F(PQTimeTest, TrustsServerTimeUntilSuspended) {
    const DateTime device = DateTime::FromUnixMilliseconds(1'600'000'000'123);
    platform::Time::SetWallClock(device + platform::TimeSpan(9999));
    PQTime::UpdateTimeFromTrustedSource(0, true);
    EXPECT_FALSE(PQTime::IsTrustedTime()) << "nothing would move the clock yet";

    platform::Object::Make("time").Add<PQTime>();
    EXPECT_EQ(PQTime::GetUnixTimestampMilliseconds(), 1'600'000'000'123);
    PQTime::UpdateTimeFromTrustedSource(5000, false);
    EXPECT_FALSE(PQTime::GetCurrentTime().IsTrustedTime);

    PQTime::UpdateTimeFromTrustedSource(5000, true);
    platform::Time::SetScale(0);
    RunFrames(4, 0.25);
    platform::Time::SetWallClock(device + std::chrono::hours(24));
    EXPECT_EQ(PQTime::GetUnixTimestampMilliseconds(), 6000);
    EXPECT_TRUE(PQTime::GetCurrentTime().IsTrustedTime);

    m_engine.SetSuspended(true);
    m_engine.SetSuspended(false);
    EXPECT_FALSE(PQTime::GetCurrentTime().IsTrustedTime);
    EXPECT_EQ(PQTime::GetCurrentTime().CurrentTime, device + std::chrono::hours(24));
}

} // namespace
} // namespace Zephrun
