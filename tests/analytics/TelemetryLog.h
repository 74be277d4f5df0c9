#pragma once

#include "analytics/EventLog.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>

#include <sstream>

// A telemetry event as "telemetry_events.log" has it.
struct LoggedEvent {
    std::string Name;
    std::vector<std::pair<std::string, std::string>> Parameters;

    // Returns "(no KEY)" if the event does not have the key.
    std::string operator[](std::string_view key) const {
        const auto found = std::ranges::find(Parameters, key, &std::pair<std::string, std::string>::first);
        return found == Parameters.end() ? "(no " + std::string(key) + ")" : found->second;
    }
    // In the order of the file, with a space after each.
    std::string Keys() const {
        std::string keys;
        for (const auto& [key, value] : Parameters) keys += key + " ";
        return keys;
    }
};

// Reads the game's telemetry from its data folder.
class TelemetryLog {
public:
    explicit TelemetryLog(const TestFolder& dataFolder)
        : m_path(dataFolder / std::string(Zephrun::EventLog::TelemetryFile)) {}

    // Returns the events that were written since the last call.
    std::vector<LoggedEvent> Take() {
        const std::string text = platform::Files::ReadWhole(m_path).value_or("");
        std::istringstream lines(text.substr(m_readLength));
        m_readLength = text.size();
        std::vector<LoggedEvent> events;
        bool isInEvent = false;
        for (std::string line; std::getline(lines, line);) {
            if (line.empty()) {
                isInEvent = false;
            } else if (!std::exchange(isInEvent, true)) { // the line has the time, and the next one the name
                std::getline(lines, events.emplace_back().Name);
            } else {
                const std::size_t colon = line.find(": ");
                events.back().Parameters.emplace_back(line.substr(0, colon), line.substr(colon + 2));
            }
        }
        return events;
    }
    // The names of these events, with a space after each.
    std::string TakeNames() {
        std::string names;
        for (const LoggedEvent& event : Take()) names += event.Name + " ";
        return names;
    }

private:
    std::string m_path;
    std::size_t m_readLength = 0;
};
