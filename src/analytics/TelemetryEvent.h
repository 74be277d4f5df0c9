#pragma once

#include "platform/reflection/Enumeration.h"
#include "platform/text/Format.h"

#include <optional>
#include <string>
#include <vector>

namespace Zephrun {

// A telemetry event: its name, and its parameters in the order in which they were added.
class TelemetryEvent {
public:
    struct ParameterPair {
        std::string Key;
        std::string Value;
    };

    explicit TelemetryEvent(std::string_view eventType) : m_eventType(eventType) {}

    const std::string& EventType() const { return m_eventType; }
    const std::vector<ParameterPair>& Parameters() const { return m_parameters; }

    // Floats have up to 7 significant digits, and enumerations are written by name. A key may occur twice.
    template <class T>
    void AddParameter(std::string_view key, const T& value) {
        if constexpr (std::is_enum_v<T>)
            m_parameters.push_back({std::string(key), std::string(platform::EnumName(value))});
        else
            m_parameters.push_back({std::string(key), platform::ToText(value)});
    }
    // A missing value leaves out the key.
    template <class T>
    void AddParameter(std::string_view key, const std::optional<T>& value) {
        if (value) AddParameter(key, *value);
    }

private:
    std::string m_eventType;
    std::vector<ParameterPair> m_parameters;
};

} // namespace Zephrun
