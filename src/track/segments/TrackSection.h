#pragma once

#include "track/segments/TrackObject.h"

namespace Zephrun {

class TrackSegment;

// The live segments of one section template, and the objects that reach over several of them.
class TrackSection : public Component {
    REFLECTED
public:
    // Once, unless it is there already; owned objects stand below the section.
    void AddObject(TrackObject& trackObject, bool takeOwnership);
    // After a segment has come and its objects are linked.
    void OnSegmentsMoved();
    // Gives the objects back, and counts the rings that were left.
    void OnDespawn();

    const std::vector<Ref<TrackSegment>>& Segments() const { return m_segments; }
    const std::vector<Ref<TrackObject>>& Objects() const { return m_objects; }

protected:
    void OnCreate() override;

private:
    friend class Track;

    std::vector<Ref<TrackSegment>> m_segments; // in laying order
    std::vector<Ref<TrackObject>> m_objects;
};

} // namespace Zephrun
