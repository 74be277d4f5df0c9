#pragma once

#include <string_view>

namespace Zephrun {

// The text files in the data folder that events are logged to. While a run is in progress, the text stays in
// memory until Flush(), because writing a file could delay a frame. A file that cannot be written costs its
// text and one error line. The player's account id is hidden, as in the lines of the Console.
class EventLog {
public:
    static constexpr std::string_view TelemetryFile = "telemetry_events.log";
    static constexpr std::string_view TrackingFile = "tracking_log.txt";

    static void Append(std::string_view fileName, std::string_view text);
    // True if there is no such file, or nothing in it.
    static bool IsEmpty(std::string_view fileName);
    static void Flush();
    // Deletes all log files, and logs nothing more until the next start. For a player who has deleted the
    // account.
    static void DeleteForGood();
};

} // namespace Zephrun
