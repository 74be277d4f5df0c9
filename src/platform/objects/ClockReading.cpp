/*
 * Reads the machine's uptime and boot identifier from Linux, and converts a reading to and from a
 * text of three fields separated by spaces.
 */
#include "platform/objects/ClockReading.h"

#include "platform/text/Format.h"
#include "platform/text/Parse.h"

#include <ctime>
#include <fstream>

namespace platform {

TimeSpan ClockReading::MachineUptime() {
    timespec now{};
    // Unlike CLOCK_MONOTONIC, this clock also counts suspended time.
    clock_gettime(CLOCK_BOOTTIME, &now);
    return std::chrono::duration_cast<TimeSpan>(std::chrono::seconds(now.tv_sec) +
                                                std::chrono::nanoseconds(now.tv_nsec));
}

const std::string& ClockReading::CurrentBoot() {
    // Read once, since the identifier cannot change while the process runs.
    static const std::string boot = [] {
        std::string id;
        std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
        return id;
    }();
    return boot;
}

std::string ClockReading::ToText() const {
    return Format("{0} {1} {2}", Time.SinceYearOne().count(), Uptime.count(), Boot);
}

std::optional<ClockReading> ClockReading::FromText(std::string_view text) {
    // Follows the field order of ToText(): "500 20 abc" gives time 500, uptime 20 and boot "abc".
    // A number that is negative or cannot be parsed gives nullopt.
    const auto time = ParseNumber<int64_t>(TakeToken(text, ' '));
    const auto uptime = ParseNumber<int64_t>(TakeToken(text, ' '));
    if (!time || !uptime || *time < 0 || *uptime < 0) return {};
    return ClockReading{DateTime(TimeSpan(*time), DateTime::Kind::Utc), TimeSpan(*uptime), std::string(text)};
}

} // namespace platform
