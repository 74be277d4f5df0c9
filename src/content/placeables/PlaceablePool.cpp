/*
 * Finds a pool by name, takes an instance from it and places it under its new parent. The lookup
 * is cached for as long as the same pool set is used.
 */
#include "content/placeables/PlaceablePool.h"

#include "platform/text/Format.h"
#include "track/segments/TrackObject.h"
#include "track/supply/MissingContent.h"

namespace Zephrun {

Object* PlaceablePool::SpawnObject(vxPrefabPool& pools, Object& parent) {
    // An identifier is valid for its own set only. A failed lookup is repeated on the next spawn.
    if (m_pools.Get() != &pools || !m_identifier) {
        m_pools = &pools;
        m_identifier = pools.GetPool(m_name);
    }
    if (!m_identifier) {
        ReportMissingContent(Format("There is no object pool \"{0}\"; its objects are left out", m_name));
        return nullptr;
    }
    Object* object = pools.Spawn(m_identifier);
    if (!object) return nullptr;
    object->SetParent(&parent, Object::Keep::LocalPose);
    // A reused instance keeps its old local pose through SetParent, so it is reset here.
    object->SetLocalPosition(glm::vec3(0));
    object->SetLocalRotation({1, 0, 0, 0});
    return object;
}

void PlaceablePool::RecordOrigin(const Object& spawned, Object& source, TrackSection& section) {
    if (TrackObject* object = spawned.Get<TrackObject>()) object->OnSpawned(source, section);
}

} // namespace Zephrun
