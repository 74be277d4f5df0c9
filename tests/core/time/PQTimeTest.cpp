#include "core/time/PQTime.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "platform/objects/ClockReading.h"
#include "platform/objects/Object.h"
#include "platform/objects/Time.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {
namespace {

using namespace std::chrono_literals;

class FailingListener : public platform::Component {
    REFLECTED
private:
    void Event_GameTimeCorrected(const TimeCorrection&) { throw std::runtime_error("cannot save"); }
};
DESCRIBE(FailingListener, platform::Component, Event_GameTimeCorrected)

class PQTimeTest : public EngineTest {
protected:
    PQTimeTest() {
        Time::SetWallClock(m_device);
        Time::SetUptime(1h);
        Object::Make("time").Add<PQTime>();
    }
    static void PassTime(TimeSpan time) { Time::SetUptime(Time::Uptime() + time); }
    static TimeSpan SinceEpoch() { return std::chrono::milliseconds(PQTime::GetUnixTimestampMilliseconds()); }

    const DateTime m_device = DateTime::FromUnixMilliseconds(1'600'000'000'123);
};

TEST_F(PQTimeTest, FollowsTheServerAndNotTheDevice) {
    EXPECT_EQ(PQTime::Now(), m_device) << "a new player's clock begins with it";
    Time::SetWallClock(m_device + 24h);
    PassTime(10s);
    EXPECT_EQ(PQTime::Now(), m_device + 10s);
    PQTime::UpdateTimeFromTrustedSource(5000, false);
    EXPECT_FALSE(PQTime::GetCurrentTime().IsTrustedTime || PQTime::IsConfirmed());

    for (const int64_t milliseconds : {0, 5000}) {
        PQTime::UpdateTimeFromTrustedSource(milliseconds, true);
        EXPECT_TRUE(PQTime::GetCurrentTime().IsTrustedTime);
        EXPECT_EQ(PQTime::GetUnixTimestampMilliseconds(), milliseconds);
    }
    m_engine.SetSuspended(true);
    PassTime(8h);
    m_engine.SetSuspended(false);
    EXPECT_EQ(SinceEpoch(), 8h + 5s);
    EXPECT_FALSE(PQTime::GetCurrentTime().IsTrustedTime);
    EXPECT_TRUE(PQTime::IsConfirmed());
}

// The session calls this before it reads the rest of the login's answer.
TEST_F(PQTimeTest, AFailingListenerDoesNotStopTheCaller) {
    PQEventDispatch::RegisterInterest(EventNames::GameTimeCorrected,
                                      &Object::Make("listener").Add<FailingListener>());
    EXPECT_NO_THROW(PQTime::UpdateTimeFromTrustedSource(5000, true));
    EXPECT_TRUE(PQTime::IsConfirmed());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(PQTimeTest, GoesOnAfterARestart) {
    const std::string boot = ClockReading::CurrentBoot();
    const struct {
        const char* Name;
        ClockReading Saved;
        TimeSpan Expected;
        bool IsConfirmed;
    } cases[]{
        {"after a reboot", {DateTime::FromUnixMilliseconds(0), 10min, "another"}, 60min, false},
        {"after a reboot that took the id along",
         {DateTime::FromUnixMilliseconds(0), 2h, boot},
         60min,
         false},
        {"in the same boot", {DateTime::FromUnixMilliseconds(0), 10min, boot}, 50min, true},
    };
    for (const auto& item : cases) {
        SCOPED_TRACE(item.Name);
        PQPropertyList save;
        save.AddProperty("PQTime_Reading", item.Saved.ToText());
        PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, save);
        EXPECT_EQ(SinceEpoch(), item.Expected);
        EXPECT_EQ(PQTime::IsConfirmed(), item.IsConfirmed);
    }
}

} // namespace
} // namespace Zephrun
