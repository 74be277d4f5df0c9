#pragma once

#include "core/pooling/vxPrefabPool.h"
#include "track/segments/TrackObject.h"

namespace Zephrun {

// An instance from the pool of this name, below the parent and unmoved; none when there is none to be had.
template <class T>
T* SpawnFromPool(vxPrefabPool& pools, std::string_view pool, Object& parent) {
    Object* object = pools.Spawn(pools.GetPool(pool));
    if (!object) return nullptr;
    object->SetParent(&parent, Object::Keep::LocalPose);
    object->SetLocalPosition(glm::vec3(0));
    object->SetLocalRotation({1, 0, 0, 0});
    return object->Get<T>();
}

// The same for what belongs to a section.
template <class T>
T* SpawnFromPool(vxPrefabPool& pools, std::string_view pool, Object& parent, const T& source,
                 TrackSection& section) {
    T* spawned = SpawnFromPool<T>(pools, pool, parent);
    TrackObject* object = spawned ? spawned->template Get<TrackObject>() : nullptr;
    if (object) object->OnSpawned(source.Owner(), section);
    return spawned;
}

} // namespace Zephrun
