#pragma once

#include <string>

namespace Zephrun {

// For authored data that a run asks for in vain: one line in the log, however often it happens.
void ReportMissingContent(const std::string& message);

} // namespace Zephrun
