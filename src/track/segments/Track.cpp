/*
 * Keeps the ordered list of segments: looks up neighbours in it and removes segments from either
 * end. Every removal goes through DespawnSegmentAtIndex(), which also keeps the sections and
 * decorators in step with the list. Removal leaves m_trackLength alone, so segment numbers keep
 * rising until Clear() resets it.
 */
#include "track/segments/Track.h"

#include "track/supply/TrackResourcesManager.h"

DESCRIBE_ENUM(Zephrun::Track::Type, Main, Rails, Grapplex)

namespace Zephrun {

DESCRIBE(Track, Component, m_trackType, m_startDecorator, m_endDecorator)

void Track::OnStart() {
    // Enough that a growing track does not allocate.
    m_sections.reserve(16);
    m_segments.reserve(16);
    Owner().ReserveChildren(32);
    // Each field is replaced by the track's own copy, so that moving and showing it leaves the
    // authored object alone. The copy stays inactive until a segment is laid.
    for (Ref<Object>* decorator : {&m_startDecorator, &m_endDecorator}) {
        if (!*decorator) continue;
        *decorator = &(*decorator)->Copy(&Owner());
        (*decorator)->SetActive(false);
    }
}

// --- Neighbours ---

std::size_t Track::IndexOf(const TrackSegment* segment) const {
    const auto found = std::ranges::find(m_segments, segment, [](const auto& own) { return own.Get(); });
    return static_cast<std::size_t>(found - m_segments.begin());
}

TrackSegment* Track::GetNextSegment(const TrackSegment* segment) const {
    // Without this check, null would not be found and would yield the first segment.
    if (!segment) return nullptr;
    const std::size_t index = IndexOf(segment);
    // With three segments, index 2 leads to 3 and thus null, while 3, meaning not found, leads to
    // the first segment.
    const std::size_t next = index == m_segments.size() ? 0 : index + 1;
    return next < m_segments.size() ? m_segments[next].Get() : nullptr;
}

TrackSegment* Track::GetPreviousSegment(const TrackSegment* segment) const {
    const std::size_t index = IndexOf(segment);
    return index > 0 && index < m_segments.size() ? m_segments[index - 1].Get() : nullptr;
}

// Measures to where segments start, not to their middle. With starts at z 0 and 30, a position at
// z 20 gives the second segment. Returns null on an empty track.
TrackSegment* Track::FindNearestSegment(const glm::vec3& position) const {
    TrackSegment* nearest = nullptr;
    float minDistance = std::numeric_limits<float>::max();
    for (const Ref<TrackSegment>& segment : m_segments) {
        const glm::vec3 offset = segment->Owner().Position() - position;
        if (glm::dot(offset, offset) >= minDistance) continue;
        minDistance = glm::dot(offset, offset);
        nearest = segment.Get();
    }
    return nearest;
}

// --- Despawning ---

void Track::DespawnSegmentAtIndex(int index) {
    const Ref<TrackSegment> segment = m_segments[static_cast<std::size_t>(index)];
    TrackSection& section = *segment->Section();
    std::erase(section.m_segments, segment);
    // A section lives as long as it has segments. It is told first, then returned to its pool,
    // then dropped from the list.
    if (section.m_segments.empty()) {
        section.OnDespawn();
        TrackResourcesManager::TrackPools()->Despawn(&section.Owner());
        std::erase(m_sections, Ref(&section));
    }
    segment->Despawn();
    m_segments.erase(m_segments.begin() + index);
    if (index == 0 && m_startDecorator) m_startDecorator->SetActive(false);
    if (m_segments.empty() && m_endDecorator) m_endDecorator->SetActive(false);
}

void Track::Clear() {
    while (!m_segments.empty()) DespawnSegmentAtIndex(0);
    m_trackLength = 0;
}

void Track::DespawnEverythingBeforeTunnel() {
    // Without a tunnel this empties the track.
    while (!m_segments.empty() && m_segments.front()->SegmentType() != TrackSegment::Type::Tunnel) {
        DespawnSegmentAtIndex(0);
    }
}

void Track::DespawnEverythingButTunnel() {
    DespawnEverythingBeforeTunnel();
    const auto isTunnel = [](const Ref<TrackSegment>& segment) {
        return segment->SegmentType() == TrackSegment::Type::Tunnel;
    };
    // Removes from the end until only the leading run of tunnels is left. With T for tunnel and N
    // for others, T T N T loses its last T, then the N, and keeps T T. An empty list passes
    // all_of, which ends the loop.
    while (!std::ranges::all_of(m_segments, isTunnel))
        DespawnSegmentAtIndex(static_cast<int>(m_segments.size()) - 1);
    for (const Ref<TrackSegment>& segment : m_segments) segment->DespawnObstacles();
}

void Track::RemoveTunnelSegmentsUntil(int remaining, const TrackSegment& startSegment) {
    if (const std::size_t start = IndexOf(&startSegment); start < m_segments.size()) {
        // Turns the count into an index. With the start at index 2 and `remaining` 3 it becomes 5,
        // so indices from 4 up are removed and 2 and 3 stay. A start segment that is not found
        // leaves the count relative to the front of the track.
        remaining += static_cast<int>(start);
    }
    for (int index = static_cast<int>(m_segments.size()) - 1; index >= 0 && index >= remaining - 1; --index) {
        if (m_segments[static_cast<std::size_t>(index)]->SegmentType() != TrackSegment::Type::Tunnel) break;
        DespawnSegmentAtIndex(index);
    }
}

} // namespace Zephrun
