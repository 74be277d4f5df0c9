#pragma once

#include <string>

namespace Zephrun {

// Logs an error about missing or broken track data. Each distinct message is logged only once.
void ReportMissingContent(const std::string& message);

} // namespace Zephrun
