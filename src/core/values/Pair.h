#pragma once

#include <utility>

namespace Zephrun {

// Two values that travel together and may be filled one after the other.
template <class T, class U>
struct Pair {
    T First{};
    U Second{};

    // The one shared pair of these types: the next call overwrites it.
    static Pair& Instance(T first, U second) {
        static Pair instance;
        return instance = {std::move(first), std::move(second)};
    }
};

} // namespace Zephrun
