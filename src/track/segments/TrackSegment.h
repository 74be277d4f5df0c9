#pragma once

#include "content/placeables/PowerUp.h"
#include "track/segments/TrackObject.h"
#include "track/segments/TrackObstacle.h"

namespace Zephrun {

class Spring;
class TemplateSegment;
class TrackSection;

// Known as Track::Type. It is declared here because a track's header needs this one.
enum class TrackKind { Main = 0, Rails = 1, Grapplex = 2 };

// One three-lane stretch of a track. It is assembled from the current zone's pieces, obstacles and objects to
// match a TemplateSegment.
class TrackSegment : public Component {
    REFLECTED
public:
    enum class Type {
        Normal = 0,
        TurnLeft = 1,
        TurnRight = 2,
        ForkLeft = 3,
        ForkRight = 4,
        ForkSplit = 5,
        Fork3 = 6,
        Tunnel = 7,
        Rail = 8,
        Energy = 9, // a grapplex beam
        VariableGap = 10
    };
    static constexpr int LanesPerSegment = 3;
    static bool IsFork(Type type) { return type >= Type::ForkLeft && type <= Type::Fork3; }

    // Assembles the segment. Unless `blocking` is set, BuildingPace spreads the work over several frames.
    Routine SetSegmentLike(Ref<TemplateSegment> prototype, bool restrictGaps, bool blocking);
    // Only place the template's obstacles or objects. The segment must have its pieces.
    Routine SetObstacles(Ref<TemplateSegment> prototype, bool blocking = false);
    Routine SetObjects(Ref<TemplateSegment> prototype, bool blocking = false);
    // Must be called again after the segment has moved.
    void GenerateEndPoints();
    // Returns the segment and everything on it to the pools.
    void Despawn();
    void DespawnObstacles();

    Type SegmentType() const { return m_type; }
    bool IsFork() const { return IsFork(m_type); }
    int SegmentNumber() const { return m_segmentNumber; } // counted per track
    void SetSegmentNumber(int number) { m_segmentNumber = number; }
    TrackSection* Section() const;
    void SetSection(TrackSection* section);
    // Whether the lane leads into a junction's tunnel.
    bool GoingToTunnel(TrackPiece::Lane lane) const;
    // Whether the runner earns no score on this segment.
    bool SuppressScoring() const { return m_suppressScoring; }

    // Indexed by lane. Null where the template has no piece.
    const std::array<Ref<TrackPiece>, LanesPerSegment>& Pieces() const { return m_pieces; }
    TrackPiece* GetPiece(TrackPiece::Lane lane) const {
        return m_pieces[static_cast<std::size_t>(lane)].Get();
    }
    const LightweightTransform& EndPoint(TrackPiece::Lane lane) const {
        return m_endPoints[static_cast<std::size_t>(lane)];
    }
    // Compares the pieces' start points. Returns null if the segment has no pieces.
    TrackPiece* FindNearestPiece(const glm::vec3& position) const;
    // Positive if the previous segment ends higher than this one starts.
    int DiffLevelWithPrevious(const TrackSegment& previous, TrackPiece::Lane lane) const;

    const std::vector<Ref<TrackObstacle>>& TrackObstacles() const { return m_obstacles; }
    const std::vector<Ref<TrackObject>>& TrackObjects() const { return m_objects; }
    std::vector<Ref<TrackObject>>& TrackObjects() { return m_objects; }
    // The first arcing spring that leads to the given track.
    Spring* GetSpringGoingOtherTrackInSegment(TrackKind other) const;
    PowerUp* FindPowerupInSegment(PowerUp::Type type) const;

    // Hands a moving placeable over to the segment that it has entered.
    static void TransferPlaceable(TrackSegment& from, TrackSegment& to, TrackPlaceable& placeable);
    void AddObstacleByParametersOnRuntime(TrackObstacle::Type type, TrackObstacle::Placement placement,
                                          TrackPiece::Lane lane, const glm::vec3& position,
                                          const TrackPiece& on);
    // Hides the placeables whose world position, projected on the segment's forward axis, is strictly between
    // `start` and `end`.
    void RemovePlaceables(float start, float end);
    // Hides all placeables.
    void DeactivatePlaceables();

protected:
    void OnCreate() override;

private:
    class SpawnVisitor;

    LightweightTransform FindEndWithoutPiece(TrackPiece::Lane lane) const;

    void PlacePieceLike(const TrackPiece& prototype, TrackPiece::Lane lane, bool restrictGaps);
    void PlaceObstacleLike(const TrackObstacle& prototype, const TemplateSegment& segment);
    TrackObstacle* SpawnObstacle(TrackObstacle::Type type, TrackObstacle::Placement placement,
                                 TrackPiece::Lane lane, const TrackPiece& on, const glm::vec3& position,
                                 const glm::quat& rotation);
    void PlaceObjectLike(Object& prototype);
    void FinishObject(const Component* spawned, const Component& prototype);
    static void HangBelowBeam(TrackObject& object);

    Type m_type = Type::Normal;
    int m_segmentNumber = 0;
    bool m_suppressScoring = false;
    Ref<TrackSection> m_section;
    Ref<TemplateSegment> m_template;
    std::array<Ref<TrackPiece>, LanesPerSegment> m_pieces;
    std::array<LightweightTransform, LanesPerSegment> m_endPoints;
    std::vector<Ref<TrackObstacle>> m_obstacles;
    std::vector<Ref<TrackObject>> m_objects;
};

} // namespace Zephrun
