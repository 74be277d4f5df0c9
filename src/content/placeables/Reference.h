#pragma once

#include "content/placeables/PlaceablePool.h"
#include "core/objects/Visitable.h"
#include "track/segments/TrackObject.h"

namespace Zephrun {

// Marks a position in a section, so that other placeables can refer to it.
class Reference : public Component, public Visitable {
    REFLECTED
public:
    static Reference* Spawn(const Reference& source, vxPrefabPool& pools, Object& parent,
                            TrackSection& section);

    Zephrun::TrackObject* TrackObject() const { return m_trackObject.Get(); }

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

private:
    static inline PlaceablePool s_referencePool{"Reference"};

    Ref<Zephrun::TrackObject> m_trackObject;
};

} // namespace Zephrun
