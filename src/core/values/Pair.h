#pragma once

#include <utility>

namespace Zephrun {

// A pair of values that can be set separately.
template <class T, class U>
struct Pair {
    T First{};
    U Second{};

    // Fills and returns the shared instance for these types. The next call overwrites it.
    static Pair& Instance(T first, U second) {
        static Pair instance;
        return instance = {std::move(first), std::move(second)};
    }
};

} // namespace Zephrun
