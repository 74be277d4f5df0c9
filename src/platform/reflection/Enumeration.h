#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace platform {

// The members of an enumeration, by name and by value.
class Enumeration {
public:
    struct Member {
        std::string_view Name;
        std::int64_t Value;
    };

    explicit Enumeration(std::span<const Member> inOrderOfDeclaration);

    // Ascending as unsigned numbers, so that -1 comes last; members of one value keep their order.
    std::span<const Member> Members() const { return m_members; }
    // The first declared name of a value, or an empty text.
    std::string_view NameOf(std::int64_t value) const;
    // Case counts.
    std::optional<std::int64_t> ValueOf(std::string_view name) const;

private:
    std::vector<Member> m_members;
    std::vector<Member> m_byName;
};

// Defined for every enumeration that lists its members: with DESCRIBE_ENUM, or by hand from a list file.
template <class E>
const Enumeration& EnumerationOf();

template <class E>
std::string_view EnumName(E value) {
    return EnumerationOf<E>().NameOf(static_cast<std::int64_t>(value));
}

template <class E>
std::optional<E> ParseEnum(std::string_view name) {
    const std::optional<std::int64_t> value = EnumerationOf<E>().ValueOf(name);
    return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

} // namespace platform
