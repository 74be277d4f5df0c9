#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace platform {

// Maps the members of an enumeration between names and values.
class Enumeration {
public:
    struct Member {
        std::string_view Name;
        std::int64_t Value;
    };

    explicit Enumeration(std::span<const Member> inOrderOfDeclaration);

    // Sorted by unsigned value, so -1 comes last. Members with equal values stay in declaration order.
    std::span<const Member> Members() const { return m_members; }
    // Returns the first declared name of the value, or an empty string.
    std::string_view NameOf(std::int64_t value) const;
    // Case-sensitive.
    std::optional<std::int64_t> ValueOf(std::string_view name) const;

private:
    std::vector<Member> m_members;
    std::vector<Member> m_byName;
};

// Declares `platform::MembersOf(EnumTag<E>)`, which DESCRIBE_ENUM or hand-written code defines. It is an
// ordinary function and not a template specialisation, so a unity batch may define it after its first use.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wnon-template-friend"
template <class E>
struct EnumTag {
    friend const Enumeration& MembersOf(EnumTag);
};
#pragma GCC diagnostic pop

template <class E>
const Enumeration& EnumerationOf() {
    return MembersOf(EnumTag<E>());
}

template <class E>
std::string_view EnumName(E value) {
    return EnumerationOf<E>().NameOf(static_cast<std::int64_t>(value));
}

template <class E>
std::optional<E> ParseEnum(std::string_view name) {
    const std::optional<std::int64_t> value = EnumerationOf<E>().ValueOf(name);
    return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

// Specialise this as true for an enumeration of bit flags.
// Data can then combine members: "CycleUsed IgnoreTimeScale".
template <class E>
inline constexpr bool isFlagSet = false;

template <class E>
requires isFlagSet<E>
constexpr E operator|(E a, E b) {
    return static_cast<E>(static_cast<std::int64_t>(a) | static_cast<std::int64_t>(b));
}

template <class E>
requires isFlagSet<E>
constexpr bool HasFlag(E set, E flag) {
    return (static_cast<std::int64_t>(set) & static_cast<std::int64_t>(flag)) != 0;
}

// Parses member names separated by whitespace or commas, and combines their bits.
std::optional<std::int64_t> ParseFlags(const Enumeration& members, std::string_view names);

} // namespace platform
