#include "platform/log/Console.h"

// Like in the players' program, so that no benchmark measures the logging of details.
[[maybe_unused]] static const bool isQuiet = (platform::Console::SetVerbose(false), true);
