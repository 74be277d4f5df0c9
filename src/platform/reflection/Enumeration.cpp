/*
 * Keeps two sorted copies of an enumeration's members, one by value and one by name, so that
 * lookups in both directions are binary searches.
 */
#include "platform/reflection/Enumeration.h"

#include <algorithm>

namespace platform {

// m_byName copies m_members, which must stay declared before it.
Enumeration::Enumeration(std::span<const Member> inOrderOfDeclaration)
    : m_members(inOrderOfDeclaration.begin(), inOrderOfDeclaration.end()), m_byName(m_members) {
    // NameOf searches with the same unsigned order, and its lower bound lands on the first of
    // equal values, so the sort must be stable.
    std::ranges::stable_sort(m_members, {},
                             [](const Member& member) { return static_cast<std::uint64_t>(member.Value); });
    std::ranges::sort(m_byName, {}, &Member::Name);
}

std::string_view Enumeration::NameOf(std::int64_t value) const {
    const auto found =
        std::ranges::lower_bound(m_members, static_cast<std::uint64_t>(value), {}, [](const Member& member) {
            return static_cast<std::uint64_t>(member.Value);
        });
    return found != m_members.end() && found->Value == value ? found->Name : std::string_view();
}

std::optional<std::int64_t> Enumeration::ValueOf(std::string_view name) const {
    const auto found = std::ranges::lower_bound(m_byName, name, {}, &Member::Name);
    if (found == m_byName.end() || found->Name != name) return std::nullopt;
    return found->Value;
}

std::optional<std::int64_t> ParseFlags(const Enumeration& members, std::string_view names) {
    constexpr std::string_view separators = " \t\r\n,";
    std::int64_t flags = 0;
    std::size_t start = 0;
    // "A, B" with the values 1 and 4 gives 5. One unknown name fails the whole text, while a text
    // without names gives 0.
    while ((start = names.find_first_not_of(separators, start)) != std::string_view::npos) {
        const std::size_t end = std::min(names.find_first_of(separators, start), names.size());
        const std::optional<std::int64_t> flag = members.ValueOf(names.substr(start, end - start));
        if (!flag) return std::nullopt;
        flags |= *flag;
        start = end;
    }
    return flags;
}

} // namespace platform
