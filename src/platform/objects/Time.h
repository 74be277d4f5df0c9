#pragma once

#include "platform/text/DateTime.h"

#include <cstdint>

namespace platform {

// The engine's clocks. Real and scaled time do not advance within a frame.
class Time {
public:
    // Seconds since the engine started, including time spent suspended.
    static double Real();
    // Scaled game time since the last frame; inside a physics step, the length of the step.
    static float Delta();
    static float UnscaledDelta();
    static double Scaled(); // the sum of all scaled deltas
    static std::uint64_t Frame();

    // Takes effect on the deltas of the next frame.
    static float Scale();
    static void SetScale(float scale);
    static float StepLength();
    static void SetStepLength(float seconds);
    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);

    static DateTime UtcNow();
    static DateTime LocalNow() { return UtcNow().ToLocal(); }
    // The time since the machine booted, including sleep. Nobody can set this clock.
    static TimeSpan Uptime();

    // For tests: these freeze the clock at this time. std::nullopt restores the system's clock.
    static void SetWallClock(std::optional<DateTime> utc);
    static void SetUptime(std::optional<TimeSpan> uptime);
};

} // namespace platform
