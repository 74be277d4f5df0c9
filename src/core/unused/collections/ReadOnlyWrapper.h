#pragma once

#include "core/unused/collections/ArrayExtensions.h"
#include "core/unused/collections/ListExtensions.h"

namespace Zephrun {

// A list that its owner modifies and exposes as a read-only view. Reading an index that is out of range
// returns a default T; writing to one does nothing.
template <class T>
class ReadOnlyWrapper {
public:
    explicit ReadOnlyWrapper(std::size_t capacity = 0) { m_list.reserve(capacity); }

    // A live view: it reflects later changes.
    const std::vector<T>& ReadOnlyCollection() const { return m_list; }
    int32_t Count() const { return static_cast<int32_t>(m_list.size()); }
    std::size_t Capacity() const { return m_list.capacity(); }
    // Never drops an element.
    void SetCapacity(std::size_t capacity) {
        if (capacity < Capacity()) m_list.shrink_to_fit();
        m_list.reserve(capacity);
    }
    bool Contains(const T& obj) const { return std::ranges::find(m_list, obj) != m_list.end(); }
    T Get(int32_t index) const { return Has(index) ? m_list[index] : T(); }

    void Set(int32_t index, T obj) {
        if (Has(index)) m_list[index] = std::move(obj);
    }
    void Add(T obj) { m_list.push_back(std::move(obj)); }
    void AddUnique(const T& obj) { ListExtensions::AddUnique(m_list, obj); }
    void AddRange(const std::ranges::range auto& items) {
        m_list.insert(m_list.end(), std::ranges::begin(items), std::ranges::end(items));
    }
    void RemoveAt(int32_t index) {
        if (Has(index)) m_list.erase(m_list.begin() + index);
    }
    // Removes only the first match.
    void Remove(const T& obj) {
        RemoveAt(static_cast<int32_t>(std::ranges::find(m_list, obj) - m_list.begin()));
    }
    void Clear() { m_list.clear(); }
    template <class IsBefore>
    void Sort(IsBefore comparer) {
        std::ranges::stable_sort(m_list, comparer);
    }

private:
    bool Has(int32_t index) const { return ArrayExtensions::IsIndexValid(m_list, index); }

    std::vector<T> m_list;
};

} // namespace Zephrun
