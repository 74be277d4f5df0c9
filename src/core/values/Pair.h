#pragma once

namespace Zephrun {

// Two values that travel together and may be filled one after the other.
template <class T, class U>
struct Pair {
    T First{};
    U Second{};
};

} // namespace Zephrun
