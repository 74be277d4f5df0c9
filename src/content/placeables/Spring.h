#pragma once

#include "core/objects/Visitable.h"
#include "track/segments/Track.h"

namespace Zephrun {

// Throws the runner up, on the same track or onto another one. So far it only stands there.
class Spring : public Component, public Visitable {
    REFLECTED
public:
    enum class Type { Arcing = 0, Directional = 1 };

    static Spring* Spawn(const Spring& source, vxPrefabPool& pools, Object& parent, TrackSection& section);
    // Will find the objects that directional springs lead to.
    static void FixUp(const std::vector<Ref<TrackObject>>& /*trackObjects*/) {}
    static void Despawn(Spring& /*spring*/, vxPrefabPool& /*pools*/) {}

    Type m_type = Type::Directional;
    Track::Type m_targetLevel = Track::Type::Main;

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
