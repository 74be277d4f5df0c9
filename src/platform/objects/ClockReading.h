#pragma once

#include "platform/text/DateTime.h"

namespace platform {

// What a clock showed at some moment of the machine's uptime. From a saved reading, the clock can go on after
// a restart without asking the device's clock, which anybody can set.
struct ClockReading {
    DateTime Time;
    TimeSpan Uptime{}; // of the machine, at the same moment
    std::string Boot;  // identifies the boot from which the uptime counts

    // The time since the machine booted, including sleep. Can be called on any thread.
    static TimeSpan MachineUptime();
    static const std::string& CurrentBoot();

    // False if the machine has rebooted since.
    bool IsOfThisBoot(TimeSpan uptime) const { return Boot == CurrentBoot() && uptime >= Uptime; }
    // What the clock shows now. After a reboot it is behind by the time for which the machine was off.
    DateTime At(TimeSpan uptime) const { return Time + (IsOfThisBoot(uptime) ? uptime - Uptime : uptime); }

    std::string ToText() const;
    static std::optional<ClockReading> FromText(std::string_view text);
};

} // namespace platform
