#pragma once

#include <cstdint>
#include <vector>

namespace platform {

class Component;

// The components that receive one per-frame hook, sorted by their class's order and then by creation. A
// component added during ForEach() is first called in the next pass; a removed one is not called again.
class CallList {
public:
    CallList();

    void Add(Component& component, int order);
    void Remove(Component& component, int order);
    template <class Call>
    void ForEach(Call&& call) {
        m_isIterating = true;
        for (std::size_t i = 0; i < m_entries.size(); ++i) {
            if (m_entries[i].Target) call(*m_entries[i].Target);
        }
        m_isIterating = false;
        ApplyPendingChanges();
    }

private:
    struct Entry {
        int Order;
        std::uint64_t CreationIndex;
        Component* Target; // null if removed during ForEach()
    };

    void Insert(const Entry& entry);
    void ApplyPendingChanges();

    std::vector<Entry> m_entries;
    std::vector<Entry> m_pendingAdds;
    bool m_isIterating = false;
    bool m_hasGaps = false;
};

} // namespace platform
