#pragma once

#include <string_view>

namespace platform {

// Tells types apart while the program runs: one tag a type, compared by address. Says nothing of how the type
// is built, so it serves for types that are only declared.
struct TypeTag {
    std::string_view Name;
};

namespace detail {
template <class T>
consteval std::string_view NameOf() {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr std::size_t start = text.find("T = ") + 4;
    return text.substr(start, text.find_first_of(";]", start) - start);
}
} // namespace detail

template <class T>
inline constexpr TypeTag typeTag{detail::NameOf<T>()};

// A value on its way to an operation: what it is and where it stands. Lives on the caller's stack.
struct Argument {
    const TypeTag* Tag;
    const void* Address;

    template <class T>
    static Argument Of(const T& value) {
        return {&typeTag<T>, &value};
    }
    template <class T>
    const T* As() const {
        return Tag == &typeTag<T> ? static_cast<const T*>(Address) : nullptr;
    }
};

} // namespace platform
