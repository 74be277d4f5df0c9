#include "platform/objects/CallList.h"

#include "platform/objects/Component.h"

#include <algorithm>
#include <tuple>

namespace platform {
namespace {

constexpr auto place = [](const auto& entry) { return std::tuple(entry.Order, entry.Age); };

} // namespace

void CallList::Add(Component& component, int order) {
    const Entry entry{order, component.Age(), &component};
    if (m_isWalking)
        m_joining.push_back(entry);
    else
        Insert(entry);
}

void CallList::Insert(const Entry& entry) {
    m_entries.insert(std::ranges::upper_bound(m_entries, place(entry), {}, place), entry);
}

void CallList::Remove(Component& component, int order) {
    std::erase_if(m_joining, [&](const Entry& entry) { return entry.Target == &component; });
    const auto found = std::ranges::lower_bound(m_entries, std::tuple(order, component.Age()), {}, place);
    if (found == m_entries.end() || found->Target != &component) return;
    if (m_isWalking) {
        found->Target = nullptr;
        m_hasGaps = true;
    } else {
        m_entries.erase(found);
    }
}

void CallList::Settle() {
    if (m_hasGaps) std::erase_if(m_entries, [](const Entry& entry) { return !entry.Target; });
    m_hasGaps = false;
    for (const Entry& entry : m_joining) Insert(entry);
    m_joining.clear();
}

} // namespace platform
