#pragma once

#include "analytics/EventLog.h"
#include "tests/GameTest.h"

#include <algorithm>
#include <fstream>

namespace Zephrun {

// A telemetry event as it stands in the log.
struct SentEvent {
    // "-" if the event does not have the key.
    std::string Value(std::string_view key) const {
        const auto found = std::ranges::find(Parameters, key, &std::pair<std::string, std::string>::first);
        return found == Parameters.end() ? "-" : found->second;
    }
    // The values of these keys, each followed by "|".
    std::string Get(std::initializer_list<std::string_view> keys) const {
        std::string all;
        for (const std::string_view key : keys) all.append(Value(key)).append("|");
        return all;
    }
    // In their order, each followed by a blank.
    std::string Keys() const {
        std::string all;
        for (const auto& [key, value] : Parameters) all.append(key).append(" ");
        return all;
    }

    std::string Type;
    std::vector<std::pair<std::string, std::string>> Parameters;
};

// Reads the telemetry events that a test's game has logged since the last call.
class SentTelemetry {
public:
    explicit SentTelemetry(const TestFolder& dataFolder)
        : m_path(dataFolder / std::string(EventLog::TelemetryFile)) {}

    std::vector<SentEvent> Take() {
        std::ifstream file(m_path);
        file.seekg(m_position);
        std::vector<SentEvent> events;
        std::string line;
        bool isInEvent = false;
        while (std::getline(file, line)) {
            m_position += static_cast<std::streamoff>(line.size()) + 1;
            if (line.starts_with('{')) continue; // Analytics logs to the same file
            if (line.empty()) {
                isInEvent = false;
            } else if (!isInEvent) { // the line with the date
                isInEvent = true;
                events.emplace_back();
            } else if (events.back().Type.empty()) {
                events.back().Type = line;
            } else {
                const std::size_t colon = line.find(": ");
                events.back().Parameters.emplace_back(line.substr(0, colon), line.substr(colon + 2));
            }
        }
        return events;
    }
    std::vector<SentEvent> Take(std::string_view type) {
        std::vector<SentEvent> events = Take();
        std::erase_if(events, [&](const SentEvent& event) { return event.Type != type; });
        return events;
    }

private:
    std::string m_path;
    std::streamoff m_position = 0;
};

} // namespace Zephrun
