/*
 * Runs a callable immediately, and only if a condition holds.
 */
#pragma once

#include <concepts>

namespace Zephrun {

class DebugUtilities {
public:
    static void ConditionalAction(bool condition, const std::invocable auto& action) {
        if (condition) action();
    }
};

} // namespace Zephrun
