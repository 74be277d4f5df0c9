/*
 * Computes the world positions of a streak's rings. SetRingPositions chooses between three
 * layouts: the flight of a spring jump, a swing below a beam, or a lane with an arc over an
 * obstacle. Jump and swing values come from the running character or, while there is none, from
 * the default tuning. LowerNeedlessArcs later repeats the lane layout with a limited step, so that
 * rings sink gradually once their obstacle no longer matters.
 */
#include "content/rings/LightWeightRingStreak.h"

#include "content/rings/Settings.h"
#include "platform/maths/Rotations.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"
#include "track/segments/TrackSection.h"
#include "track/segments/TrackSegment.h"
#include "track/supply/TrackResourcesManager.h"

#include <numbers>

namespace Zephrun {
namespace {

// The start of the road is laid while there is no character yet, or still that of the last run. So the speed
// comes from the run's ladder.
float SpeedForRingLayout() {
    const SpeedDescriptor* ladder = TrackResourcesManager::Instance()->GetSpeedDescriptor();
    // At speed zero, lane rings get no arc and the rings of a spring stack up vertically.
    return ladder ? ladder->GetSpeed() : 0;
}

template <class Parameters>
const Parameters& DefaultTuning(Parameters CharacterDefaultParameters::*member) {
    const CharacterDefaultParameters* defaults = CharacterDefaultParameters::Instance();
    // The result is a reference, so the fallback has to outlive this call. A local Parameters
    // object would not.
    return defaults ? defaults->*member : Engine::State<Parameters>();
}

const MainTrackMovementControllerParameters& MovementForRingLayout(const Character* character) {
    return character ? character->MainTrackMovementController().Parameters()
                     : DefaultTuning(&CharacterDefaultParameters::m_mainTrackMovementControllerParameters);
}

} // namespace

void LightWeightRingStreak::SetRingPositions() {
    const Character* character = Team::RunningCharacter();
    // The spring is tested first, so it wins over the beam if a streak has both.
    if (m_ownerSpring)
        LayOutAlongSpringArc(character);
    else if (m_isGrapplexStreak)
        LayOutBelowBeam(character);
    else
        LayOutAlongLane(character, FindObstacle());
    // Until this is set, OnFrame, the magnets and LowerNeedlessArcs skip the streak, because its
    // rings have no valid world positions.
    m_isLaidOut = true;
}

// Starts from the ring's fixed offset and not from its current position, so that repeated layouts
// do not add their lifts up.
glm::vec3 LightWeightRingStreak::UnliftedPosition(const Ring& ring) const {
    return Owner().Position() + Owner().DirectionToWorld(ring.Offset());
}

// --- Along a spring's jump ---

void LightWeightRingStreak::LayOutAlongSpringArc(const Character* character) {
    const MainTrackMovementControllerParameters& movement = MovementForRingLayout(character);
    const float speed = SpeedForRingLayout();
    const float gravity = movement.m_springJumpGravityMultiplier * -9.8f;
    // Follows from v² = 2gh. With multiplier 1 and height 4.9, gravity is -9.8, the launch speed
    // 9.8 and the flight time 2 seconds.
    const float launchSpeed = std::sqrt(-2 * gravity * movement.m_springJumpArcHeight);
    const float flightTime = 2 * std::abs(launchSpeed / gravity);
    const auto count = static_cast<float>(m_ringPoints.size());
    for (std::size_t i = 0; i < m_ringPoints.size(); ++i) {
        // Dividing by the count keeps the last ring one step short of the landing. With 20 rings
        // in 2 seconds they are 0.1 apart: ring 10 is at the top and ring 19 at 1.9 seconds.
        const float time = static_cast<float>(i) * flightTime / count;
        const glm::vec3 point(0, launchSpeed * time + gravity * time * time / 2, speed * time);
        m_ringPoints[i].SetPosition(Owner().Position() + Owner().DirectionToWorld(point));
    }
}

// --- Below a grapplex beam ---

void LightWeightRingStreak::LayOutBelowBeam(const Character* character) {
    const float hangingDistance =
        character ? character->GrapplexHangingDistance()
                  : DefaultTuning(&CharacterDefaultParameters::m_grapplexControllerParameters)
                        .m_grapplexHangingDistance;
    // Without a character there is no limit, and the streak's own angles apply unchanged.
    const float maxAngle = character ? character->GrapplexMaxAngle() : std::numeric_limits<float>::max();
    const float startAngle = std::clamp(m_beamStartAngle, -maxAngle, maxAngle);
    const float endAngle = std::clamp(m_beamEndAngle, -maxAngle, maxAngle);
    // At least one gap, so that a single ring does not divide by zero. It hangs at the start
    // angle.
    const float gaps = std::max(static_cast<float>(m_ringPoints.size()) - 1, 1.0f);
    for (std::size_t i = 0; i < m_ringPoints.size(); ++i) {
        Ring& ring = m_ringPoints[i];
        glm::vec3 onBeam = UnliftedPosition(ring);
        glm::vec3 tangent = Owner().Forward();
        ResnapToSpline(onBeam, tangent);
        // Eases the angle so that rings crowd at both ends of the swing and spread in its middle.
        // Five rings from -40 to 40 degrees get the shares 0, 0.15, 0.5, 0.85 and 1, so the angles
        // are about -40, -28, 0, 28 and 40.
        const float swing = (1 - std::cos(std::numbers::pi_v<float> * static_cast<float>(i) / gaps)) / 2;
        const glm::quat rotation = FromAngleAxis(std::lerp(startAngle, endAngle, swing), tangent);
        // The ring hangs at the end of a line from the beam, turned around the beam's direction by
        // the angle.
        ring.SetPosition(onBeam + rotation * -ring.Up() * hangingDistance);
    }
}

// Moves the position to the nearest point of the section's middle lane. Without one, both stay unchanged.
void LightWeightRingStreak::ResnapToSpline(glm::vec3& position, glm::vec3& tangent) const {
    // The loop overwrites the position whenever it finds a nearer piece, so the distances have to
    // be measured from this copy.
    const glm::vec3 from = position;
    float nearest = std::numeric_limits<float>::max();
    for (const Ref<TrackSegment>& segment : m_trackObject->Section()->Segments()) {
        const TrackPiece* piece = segment->GetPiece(TrackPiece::Lane::Middle);
        if (!piece || !piece->HasPath()) continue;
        const BaseSpline::SplinePosition place = piece->Spline()->FindNearestPointOnSpline(from);
        const float distance = glm::distance(place.m_position, from);
        if (distance >= nearest) continue;
        nearest = distance;
        glm::quat rotation;
        BaseSpline::GetTransform(position, rotation, place, false);
        tangent = rotation * glm::vec3(0, 0, 1);
    }
}

// --- Along a lane ---

void LightWeightRingStreak::LowerNeedlessArcs(const Character& runner, float distance) {
    for (const Ref<LightWeightRingStreak>& streak : LiveStreaks()) {
        if (!streak->m_isLaidOut || streak->m_ownerSpring || streak->m_isGrapplexStreak) continue;
        std::optional<glm::vec3> obstacle = streak->FindObstacle();
        const glm::vec3 direction = streak->EndPoint() - streak->Owner().Position();
        // An obstacle behind the runner, seen along the streak, needs no arc any more. With a
        // streak towards +z, the runner at z 60 and the obstacle at 50, the product is negative
        // and the rings sink to the ground layout.
        if (obstacle && glm::dot(direction, *obstacle - runner.CurrentPosition()) < 0) obstacle.reset();
        streak->LayOutAlongLane(&runner, obstacle, distance);
    }
}

void LightWeightRingStreak::LayOutAlongLane(const Character* character,
                                            const std::optional<glm::vec3>& obstacle, float distance) {
    const MainTrackMovementControllerParameters& movement = MovementForRingLayout(nullptr);
    const float speed = SpeedForRingLayout();
    const float jumpTime = character ? character->JumpTimeLength() : movement.m_jumpingHeight.EndTime();
    const float jumpHeight = character ? character->JumpHeight() : movement.m_jumpHeight;
    for (Ring& ring : m_ringPoints) {
        // MoveMagnetizedRings owns the position of such a ring, and a layout would pull it back to
        // the lane.
        if (ring.Magnetized()) continue;
        const glm::vec3 position = UnliftedPosition(ring);
        const float lift =
            obstacle ? RingArcOffset(speed, jumpTime, glm::distance(position, *obstacle), jumpHeight) : 0;
        const glm::vec3 move = position + ring.Up() * (lift + Settings::Offset()) - ring.Position();
        // Limits the move to the given distance: a move of 2 with a limit of 0.5 covers a quarter
        // of the way. A ring already in place takes the other branch, which avoids dividing by its
        // zero length.
        const float length = glm::length(move);
        ring.SetPosition(ring.Position() + (length > distance ? distance / length : 1.0f) * move);
    }
}

float LightWeightRingStreak::RingArcOffset(float playerSpeed, float jumpTime, float distance,
                                           float jumpHeight) {
    const float jumpLength = playerSpeed * jumpTime;
    // Also catches a jump length of zero before the division below.
    if (distance >= jumpLength) return 0;
    const float share = distance / jumpLength;
    // A parabola with its top at the obstacle. At speed 10 and a jump time of 0.8 the jump length
    // is 8, so a ring 4 away gets 1 - 0.25 = 0.75 of the jump height, and one 8 away gets none.
    return (1 - share * share) * jumpHeight;
}

// Returns the first obstacle or gap that the runner must jump over to follow the streak.
std::optional<glm::vec3> LightWeightRingStreak::FindObstacle() const {
    constexpr glm::vec3 toMiddleOfGap(0, 0, 15);
    const TrackPiece::Lane lane = m_trackObject->m_lane;
    for (const Ref<TrackSegment>& segment : m_trackObject->Section()->Segments()) {
        for (const Ref<TrackObstacle>& obstacle : segment->TrackObstacles()) {
            if (IsObstacleBlockingLane(obstacle.Get(), lane) &&
                IsObstacleInStreak(obstacle->Owner().Position()))
                return obstacle->Owner().Position();
        }
        // A streak for any lane has no single piece to look at, so gaps do not count for it.
        const TrackPiece* piece = lane == TrackPiece::Lane::Any ? nullptr : segment->GetPiece(lane);
        if (!piece || piece->PieceType() != TrackPiece::Type::Gap) continue;
        const glm::vec3 gap = piece->Owner().Position() + toMiddleOfGap;
        if (IsObstacleInStreak(gap)) return gap;
    }
    return std::nullopt;
}

bool LightWeightRingStreak::IsObstacleBlockingLane(const TrackObstacle* obstacle, TrackPiece::Lane lane) {
    // An obstacle that has been switched off stops blocking, which lets LowerNeedlessArcs bring
    // its rings down.
    if (!obstacle || !obstacle->Owner().IsActive()) return false;
    const bool isPassedBelow =
        obstacle->m_type == TrackObstacle::Type::Medium || obstacle->m_type == TrackObstacle::Type::High;
    return !isPassedBelow && obstacle->Covers(lane);
}

bool LightWeightRingStreak::IsObstacleInStreak(const glm::vec3& obstaclePos) const {
    const glm::vec3 start = Owner().Position();
    const glm::vec3 end = start + m_endPointOffset;
    // The obstacle must lie between two planes through the ends, however far to the side. From z 0
    // to 10, an obstacle at 4 gives 40 and 60 and is inside. One at 12 gives 120 and -20 and is
    // not. A point exactly on an end is outside.
    return glm::dot(end - start, obstaclePos - start) > 0 && glm::dot(start - end, obstaclePos - end) > 0;
}

} // namespace Zephrun
