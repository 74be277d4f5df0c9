/*
 * Keeps the segments of a section and the objects that span them, and empties both lists for the
 * next use. An object can be listed without being a child of the section, yet OnDespawn() returns
 * it to the object pools all the same.
 */
#include "track/segments/TrackSection.h"

#include "content/rings/LightWeightRingStreak.h"
#include "profile/PlayerStats.h"
#include "track/segments/TrackSegment.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

DESCRIBE(TrackSection, Component)

// Reserves enough for the longest sections, so that reusing a pooled section does not allocate.
void TrackSection::OnCreate() {
    m_segments.reserve(20);
    m_objects.reserve(32);
    Owner().ReserveChildren(32);
}

void TrackSection::AddObject(TrackObject& trackObject, bool takeOwnership) {
    // A second entry would make OnDespawn() return the same object twice. An object that is
    // already listed can still be adopted by a later call.
    if (std::ranges::find(m_objects, Ref(&trackObject)) == m_objects.end()) m_objects.push_back(&trackObject);
    if (takeOwnership) trackObject.Owner().SetParent(&Owner());
}

void TrackSection::OnSegmentsMoved() {
    if (!m_segments.empty()) LightWeightRingStreak::UpdateRingPositions(*this);
}

void TrackSection::OnDespawn() {
    vxPrefabPool& pools = *TrackResourcesManager::ObjectPools();
    for (const Ref<TrackObject>& object : m_objects) {
        if (!object) continue;
        if (auto* streak = object->Get<LightWeightRingStreak>()) {
            PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RingsMissedAprox,
                                        streak->GetNumOfActiveRings());
            LightWeightRingStreak::Despawn(*streak, pools);
        }
        pools.Despawn(&object->Owner());
    }
    // clear() keeps the capacity reserved in OnCreate(). The segments are only forgotten here, not
    // despawned.
    m_objects.clear();
    m_segments.clear();
}

} // namespace Zephrun
