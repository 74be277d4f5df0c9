#pragma once

#include "core/log/PQOutput.h"

namespace Zephrun {

// Assertions that log and let the game go on.
class PQAssert {
public:
    static void TrueAndLogError(bool test, std::string_view message) {
        if (!test) PQOutput::LogError(message);
    }
    static void FailAndLogError(std::string_view message) { PQOutput::LogError(message); }
};

} // namespace Zephrun
