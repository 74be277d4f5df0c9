#pragma once

#include <concepts>

namespace Zephrun {

// Small helpers for debugging.
class DebugUtilities {
public:
    static void ConditionalAction(bool condition, const std::invocable auto& action) {
        if (condition) action();
    }
};

} // namespace Zephrun
