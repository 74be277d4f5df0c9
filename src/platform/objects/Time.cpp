/*
 * Reads and writes the clock values in the engine's m_clocks, which all callers share; nothing
 * here advances them. UtcNow() and Uptime() differ: they ask the system on each call, unless a
 * fixed value has been set.
 */
#include "platform/objects/Time.h"

#include "platform/objects/ClockReading.h"
#include "platform/objects/Engine.h"

namespace platform {

double Time::Real() { return Engine::Get().m_clocks.Real; }
double Time::Scaled() { return Engine::Get().m_clocks.Scaled; }
float Time::UnscaledDelta() { return Engine::Get().m_clocks.UnscaledDelta; }
std::uint64_t Time::Frame() { return Engine::Get().m_clocks.Frame; }

float Time::Delta() {
    const auto& clocks = Engine::Get().m_clocks;
    // The same call thus suits code that runs per step and code that runs per frame.
    return clocks.IsInStep ? clocks.StepLength : clocks.ScaledDelta;
}

float Time::Scale() { return Engine::Get().m_clocks.Scale; }
// A negative scale is stored as 0: -0.5 has the same effect as 0.
void Time::SetScale(float scale) { Engine::Get().m_clocks.Scale = std::max(scale, 0.0f); }
float Time::StepLength() { return Engine::Get().m_clocks.StepLength; }
void Time::SetStepLength(float seconds) { Engine::Get().m_clocks.StepLength = seconds; }
int Time::TargetFrameRate() { return Engine::Get().m_clocks.TargetFrameRate; }
void Time::SetTargetFrameRate(int framesPerSecond) {
    Engine::Get().m_clocks.TargetFrameRate = framesPerSecond;
}

DateTime Time::UtcNow() {
    const std::optional<DateTime>& wall = Engine::Get().m_clocks.Wall;
    // A set value is returned unchanged on each call until it is replaced or removed.
    return wall ? *wall : DateTime::FromClock(std::chrono::system_clock::now());
}

void Time::SetWallClock(std::optional<DateTime> utc) { Engine::Get().m_clocks.Wall = utc; }

TimeSpan Time::Uptime() {
    const std::optional<TimeSpan>& uptime = Engine::Get().m_clocks.Uptime;
    return uptime ? *uptime : ClockReading::MachineUptime();
}

void Time::SetUptime(std::optional<TimeSpan> uptime) { Engine::Get().m_clocks.Uptime = uptime; }

} // namespace platform
