/*
 * Records the source and section of a spawned object, and resets m_fixedUp so that a reused object
 * starts afresh.
 */
#include "track/segments/TrackObject.h"

#include "track/segments/TrackSection.h"

namespace Zephrun {

DESCRIBE(TrackObject, TrackPlaceable)

void TrackObject::OnSpawned(Object& source, TrackSection& section) {
    m_source = &source;
    m_section = &section;
    m_fixedUp = false;
}

TrackSection* TrackObject::Section() const { return m_section.Get(); }

} // namespace Zephrun
