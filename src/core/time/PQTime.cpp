#include "core/time/PQTime.h"

#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(PQTime, platform::Component, )

namespace {

platform::Ref<PQTime> s_instance;
platform::DateTime s_currentTime;
bool s_isTrustedTime = false;
bool s_serverContacted = false;

} // namespace

PQTime* PQTime::Instance() { return s_instance.Get(); }
bool PQTime::IsTrustedTime() { return s_isTrustedTime; }
bool PQTime::ServerContacted() { return s_serverContacted; }

void PQTime::OnCreate() {
    Component::OnCreate();
    s_instance = this;
}

void PQTime::OnFrame() {
    if (!m_shouldUpdate) return;
    s_currentTime =
        s_currentTime + platform::TimeSpan(static_cast<int64_t>(platform::Time::UnscaledDelta() * 1e7f));
}

void PQTime::OnSuspend(bool suspended) {
    if (!suspended) return;
    m_shouldUpdate = false;
    s_isTrustedTime = false;
}

PQTime::PQDateTime PQTime::GetCurrentTime() {
    return {s_isTrustedTime ? s_currentTime : platform::Time::UtcNow(), s_isTrustedTime};
}

int64_t PQTime::GetUnixTimestampMilliseconds() {
    return GetCurrentTime().CurrentTime.SinceYearOne().count() / 10000 - EpochOffsetMS;
}

void PQTime::UpdateTimeFromTrustedSource(int64_t milliseconds, bool valid) {
    s_serverContacted = true;
    // Without the component the time would stand still, and nobody may trust that.
    if (!valid || !Instance()) return;
    s_currentTime = platform::DateTime::FromUnixMilliseconds(milliseconds);
    s_isTrustedTime = true;
    Instance()->m_shouldUpdate = true;
}

} // namespace Zephrun
