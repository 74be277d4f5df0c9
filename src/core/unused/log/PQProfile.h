#pragma once

#include <string_view>

namespace Zephrun {

// Logs how long sections of code take. Sections can be nested. Does nothing outside development builds.
class PQProfile {
public:
    static void Begin(std::string_view message = {});
    static void End(std::string_view message);
};

} // namespace Zephrun
