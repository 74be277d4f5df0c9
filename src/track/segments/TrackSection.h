#pragma once

#include "track/segments/TrackObject.h"

namespace Zephrun {

class TrackSegment;

// Holds the segments laid from one section template, and the objects that span several of them.
class TrackSection : public Component {
    REFLECTED
public:
    // Adds the object unless it is already listed. With `takeOwnership` it becomes a child of the section.
    void AddObject(TrackObject& trackObject, bool takeOwnership);
    // Called after a segment has been added and its objects have been linked.
    void OnSegmentsMoved();
    // Returns the objects to their pools and counts the rings that were missed.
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
