#pragma once

#include "core/Platform.h"
#include "platform/text/Parse.h"

namespace Zephrun {

// A set of 32 bits, addressed by mask (for flags enumerations) or by index (for plain enumerations). Data
// files and profiles store it as an integer.
class BitFlags32 {
public:
    constexpr BitFlags32() = default;
    constexpr BitFlags32(int32_t flags) : m_flags(flags) {}
    constexpr int32_t ToInt() const { return m_flags; }

    constexpr bool IsSet(int32_t mask) const { return (mask & ~m_flags) == 0; }
    constexpr bool IsAnySet(int32_t mask) const { return (mask & m_flags) != 0; }
    constexpr bool IsAnySet() const { return m_flags != 0; }
    // Returns true if exactly these flags are set.
    constexpr bool IsAllSet(int32_t flags) const { return m_flags == flags; }
    constexpr void Set(int32_t mask, bool val) { m_flags = val ? m_flags | mask : m_flags & ~mask; }

    // Only the lowest five bits of the index are used.
    constexpr bool IsIndexSet(int32_t index) const { return IsAnySet(BitOf(index)); }
    constexpr void SetIndex(int32_t index, bool val) { Set(BitOf(index), val); }
    constexpr void Clear() { m_flags = 0; }

    // Returns the union of all values of a flags enumeration.
    template <class T>
    requires std::is_enum_v<T>
    static BitFlags32 AllSelected() {
        BitFlags32 all;
        for (const auto& member : EnumerationOf<T>().Members())
            all.Set(static_cast<int32_t>(member.Value), true);
        return all;
    }
    // Returns a set with one bit for each member of a plain enumeration.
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
