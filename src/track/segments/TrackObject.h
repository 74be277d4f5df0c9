#pragma once

#include "track/segments/TrackPlaceable.h"

namespace Zephrun {

class TrackSection;

// A placeable that the runner collects, uses or fights.
class TrackObject : public TrackPlaceable {
    REFLECTED
public:
    void OnSpawned(Object& source, TrackSection& section);

    // The template object that it was spawned from, and the section that owns it.
    Object* Source() const { return m_source.Get(); }
    TrackSection* Section() const;
    // Whether it has been linked to the other objects of its section.
    bool FixedUp() const { return m_fixedUp; }
    void SetFixedUp(bool fixedUp) { m_fixedUp = fixedUp; }

private:
    Ref<Object> m_source;
    Ref<TrackSection> m_section;
    bool m_fixedUp = false;
};

} // namespace Zephrun
