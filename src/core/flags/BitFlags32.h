#pragma once

#include "core/Platform.h"
#include "platform/text/Parse.h"

namespace Zephrun {

// A number of 32 bits as a set: of the values of a flags enumeration (masks), or of the members of a plain
// one (indices). Data and profiles hold the number.
class BitFlags32 {
public:
    constexpr BitFlags32() = default;
    constexpr BitFlags32(int32_t flags) : m_flags(flags) {}
    constexpr int32_t ToInt() const { return m_flags; }

    constexpr bool IsSet(int32_t mask) const { return (mask & ~m_flags) == 0; }
    constexpr bool IsAnySet(int32_t mask) const { return (mask & m_flags) != 0; }
    constexpr bool IsAnySet() const { return m_flags != 0; }
    // These and no others.
    constexpr bool IsAllSet(int32_t flags) const { return m_flags == flags; }
    constexpr void Set(int32_t mask, bool val) { m_flags = val ? m_flags | mask : m_flags & ~mask; }

    // Of the index, the lowest five bits count.
    constexpr bool IsIndexSet(int32_t index) const { return IsAnySet(BitOf(index)); }
    constexpr void SetIndex(int32_t index, bool val) { Set(BitOf(index), val); }
    constexpr void Clear() { m_flags = 0; }

    // The values of all members of a flags enumeration.
    template <class T>
    requires std::is_enum_v<T>
    static BitFlags32 AllSelected() {
        BitFlags32 all;
        for (const auto& member : EnumerationOf<T>().Members())
            all.Set(static_cast<int32_t>(member.Value), true);
        return all;
    }
    // The indices of all members of a plain enumeration.
    template <class T>
    requires std::is_enum_v<T>
    static BitFlags32 AllSelectedNonFlags() {
        BitFlags32 all;
        for (const auto& member : EnumerationOf<T>().Members())
            all.SetIndex(static_cast<int32_t>(member.Value), true);
        return all;
    }
    template <class T>
    requires std::is_enum_v<T>
    static constexpr int32_t SelectFlag(T val) { return BitOf(static_cast<int32_t>(val)); }

    friend constexpr bool operator==(BitFlags32, BitFlags32) = default;

private:
    static constexpr int32_t BitOf(int32_t index) { return static_cast<int32_t>(1u << (index & 31)); }

    int32_t m_flags = 0;
};

inline bool FromText(std::string_view text, BitFlags32& flags) {
    const std::optional<int32_t> number = ParseNumber<int32_t>(text);
    if (number) flags = *number;
    return number.has_value();
}

} // namespace Zephrun
