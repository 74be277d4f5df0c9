#pragma once

#include <algorithm>
#include <cstdint>
#include <mutex>
#include <utility>
#include <vector>

namespace Zephrun {

// A process-wide, thread-safe pool for one type. It grows when no object is free, and its objects live until
// the process ends.
template <class T>
class ObjectPool {
public:
    // The first call sets the initial size. Without a call, the pool starts empty.
    static void InitialisePool(std::size_t poolSize) {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        if (!pool.m_blocks.empty()) return;
        pool.m_blocks.emplace_back().reserve(poolSize);
        while (pool.m_size < poolSize) pool.AddObject();
    }
    static bool IsInitialised() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        return !pool.m_blocks.empty();
    }

    // Returns the most recently despawned object. It is not reset, so it keeps its previous state.
    static T* Spawn() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        if (pool.m_freeObjects.empty()) pool.AddObject();
        Entry* const entry = pool.m_freeObjects.back();
        pool.m_freeObjects.pop_back();
        entry->Spawn = ++pool.m_spawns;
        return &entry->Object;
    }

    // Ignores null, objects that are already free, and objects that the pool does not own.
    static void Despawn(const T* object) {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        if (Entry* const entry = pool.EntryOf(object)) pool.MarkFree(*entry);
    }
    static void DespawnAndNullify(T*& object) { Despawn(std::exchange(object, nullptr)); }
    // Despawns all objects in the order in which they were spawned. Callers must not use them afterwards.
    static void DespawnEntirePool() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        std::vector<Entry*> entries;
        for (std::vector<Entry>& block : pool.m_blocks) {
            for (Entry& entry : block) entries.push_back(&entry);
        }
        std::ranges::sort(entries, {}, &Entry::Spawn);
        for (Entry* const entry : entries) pool.MarkFree(*entry);
    }

    static int UsedObjectCount() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        return static_cast<int>(pool.m_size - pool.m_freeObjects.size());
    }

private:
    struct Entry {
        T Object{};
        std::uint64_t Spawn = 0; // sequence number of its spawn; 0 while it is free
    };

    static ObjectPool& Get() {
        // Never deleted, because static objects may still despawn into it during exit.
        static ObjectPool& pool = *new ObjectPool;
        return pool;
    }

    // Contiguous memory avoids cache misses when a large tree is traversed.
    void AddObject() {
        if (m_blocks.empty() || m_blocks.back().size() == m_blocks.back().capacity())
            m_blocks.emplace_back().reserve(std::max<std::size_t>(m_size, 8));
        m_freeObjects.push_back(&m_blocks.back().emplace_back());
        ++m_size;
    }

    // Each block doubles the pool, so there are few blocks and the last one is the most likely match.
    Entry* EntryOf(const T* object) {
        for (auto block = m_blocks.rbegin(); block != m_blocks.rend(); ++block) {
            const std::size_t index =
                (reinterpret_cast<std::uintptr_t>(object) - reinterpret_cast<std::uintptr_t>(block->data())) /
                sizeof(Entry);
            if (index < block->size()) return &(*block)[index];
        }
        return nullptr;
    }

    void MarkFree(Entry& entry) {
        if (std::exchange(entry.Spawn, 0) != 0) m_freeObjects.push_back(&entry);
    }

    std::mutex m_lock;
    std::vector<std::vector<Entry>> m_blocks; // a block never outgrows its capacity, so addresses are stable
    std::size_t m_size = 0;
    std::uint64_t m_spawns = 0;
    std::vector<Entry*> m_freeObjects;
};

} // namespace Zephrun
