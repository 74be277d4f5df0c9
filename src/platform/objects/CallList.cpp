/*
 * Keeps a sorted list of components that can change while ForEach() walks it by index. During a
 * pass, Add() only queues and Remove() only blanks the entry, so no index shifts;
 * ApplyPendingChanges() settles both afterwards.
 */
#include "platform/objects/CallList.h"

#include "platform/objects/Component.h"

#include <algorithm>
#include <tuple>

namespace platform {
namespace {

constexpr auto sortKey = [](const auto& entry) { return std::tuple(entry.Order, entry.CreationIndex); };

} // namespace

// Starts with enough room that spawning pooled objects does not allocate.
CallList::CallList() {
    m_entries.reserve(512);
    m_pendingAdds.reserve(64);
}

void CallList::Add(Component& component, int order) {
    const Entry entry{order, component.CreationIndex(), &component};
    if (m_isIterating)
        m_pendingAdds.push_back(entry);
    else
        Insert(entry);
}

void CallList::Insert(const Entry& entry) {
    m_entries.insert(std::ranges::upper_bound(m_entries, sortKey(entry), {}, sortKey), entry);
}

void CallList::Remove(Component& component, int order) {
    // A component added and removed within one pass is still only in this queue.
    std::erase_if(m_pendingAdds, [&](const Entry& entry) { return entry.Target == &component; });
    // The search goes by key, so the order must be the one given to Add(). A blanked entry keeps
    // its key, so the list stays sorted.
    const auto found =
        std::ranges::lower_bound(m_entries, std::tuple(order, component.CreationIndex()), {}, sortKey);
    if (found == m_entries.end() || found->Target != &component) return;
    if (m_isIterating) {
        found->Target = nullptr;
        m_hasGaps = true;
    } else {
        m_entries.erase(found);
    }
}

void CallList::ApplyPendingChanges() {
    if (m_hasGaps) std::erase_if(m_entries, [](const Entry& entry) { return !entry.Target; });
    m_hasGaps = false;
    for (const Entry& entry : m_pendingAdds) Insert(entry);
    m_pendingAdds.clear();
}

} // namespace platform
