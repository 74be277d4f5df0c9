#include "core/log/PQOutput.h"

#include "platform/log/Console.h"

namespace Zephrun {

void PQOutput::Log(std::string_view message) {
    if constexpr (IsDevelopmentBuild()) platform::Console::Log(message);
}

void PQOutput::LogWarning(std::string_view message) {
    if constexpr (IsDevelopmentBuild()) platform::Console::LogWarning(message);
}

void PQOutput::LogError(std::string_view message) { platform::Console::LogError(message); }

} // namespace Zephrun
