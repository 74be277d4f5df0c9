#include "platform/reflection/Enumeration.h"

#include <algorithm>

namespace platform {

Enumeration::Enumeration(std::span<const Member> inOrderOfDeclaration)
    : m_members(inOrderOfDeclaration.begin(), inOrderOfDeclaration.end()), m_byName(m_members) {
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

} // namespace platform
