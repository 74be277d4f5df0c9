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

    // Only in development builds.
    static void Log(std::string_view message);
    static void LogWarning(std::string_view message);

    static void LogError(std::string_view message);
};

} // namespace Zephrun
