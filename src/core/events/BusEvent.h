#pragma once

#include "platform/reflection/TypeTag.h"

#include <array>
#include <span>
#include <type_traits>

namespace Zephrun {

// Describes a bus event independently of its argument types. Index is its zero-based row in the event list.
struct BusEventInfo {
    std::string_view Name;
    int Index;
    // The argument types, with const and references removed.
    std::span<const platform::TypeTag* const> Arguments;
};

template <class... A>
inline constexpr std::array<const platform::TypeTag*, sizeof...(A)> argumentTags{
    &platform::typeTag<std::remove_cvref_t<A>>...};

// A bus event with typed arguments, so that GenerateEvent is checked at compile time.
template <class... A>
struct BusEvent : BusEventInfo {
    constexpr BusEvent(std::string_view name, int index) : BusEventInfo{name, index, argumentTags<A...>} {}
};

} // namespace Zephrun
