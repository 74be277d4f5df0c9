#pragma once

#include "core/flags/BitFlags32.h"
#include "track/segments/TrackObstacle.h"
#include "track/segments/TrackSection.h"
#include "track/segments/TrackSegment.h"

namespace Zephrun {

class TemplateSection;

// One of the world's three tracks: a chain of segments, oldest first. Segments are added ahead of the runner
// and despawned behind it.
class Track : public Component {
    REFLECTED
public:
    using Type = TrackKind;

    Type TrackType() const { return m_trackType; }
    // The number of segments laid since the track was last cleared.
    int TrackLength() const { return m_trackLength; }
    const std::vector<Ref<TrackSegment>>& Segments() const { return m_segments; }
    const std::vector<Ref<TrackSection>>& Sections() const { return m_sections; }
    std::size_t IndexOf(const TrackSegment* segment) const; // Segments().size() if not found

    // Return null past either end and for a null argument. A segment of another track counts as being before
    // the first segment.
    TrackSegment* GetNextSegment(const TrackSegment* segment) const;
    TrackSegment* GetPreviousSegment(const TrackSegment* segment) const;
    TrackSegment* GetLastSegment() const { return m_segments.empty() ? nullptr : m_segments.back().Get(); }
    TrackSegment* FindNearestSegment(const glm::vec3& position) const;

    // --- Laying ---

    // New segments belong to the section that was started last.
    void StartSection(const TemplateSection& section, TrackPiece::Lane lane);
    // Appends a segment at the end of the given lane of the last segment. Unless `blocking` is set, the work
    // is spread over several frames. The segment joins Segments() once it is assembled.
    Routine CreateNextSegmentLike(Ref<TemplateSection> section, Ref<TemplateSegment> prototype,
                                  TrackPiece::Lane lane, bool restrictGaps, bool blocking);

    // --- Despawning ---

    void DespawnSegmentAtIndex(int index);
    void Clear();
    void DespawnEverythingBeforeTunnel();
    // Keeps only the segments of the first tunnel and removes their obstacles, so that nothing of the current
    // zone remains.
    void DespawnEverythingButTunnel();
    // Despawns tunnel segments from the end until fewer than `remaining` are left, counted from
    // `startSegment`. Stops at the first segment that is not a tunnel.
    void RemoveTunnelSegmentsUntil(int remaining, const TrackSegment& startSegment);

    // --- Proximity queries: they search the given segment and its two neighbours ---

    struct SearchRange {
        float Distance;
        TrackPiece::Lane Lane = TrackPiece::Lane::Any;
        bool InFront = true; // measured along the world's z axis
        bool InBack = true;
    };
    void GetObjectsNear(TrackSegment& segment, const glm::vec3& position, const SearchRange& range,
                        std::vector<TrackObject*>& objects) const;
    void GetObstaclesNear(TrackSegment& segment, const glm::vec3& position, const SearchRange& range,
                          std::vector<TrackObstacle*>& obstacles) const;
    TrackObject* GetNearestObject(TrackSegment& segment, const glm::vec3& position,
                                  const SearchRange& range) const;
    // Finds only obstacles whose type has its bit set in `typeFlags`. The distance ignores height.
    TrackObstacle* GetNearestObstacle(TrackSegment& segment, const glm::vec3& position, float distance,
                                      TrackPiece::Lane lane, BitFlags32 typeFlags,
                                      float& closestDistance) const {
        return GetNearestObstacleInArc(segment, position, glm::vec3(0), 0, distance, lane, typeFlags,
                                       closestDistance);
    }
    // The same, limited to `arcAngle` degrees around `arcDir`. The angle does include height.
    TrackObstacle* GetNearestObstacleInArc(TrackSegment& segment, const glm::vec3& position,
                                           const glm::vec3& arcDir, float arcAngle, float distance,
                                           TrackPiece::Lane lane, BitFlags32 typeFlags,
                                           float& closestDistance) const;
    // Hides the enemies, attacks, boss mines and obstacles near the position.
    void BanishPlaceablesAround(TrackSegment& segment, const glm::vec3& position, float distance,
                                bool inFront, bool inBack) const;
    // Hides what a dash cannot use, or shows it again: springs to other tracks, dash pads, and power-ups
    // other than the grapplex.
    void HideObjectsWhenDashing(bool revealing) const;

protected:
    void OnStart() override;

private:
    std::array<TrackSegment*, 3> WithNeighbours(TrackSegment& segment) const;

    void PlaceAtEnd(Object& object, TrackPiece::Lane lane) const;
    TrackSegment& SpawnSegment(const TemplateSection& section, const TemplateSegment& prototype);
    Routine DecorateLevelsAndRails(Ref<TrackSegment> segment, bool blocking);
    static bool DecorateLane(TrackSegment& previous, TrackSegment& segment, TrackPiece::Lane lane);

    Type m_trackType = Type::Main;
    // Optional objects shown at the start and at the end of the laid track.
    Ref<Object> m_startDecorator;
    Ref<Object> m_endDecorator;

    std::vector<Ref<TrackSection>> m_sections;
    std::vector<Ref<TrackSegment>> m_segments;
    int m_trackLength = 0;
};

} // namespace Zephrun
