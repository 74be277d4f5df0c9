#pragma once

#include "platform/reflection/TypeTag.h"

#include <array>
#include <span>
#include <type_traits>

namespace Zephrun {

// One event of the bus, whatever it carries. The index counts the rows of the events' list, from 0.
struct BusEventInfo {
    std::string_view Name;
    int Index;
    // The types of the arguments without const and reference.
    std::span<const platform::TypeTag* const> Arguments;
};

template <class... A>
inline constexpr std::array<const platform::TypeTag*, sizeof...(A)> argumentTags{
    &platform::typeTag<std::remove_cvref_t<A>>...};

template <class... A>
struct BusEvent : BusEventInfo {
    constexpr BusEvent(std::string_view name, int index) : BusEventInfo{name, index, argumentTags<A...>} {}
};

} // namespace Zephrun
