#pragma once

#include "core/flags/BitFlags32.h"
#include "track/segments/TrackObstacle.h"
#include "track/segments/TrackSection.h"
#include "track/segments/TrackSegment.h"

namespace Zephrun {

class TemplateSection;

// One of the world's three tracks: a chain of segments, the oldest first, that grows ahead of the runner and
// is cleared away behind it.
class Track : public Component {
    REFLECTED
public:
    enum class Type { Main = 0, Rails = 1, Grapplex = 2 };

    Type TrackType() const { return m_trackType; }
    // Segments laid since the track was last cleared.
    int TrackLength() const { return m_trackLength; }
    const std::vector<Ref<TrackSegment>>& Segments() const { return m_segments; }
    const std::vector<Ref<TrackSection>>& Sections() const { return m_sections; }
    std::size_t IndexOf(const TrackSegment* segment) const; // Segments().size() when it is not there

    // None at either end and for none. A segment of another track counts as standing before the first one.
    TrackSegment* GetNextSegment(const TrackSegment* segment) const;
    TrackSegment* GetPreviousSegment(const TrackSegment* segment) const;
    TrackSegment* GetLastSegment() const { return m_segments.empty() ? nullptr : m_segments.back().Get(); }
    TrackSegment* FindNearestSegment(const glm::vec3& position) const;

    // --- Laying ---

    // New segments belong to the section that was started last.
    void StartSection(const TemplateSection& section, TrackPiece::Lane lane);
    // At the end of a lane of the last segment. Unless it is blocking, the work is spread over time. The
    // segment joins the list when it stands.
    Routine CreateNextSegmentLike(Ref<TemplateSection> section, Ref<TemplateSegment> like,
                                  TrackPiece::Lane lane, bool restrictGaps, bool blocking);

    // --- Clearing ---

    void DespawnSegmentAtIndex(int index);
    void Clear();
    void DespawnEverythingBeforeTunnel();
    // Leaves the bare segments of the first tunnel, which hold nothing that goes with a zone.
    void DespawnEverythingButTunnel();
    // Leaves at most so many tunnel segments ahead of the start segment.
    void RemoveTunnelSegmentsUntil(int remaining, const TrackSegment& startSegment);

    // --- What is near: on a segment, the one before it and the one after it ---

    struct Reach {
        float Distance;
        TrackPiece::Lane Lane = TrackPiece::Lane::Any;
        bool InFront = true; // along the world's z
        bool InBack = true;
    };
    void GetObjectsNear(TrackSegment& segment, const glm::vec3& position, const Reach& reach,
                        std::vector<TrackObject*>& objects) const;
    void GetObstaclesNear(TrackSegment& segment, const glm::vec3& position, const Reach& reach,
                          std::vector<TrackObstacle*>& obstacles) const;
    TrackObject* GetNearestObject(TrackSegment& segment, const glm::vec3& position, const Reach& reach) const;
    // Of the types whose bits are set. Heights do not count.
    TrackObstacle* GetNearestObstacle(TrackSegment& segment, const glm::vec3& position, float distance,
                                      TrackPiece::Lane lane, BitFlags32 typeFlags,
                                      float& closestDistance) const {
        return GetNearestObstacleInArc(segment, position, glm::vec3(0), 0, distance, lane, typeFlags,
                                       closestDistance);
    }
    // The same within the angle around a direction, for which heights do count.
    TrackObstacle* GetNearestObstacleInArc(TrackSegment& segment, const glm::vec3& position,
                                           const glm::vec3& arcDir, float arcAngle, float distance,
                                           TrackPiece::Lane lane, BitFlags32 typeFlags,
                                           float& closestDistance) const;
    // Takes away what could hurt the runner there.
    void BanishPlaceablesAround(TrackSegment& segment, const glm::vec3& position, float distance,
                                bool inFront, bool inBack) const;
    // Springs to other tracks, dash pads and power-ups are of no use in a dash.
    void HideObjectsWhenDashing(bool revealing) const;

protected:
    void OnStart() override;

private:
    std::array<TrackSegment*, 3> Around(TrackSegment& segment) const;

    void PlaceAtEnd(Object& object, TrackPiece::Lane lane) const;
    TrackSegment& SpawnSegment(const TemplateSection& section, const TemplateSegment& like);
    Routine DecorateLevelsAndRails(Ref<TrackSegment> segment, bool blocking);
    static bool DecorateLane(TrackSegment& previous, TrackSegment& segment, TrackPiece::Lane lane);

    Type m_trackType = Type::Main;
    // Shown where the laid track begins and ends.
    Ref<Object> m_startDecorator;
    Ref<Object> m_endDecorator;

    std::vector<Ref<TrackSection>> m_sections;
    std::vector<Ref<TrackSegment>> m_segments;
    int m_trackLength = 0;
};

} // namespace Zephrun
