#pragma once

#include <algorithm>
#include <cstdint>
#include <mutex>
#include <utility>
#include <vector>

namespace Zephrun {

// The process's one pool of a type. Objects are made when none is free, and live until the process ends.
template <class T>
class ObjectPool {
public:
    // The first call decides how many objects the pool begins with; without one it begins empty.
    static void InitialisePool(std::size_t poolSize) {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        if (pool.m_blocks.empty()) pool.Grow(poolSize);
    }
    static bool IsInitialised() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        return !pool.m_blocks.empty();
    }

    // As the last user left it. The one that came back last goes first.
    static T* Spawn() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        if (pool.m_freeObjects.empty()) pool.Grow(std::max<std::size_t>(pool.m_size, 8));
        Entry* const entry = pool.m_freeObjects.back();
        pool.m_freeObjects.pop_back();
        entry->Spawn = ++pool.m_spawns;
        return &entry->Object;
    }

    // Nothing happens to none, to one that is back already, and to one that the pool has not made.
    static void Despawn(const T* object) {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        if (Entry* const entry = pool.EntryOf(object)) pool.TakeBack(*entry);
    }
    static void DespawnAndNullify(T*& object) { Despawn(std::exchange(object, nullptr)); }
    // In the order in which they were handed out. Nobody may hold one any more.
    static void DespawnEntirePool() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        std::vector<Entry*> entries;
        for (std::vector<Entry>& block : pool.m_blocks) {
            for (Entry& entry : block) entries.push_back(&entry);
        }
        std::ranges::sort(entries, {}, &Entry::Spawn);
        for (Entry* const entry : entries) pool.TakeBack(*entry);
    }

    static int UsedObjectCount() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        return static_cast<int>(pool.m_size - pool.m_freeObjects.size());
    }

private:
    struct Entry {
        T Object{};
        std::uint64_t Spawn = 0; // which one has handed it out; 0 while it is free
    };

    static ObjectPool& Get() {
        // Outlives every static object that may still give something back.
        static ObjectPool& pool = *new ObjectPool;
        return pool;
    }

    // Objects that are used together stand together, or large trees would wait for the memory.
    void Grow(std::size_t count) {
        std::vector<Entry>& block = m_blocks.emplace_back(count);
        m_size += count;
        m_freeObjects.reserve(m_size);
        while (count > 0) m_freeObjects.push_back(&block[--count]);
    }

    // Each block doubles the pool: there are few, and the last one is the most likely.
    Entry* EntryOf(const T* object) {
        for (auto block = m_blocks.rbegin(); block != m_blocks.rend(); ++block) {
            const std::size_t place =
                (reinterpret_cast<std::uintptr_t>(object) - reinterpret_cast<std::uintptr_t>(block->data())) /
                sizeof(Entry);
            if (place < block->size()) return &(*block)[place];
        }
        return nullptr;
    }

    void TakeBack(Entry& entry) {
        if (std::exchange(entry.Spawn, 0) != 0) m_freeObjects.push_back(&entry);
    }

    std::mutex m_lock;
    std::vector<std::vector<Entry>> m_blocks; // none of them ever grows
    std::size_t m_size = 0;
    std::uint64_t m_spawns = 0;
    std::vector<Entry*> m_freeObjects;
};

} // namespace Zephrun
