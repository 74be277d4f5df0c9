#include "core/time/PQTime.h"

#include "platform/objects/Engine.h"

namespace Zephrun {

DESCRIBE(PQTime, platform::Component, )
DESCRIBE_RECORD(PQTime::PQDateTime, CurrentTime, IsTrustedTime)

namespace {

struct Clock {
    platform::Ref<PQTime> Component;
    platform::DateTime CurrentTime;
    bool IsTrusted = false;
    bool ServerContacted = false;
};

Clock& ClockState() { return platform::Engine::State<Clock>(); }

} // namespace

PQTime* PQTime::Instance() { return ClockState().Component.Get(); }
bool PQTime::IsTrustedTime() { return ClockState().IsTrusted; }
bool PQTime::ServerContacted() { return ClockState().ServerContacted; }

void PQTime::OnCreate() {
    Component::OnCreate();
    ClockState().Component = this;
}

void PQTime::OnFrame() {
    if (!m_shouldUpdate) return;
    const auto ticks = static_cast<int64_t>(platform::Time::UnscaledDelta() * 1e7f);
    ClockState().CurrentTime = ClockState().CurrentTime + platform::TimeSpan(ticks);
}

void PQTime::OnSuspend(bool suspended) {
    if (!suspended) return;
    m_shouldUpdate = false;
    ClockState().IsTrusted = false;
}

PQTime::PQDateTime PQTime::GetCurrentTime() {
    const Clock& clock = ClockState();
    return {clock.IsTrusted ? clock.CurrentTime : platform::Time::UtcNow(), clock.IsTrusted};
}

int64_t PQTime::GetUnixTimestampMilliseconds() {
    return GetCurrentTime().CurrentTime.SinceYearOne().count() / 10000 - EpochOffsetMS;
}

void PQTime::UpdateTimeFromTrustedSource(int64_t milliseconds, bool valid) {
    Clock& clock = ClockState();
    clock.ServerContacted = true;
    // Without the component the clock would not advance, so it must not be marked as trusted.
    if (!valid || !clock.Component) return;
    clock.CurrentTime = platform::DateTime::FromUnixMilliseconds(milliseconds);
    clock.IsTrusted = true;
    clock.Component->m_shouldUpdate = true;
}

} // namespace Zephrun
