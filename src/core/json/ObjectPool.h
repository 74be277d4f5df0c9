#pragma once

#include <algorithm>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace Zephrun {

// The process's one pool of a type. Objects are made when none is free, and live until the process ends.
template <class T>
class ObjectPool {
public:
    struct GiveBack {
        void operator()(T* object) const { Despawn(object); }
    };
    using Handle = std::unique_ptr<T, GiveBack>;

    // The first call decides how many objects the pool begins with; without one it begins empty.
    static void InitialisePool(std::size_t poolSize) {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        if (pool.m_size == 0) pool.Grow(poolSize);
    }

    // As the last user left it. The one that came back last goes first.
    static T* Spawn() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        if (pool.m_freeObjects.empty()) pool.Grow(std::max<std::size_t>(pool.m_size, 8));
        Entry* const object = pool.m_freeObjects.back();
        pool.m_freeObjects.pop_back();
        object->IsUsed = true;
        return object;
    }
    static Handle SpawnHandle() { return Handle(Spawn()); }

    // Of this pool's own; nothing happens to one that is back already.
    static void Despawn(T* object) {
        if (!object) return;
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        Entry* const entry = static_cast<Entry*>(object);
        if (std::exchange(entry->IsUsed, false)) pool.m_freeObjects.push_back(entry);
    }

    static int UsedObjectCount() {
        ObjectPool& pool = Get();
        const std::lock_guard lock(pool.m_lock);
        return static_cast<int>(pool.m_size - pool.m_freeObjects.size());
    }

private:
    struct Entry final : T {
        bool IsUsed = false;
    };

    static ObjectPool& Get() {
        // Outlives every static object that may still give something back.
        static ObjectPool& pool = *new ObjectPool;
        return pool;
    }

    // Objects that are used together stand together, or large trees would wait for the memory.
    void Grow(std::size_t count) {
        Entry* const block = m_blocks.emplace_back(std::make_unique<Entry[]>(count)).get();
        m_size += count;
        m_freeObjects.reserve(m_size);
        while (count > 0) m_freeObjects.push_back(&block[--count]);
    }

    std::mutex m_lock;
    std::vector<std::unique_ptr<Entry[]>> m_blocks;
    std::size_t m_size = 0;
    std::vector<Entry*> m_freeObjects;
};

} // namespace Zephrun
