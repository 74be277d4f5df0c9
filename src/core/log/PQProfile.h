#pragma once

#include <string_view>

namespace Zephrun {

// Logs how long stretches of code take, one inside the other. Nothing outside of development builds.
class PQProfile {
public:
    static void Begin(std::string_view message = {});
    static void End(std::string_view message);
};

} // namespace Zephrun
