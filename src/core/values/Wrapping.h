#pragma once

#include <concepts>
#include <type_traits>

namespace Zephrun {

// Integer arithmetic that wraps around on overflow, as stored values and the server expect.
template <std::signed_integral T>
constexpr T WrappingAdd(T a, std::type_identity_t<T> b) {
    return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) + static_cast<std::make_unsigned_t<T>>(b));
}
template <std::signed_integral T>
constexpr T WrappingSubtract(T a, std::type_identity_t<T> b) {
    return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) - static_cast<std::make_unsigned_t<T>>(b));
}
template <std::signed_integral T>
constexpr T WrappingMultiply(T a, std::type_identity_t<T> b) {
    return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) * static_cast<std::make_unsigned_t<T>>(b));
}

} // namespace Zephrun
