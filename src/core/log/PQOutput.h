#pragma once

#include "platform/log/Console.h"
#include "platform/text/Format.h"

#include <concepts>
#include <string_view>

namespace Zephrun {

// The logging interface for all game code.
class PQOutput {
public:
    // Whether warnings and information are logged too: in the developers' program and in tests.
    static bool IsDevelopmentBuild() { return platform::Console::IsVerbose(); }
    // Call at startup.
    static void SetUpConsole();

    // These do nothing outside development builds.
    static void Log(std::string_view message);
    static void Log(std::string_view message, std::string_view color) {
        LogFormat("<color={0}>{1}</color>", color, message);
    }
    template <class... Arguments>
    static void LogFormat(std::string_view format, const Arguments&... args) {
        if (IsDevelopmentBuild()) Log(platform::Format(format, args...));
    }
    static void LogWarning(std::string_view message);

    // Also calls the error handlers of PQVessaCore, in every build.
    static void LogError(std::string_view message);
    // Breadcrumbs record what led up to an error. They are only sent to the handlers of PQVessaCore.
    static void Breadcrumb(std::string_view message);
    static void DevBreadcrumb(std::string_view message);

    // These overloads log only if the condition is true.
    static void Log(std::same_as<bool> auto condition, std::string_view message) {
        if (condition) Log(message);
    }
    template <class... Arguments>
    static void LogFormat(std::same_as<bool> auto condition, std::string_view format,
                          const Arguments&... args) {
        if (condition) LogFormat(format, args...);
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

    // Asks the device's native log to report a test error.
    static void TestNativeLogError();
};

} // namespace Zephrun
