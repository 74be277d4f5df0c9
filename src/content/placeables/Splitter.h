#pragma once

#include "content/placeables/PlaceablePool.h"
#include "core/objects/Visitable.h"
#include "track/segments/TrackPiece.h"

namespace Zephrun {

// Pushes the runner into the left or the right lane. Each spawn chooses the lane at random.
class Splitter : public Component, public Visitable {
    REFLECTED
public:
    static Splitter* Spawn(const Splitter& source, vxPrefabPool& pools, Object& parent);

    TrackPiece::Lane LaneToGo() const { return m_laneToGo; }
    void SetLaneToGo(TrackPiece::Lane lane) { m_laneToGo = lane; }

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

private:
    static inline PlaceablePool s_splitterPool{"Splitter"};

    TrackPiece::Lane m_laneToGo = TrackPiece::Lane::Left;
};

} // namespace Zephrun
