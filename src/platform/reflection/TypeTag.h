#pragma once

#include <string_view>

namespace platform {

// Identifies a type at run time. Each type has one tag, compared by address. Also works for incomplete types.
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

// A type-erased argument for an operation: the type and address of a value that the caller owns.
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
