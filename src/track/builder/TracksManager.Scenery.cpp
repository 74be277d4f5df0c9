/*
 * Lays scenery alongside the main track, in pieces that each span several track segments.
 * TryBuildScenic waits until the last segment reaches the number where the previous piece runs
 * out, then BuildScenic trims old pieces and places one that matches the section's fork type.
 * Tunnel sections get no scenery.
 */
#include "track/builder/TracksManager.h"

#include "track/segments/BuildingPace.h"

namespace Zephrun {
namespace {

ScenicSegment::Type FindScenicType(const TemplateSection* section) {
    switch (section ? section->ContainsJuntion().value_or(TrackSegment::Type::Normal)
                    : TrackSegment::Type::Normal) {
    case TrackSegment::Type::ForkSplit:
    case TrackSegment::Type::Fork3:
        return ScenicSegment::Type::Fork;
    case TrackSegment::Type::ForkRight:
        return ScenicSegment::Type::TurnRight;
    case TrackSegment::Type::ForkLeft:
        return ScenicSegment::Type::TurnLeft;
    default:
        return ScenicSegment::Type::Straight;
    }
}

} // namespace

int TracksManager::ScenicLength() const {
    int length = 0;
    for (const Ref<ScenicSegment>& scenic : m_scenicTrack) length += scenic->Length();
    return length;
}

Routine TracksManager::TryBuildScenic(Ref<TemplateSection> section, bool blocking) {
    TrackSegment* last = GetTrack(Track::Type::Main)->GetLastSegment();
    if (!last || last->SegmentNumber() < m_nextScenicNeededSegmentNumber || section == m_tunnelSection)
        co_return;
    Routine building = BuildScenic(last, section, blocking);
    co_await building;
}

Routine TracksManager::BuildScenic(Ref<TrackSegment> lastSegment, Ref<TemplateSection> section,
                                   bool blocking) {
    const ScenicSegment::Type type =
        lastSegment->SegmentNumber() == 0 ? ScenicSegment::Type::Start : FindScenicType(section.Get());

    constexpr int lengthToKeep = 6; // segments of scenery to keep in addition to the visible ones
    Ref<ScenicSegment> oldest;
    // Trims from the front. The first piece taken off is held back for possible reuse, while
    // further ones are despawned at once.
    while (ScenicLength() > GetNumSegmentsVisibleForTrack(Track::Type::Main) + lengthToKeep) {
        if (oldest)
            ScenicGenerator::DespawnScenic(*m_scenicTrack.front());
        else
            oldest = m_scenicTrack.front();
        m_scenicTrack.erase(m_scenicTrack.begin());
    }
    const bool isReused = oldest && oldest->ScenicType() == type;
    ScenicSegment* scenic = isReused ? oldest.Get() : m_scenicGenerator->GetNextScenicSegment(type);
    // If the last segment is 30 and the piece has length 4, the next is needed at 34. Without a
    // piece, the next attempt comes at 31.
    m_nextScenicNeededSegmentNumber = lastSegment->SegmentNumber() + (scenic ? scenic->Length() : 1);
    if (scenic) {
        LightweightTransform(lastSegment->Owner()).ApplyTo(scenic->Owner());
        m_scenicTrack.push_back(scenic);
    }
    if (!oldest || isReused) co_return;
    if (!blocking && BuildingPace::SpendBudget()) co_await NextFrame();
    // Tested again because the piece may have been destroyed during the wait, for instance by a
    // zone change.
    if (oldest) ScenicGenerator::DespawnScenic(*oldest);
}

} // namespace Zephrun
