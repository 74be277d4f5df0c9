#pragma once

#include "platform/text/DateTime.h"

#include <cstdint>

namespace platform {

// The engine's clocks. All of them stand still within a frame.
class Time {
public:
    // Seconds since the engine began; go on while the application is suspended.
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
    // Seconds since the machine began, with the time that it slept. Nobody can set this clock.
    static double Uptime();

    // For tests: the wall clock stands at this moment until it is set again; none gives it back to the
    // machine.
    static void SetWallClock(std::optional<DateTime> utc);
};

} // namespace platform
