#pragma once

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
    static void LogWarning(std::string_view message);

    // Reaches the error handlers of PQVessaCore in every build.
    static void LogError(std::string_view message);
    // What led to an error; only for the handlers of PQVessaCore.
    static void Breadcrumb(std::string_view message);
    static void DevBreadcrumb(std::string_view message);

    // Asks the device's own log for an error; this device has none to ask.
    static void TestNativeLogError() {}
};

} // namespace Zephrun
