#pragma once

#include "platform/Errors.h"

#include <string>
#include <string_view>

namespace Zephrun {

// Checks the arguments of the publisher layer's functions. They throw an InvalidArgumentError with the
// message.
class Assert {
public:
    // The argument is a pointer, an optional or a callback.
    static void NotNull(const auto& argument, std::string_view message) {
        IsTrue(static_cast<bool>(argument), message);
    }
    static void IsTrue(bool expression, std::string_view message) {
        if (!expression) throw platform::InvalidArgumentError(std::string(message));
    }
};

} // namespace Zephrun
