#pragma once

#include "platform/text/Format.h"

#include <concepts>
#include <string_view>

namespace Zephrun {

// The game's one way to log.
class PQOutput {
public:
    static constexpr bool IsDevelopmentBuild() {
#ifdef BUILD_DEVELOPMENT
        return true;
#else
        return false;
#endif
    }
    // At the program's start: only development builds write more than errors to the console.
    static void SetUpConsole();

    // Nothing outside of development builds.
    static void Log(std::string_view message);
    static void Log(std::string_view message, std::string_view color) {
        LogFormat("<color={0}>{1}</color>", color, message);
    }
    template <class... Arguments>
    static void LogFormat(std::string_view format, const Arguments&... args) {
        if constexpr (IsDevelopmentBuild()) Log(platform::Format(format, args...));
    }
    static void LogWarning(std::string_view message);

    // Reaches the error handlers of PQVessaCore in every build.
    static void LogError(std::string_view message);
    // What led to an error; only for the handlers of PQVessaCore.
    static void Breadcrumb(std::string_view message);
    static void DevBreadcrumb(std::string_view message);

    // The same, but only when the condition holds.
    static void Log(std::same_as<bool> auto condition, std::string_view message) {
        if (condition) Log(message);
    }
    static void LogWarning(std::same_as<bool> auto condition, std::string_view message) {
        if (condition) LogWarning(message);
    }
    static void LogError(std::same_as<bool> auto condition, std::string_view message) {
        if (condition) LogError(message);
    }
    static void Breadcrumb(std::same_as<bool> auto condition, std::string_view message) {
        if (condition) Breadcrumb(message);
    }
    static void DevBreadcrumb(std::same_as<bool> auto condition, std::string_view message) {
        if (condition) DevBreadcrumb(message);
    }

    // Asks the device's own log for an error; this device has none to ask.
    static void TestNativeLogError() {}
};

} // namespace Zephrun
