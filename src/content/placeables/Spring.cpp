#include "content/placeables/Spring.h"

#include "content/placeables/Spawning.h"

DESCRIBE_ENUM(Zephrun::Spring::Type, Arcing, Directional)

namespace Zephrun {

DESCRIBE(Spring, Component, m_type, m_targetLevel)

Spring* Spring::Spawn(const Spring& source, vxPrefabPool& pools, Object& parent, TrackSection& section) {
    Spring* spring = SpawnFromPool<Spring>(pools, "Spring", parent, source, section);
    if (!spring) return nullptr;
    spring->m_type = source.m_type;
    spring->m_targetLevel = source.m_targetLevel;
    // PENDING: Spring. Must copy the remaining settings and register the spring.
    return spring;
}

} // namespace Zephrun
