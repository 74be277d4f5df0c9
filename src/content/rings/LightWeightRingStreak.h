#pragma once

#include "content/placeables/PlaceablePool.h"
#include "content/rings/Ring.h"
#include "core/objects/Visitable.h"
#include "track/segments/TrackPiece.h"

namespace Zephrun {

class Character;
class TrackObject;
class TrackObstacle;
enum class MagneticObject : int32_t; // Magnetizer::MagneticObject

// A row of rings or orbs: along a lane, along a spring's jump, or below a grapplex beam. In every frame it
// tests its rings against the runner's movement and queues the remaining ones for drawing. It lives as long
// as its section.
class LightWeightRingStreak : public Component, public Visitable {
    REFLECTED
public:
    // Before Character, which overwrites its previous position in every frame.
    static constexpr int FrameOrder = -10;

    static LightWeightRingStreak* Spawn(const LightWeightRingStreak& source, vxPrefabPool& pools,
                                        Object& parent, TrackSection& section);
    // Moves the streaks of a new segment from its list of objects into the section.
    static void FixUp(std::vector<Ref<TrackObject>>& trackObjects, TrackSection& section);
    // Lays out the section's streaks again, because a new segment may hold an obstacle that they cross.
    static void UpdateRingPositions(TrackSection& section);
    // Lowers the rings over obstacles that are gone and over gaps behind the runner. They would float between
    // the runner and the camera. A ring moves by `distance` at most.
    static void LowerNeedlessArcs(const Character& runner,
                                  float distance = std::numeric_limits<float>::max());
    // Unregisters the streak. The caller returns it to its pool.
    static void Despawn(LightWeightRingStreak& streak, vxPrefabPool& pools);

    // Makes the rings within `distance` fly to the runner in `attractionTime` seconds.
    static void MagnetizeRingsAtDistanceFromCharacter(const glm::vec3& charPosition, float distance,
                                                      float attractionTime, MagneticObject attractedTo);
    // The same, for rings that are at most `columnWidth` to either side of the runner.
    static void MagnetizeRingsAheadAndBehindAtDistanceFromCharacter(const glm::vec3& charPosition,
                                                                    float distance, float attractionTime,
                                                                    MagneticObject attractedTo,
                                                                    const glm::vec3& forwardDirection,
                                                                    float columnWidth);
    static bool IsRingTypeAttracted(Ring::Type type, MagneticObject attractedTo);

    const std::vector<Ring>& Rings() const { return m_ringPoints; }
    int GetNumOfActiveRings() const;
    glm::vec3 EndPoint() const;

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

    // Fills the list with the rings that a copy of this template gets.
    virtual void WriteRings(std::vector<Ring>& rings) const { rings = m_ringPoints; }

    std::vector<Ring> m_ringPoints;
    glm::vec3 m_endPointOffset{0};
    Ref<Object> m_ownerSpring; // set if the rings follow a spring's jump

private:
    static std::vector<Ref<LightWeightRingStreak>>& LiveStreaks();
    static void MagnetizeRings(const glm::vec3& charPosition, float distance, float attractionTime,
                               MagneticObject attractedTo, const glm::vec3& side, float columnWidth);

    void Event_ResetToOrigin(const glm::mat4& resetTransform);

    void CopySettings(const LightWeightRingStreak& source);
    void InitialiseRings();
    void MoveMagnetizedRings(const glm::vec3& runnerPosition);
    void CollectAndQueueRings(const glm::vec3& previousPosition, const glm::vec3& currentPosition);

    void SetRingPositions();
    void LayOutAlongSpringArc(const Character* character);
    void LayOutBelowBeam(const Character* character);
    void LayOutAlongLane(const Character* character, const std::optional<glm::vec3>& obstacle,
                         float distance = std::numeric_limits<float>::max());
    glm::vec3 UnliftedPosition(const Ring& ring) const;
    void ResnapToSpline(glm::vec3& position, glm::vec3& tangent) const;
    std::optional<glm::vec3> FindObstacle() const;
    static bool IsObstacleBlockingLane(const TrackObstacle* obstacle, TrackPiece::Lane lane);
    bool IsObstacleInStreak(const glm::vec3& obstaclePos) const;
    static float RingArcOffset(float playerSpeed, float jumpTime, float distance, float jumpHeight);

    static inline PlaceablePool s_streakPool{"Ring Streak"};

    bool m_isGrapplexStreak = false;
    // The swing of the first and the last ring below a beam, in degrees.
    float m_beamStartAngle = 0;
    float m_beamEndAngle = 0;

    Ref<TrackObject> m_trackObject;
    bool m_ringsActive = false;
    bool m_fixedUp = false;
    bool m_isLaidOut = false; // until then the rings have no world positions
};

} // namespace Zephrun
