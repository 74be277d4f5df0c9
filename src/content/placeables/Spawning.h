#pragma once

#include "core/pooling/vxPrefabPool.h"
#include "track/segments/TrackObject.h"

namespace Zephrun {

// Takes an instance from the named pool and attaches it to the parent with an identity local pose. Returns
// null when the pool cannot supply one.
template <class T>
T* SpawnFromPool(vxPrefabPool& pools, std::string_view pool, Object& parent) {
    Object* object = pools.Spawn(pools.GetPool(pool));
    if (!object) return nullptr;
    object->SetParent(&parent, Object::Keep::LocalPose);
    object->SetLocalPosition(glm::vec3(0));
    object->SetLocalRotation({1, 0, 0, 0});
    return object->Get<T>();
}

// The overload for objects that belong to a section. It also records their template and section.
template <class T>
T* SpawnFromPool(vxPrefabPool& pools, std::string_view pool, Object& parent, const T& source,
                 TrackSection& section) {
    T* spawned = SpawnFromPool<T>(pools, pool, parent);
    TrackObject* object = spawned ? spawned->template Get<TrackObject>() : nullptr;
    if (object) object->OnSpawned(source.Owner(), section);
    return spawned;
}

} // namespace Zephrun
