#pragma once

#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

class TrackSection;

// The pool of one kind of track object. It is looked up by name once for each pool set.
class PlaceablePool {
public:
    explicit PlaceablePool(std::string_view name) : m_name(name) {}
    std::string_view Name() const { return m_name; }

    // Takes an instance and attaches it to the parent with an identity local pose. Returns null when the pool
    // cannot supply one.
    template <class T>
    T* Spawn(vxPrefabPool& pools, Object& parent) {
        const Object* object = SpawnObject(pools, parent);
        return object ? object->Get<T>() : nullptr;
    }
    // The overload for objects that belong to a section. It also records their template and section.
    template <class T>
    T* Spawn(vxPrefabPool& pools, Object& parent, const T& source, TrackSection& section) {
        T* spawned = Spawn<T>(pools, parent);
        if (spawned) RecordOrigin(spawned->Owner(), source.Owner(), section);
        return spawned;
    }

private:
    Object* SpawnObject(vxPrefabPool& pools, Object& parent);
    static void RecordOrigin(const Object& spawned, Object& source, TrackSection& section);

    std::string_view m_name;
    Ref<vxPrefabPool> m_pools; // the set that m_identifier belongs to
    vxPrefabPool::PoolIdentifier m_identifier;
};

} // namespace Zephrun
