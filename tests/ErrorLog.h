/*
 * Gathers logged errors through a console listener and checks their number against the console's
 * own count.
 */
#pragma once

#include "platform/log/Console.h"

#include <string>
#include <utility>
#include <vector>

// Collects the error lines that are logged while it exists.
class ErrorLog {
public:
    ErrorLog() {
        using Kind = platform::Console::Kind;
        m_listener =
            platform::Console::AddListener([this](std::string_view text, std::string_view, Kind kind) {
                if (kind != Kind::Log && kind != Kind::Warning) m_errors.emplace_back(text);
            });
    }
    // The listener holds `this`, so it must not outlive the object.
    ~ErrorLog() { platform::Console::RemoveListener(m_listener); }
    ErrorLog(const ErrorLog&) = delete;

    // Returns the errors since the last call.
    std::vector<std::string> Take() {
        const std::size_t count = platform::Console::ErrorCount();
        // If the console counted three new errors but the listener got two, one line stands for
        // the rest, however many are missing.
        if (count - std::exchange(m_count, count) > m_errors.size())
            m_errors.emplace_back(
                "an error that reached no listener, such as one on another thread; see above");
        return std::exchange(m_errors, {});
    }

private:
    std::vector<std::string> m_errors;
    std::size_t m_count = platform::Console::ErrorCount();
    int m_listener = 0;
};
