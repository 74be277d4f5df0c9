#pragma once

#include "core/objects/Visitable.h"
#include "track/segments/Track.h"

namespace Zephrun {

// Launches the runner, along the same track or onto another one.
// PENDING: Spring, TrackCollisionController. It only spawns; the bounce and the rails' settings are missing.
class Spring : public Component, public Visitable {
    REFLECTED
public:
    enum class Type { Arcing = 0, Directional = 1 };

    static Spring* Spawn(const Spring& source, vxPrefabPool& pools, Object& parent, TrackSection& section);
    // Resolves the targets of the directional springs in a new segment.
    // PENDING: Spring. Resolves no targets.
    static void FixUp(const std::vector<Ref<TrackObject>>& /*trackObjects*/) {}
    // PENDING: Spring. Must clear the bounce target and unregister the spring.
    static void Despawn(Spring& /*spring*/, vxPrefabPool& /*pools*/) {}

    Type m_type = Type::Directional;
    Track::Type m_targetLevel = Track::Type::Main;

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
