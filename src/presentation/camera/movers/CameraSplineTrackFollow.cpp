#include "presentation/camera/movers/CameraSplineTrackFollow.h"

#include "core/events/PQEventDispatch.h"
#include "core/geometry/Vector3Extensions.h"
#include "platform/maths/Rotations.h"
#include "platform/maths/Smoothing.h"
#include "platform/objects/Time.h"
#include "runner/character/Team.h"

namespace Zephrun {
namespace {

constexpr float MiddleLaneWeightSmoothTime = 0.1f;
constexpr float ViewHeightSmoothTime = 0.1f;

glm::quat HeadingOf(const Character& character) {
    return FromEuler({0, ToEuler(character.Owner().Rotation()).y, 0});
}

// A tracker advances in physics steps, but the character is shown between two steps. On a slope the tracker's
// own height would make the camera tremble, so this extends the slope to the character.
float GroundHeight(const glm::vec3& tracker, const Character& character) {
    const glm::vec3 forward = character.TrackRunner()->Forward();
    const glm::vec3 level(forward.x, 0, forward.z);
    return tracker.y +
           forward.y * glm::dot(character.CurrentPosition() - tracker, level) / glm::dot(level, level);
}

} // namespace

DESCRIBE(CameraSplineTrackFollow, CameraMover, m_laneChangeSmoothing, m_yAxisFallingSmoothing,
         m_yAxisAscendingSmoothing, m_rotationSmoothing, m_middleLaneWeight, m_followJumping,
         m_groundLockThreshold, m_groundUnlockCharacterThreshold, m_groundUnlockTrackerThreshold,
         m_lockTransitionOffsetOnGroundSmoothing, m_lockTransitionOffsetInAirSmoothing,
         m_yAxisSpringJumpSmoothing, Event_StartRunning, Event_ResetToOrigin, Event_TeamSwapCharacterSelected)

void CameraSplineTrackFollow::OnStart() {
    m_middleLaneWeightToUse = m_middleLaneWeight;
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
    PQEventDispatch::RegisterInterest(EventNames::TeamSwapCharacterSelected, this);
}

void CameraSplineTrackFollow::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

void CameraSplineTrackFollow::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    LightweightTransform(resetTransform * Owner().ToWorld()).ApplyTo(Owner());
    m_lastTrackerPosition = resetTransform * glm::vec4(m_lastTrackerPosition, 1);
    m_lastCharacterPosition = resetTransform * glm::vec4(m_lastCharacterPosition, 1);
}

void CameraSplineTrackFollow::Event_TeamSwapCharacterSelected() {
    const Character* character = Team::RunningCharacter();
    if (!character) return;
    m_lastTrackerPosition = m_lastCharacterPosition = character->CurrentPosition();
    Owner().SetPose(m_lastCharacterPosition, glm::quat(1, 0, 0, 0));
    m_positionSmoothingVec = glm::vec3(0);
}

void CameraSplineTrackFollow::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (Time::Scale() == 0 || !character || !character->TrackRunner()) return;
    if (std::exchange(m_isStartingRun, false)) SnapToRestingPose(*character);
    UpdateMiddleLaneWeight(*character);
    CalculateTrackerLockAndOffset(*character);

    const Object& body = character->Owner();
    const glm::vec3 followPoint = CalculateFollowPosition(*character);
    const glm::vec3 goal = followPoint + CalculateCameraOffsetFromFollowPosition(*character);
    const glm::vec3 localGoal = body.PointToLocal(goal);
    const glm::vec3 smoothed = Vector3Extensions::SmoothDampIndependentAxis(
        body.PointToLocal(Owner().Position()), localGoal, m_positionSmoothingVec,
        CalculateMovementSmoothingVector(*character, goal));

    // The view is aimed from the goal, so the lag of the position does not turn the camera.
    const float viewHeight = GetVirualPositionYValueForRotation(*character, localGoal.y, smoothed.y);
    const glm::vec3 viewPoint = body.PointToWorld({localGoal.x, viewHeight, smoothed.z});
    const glm::vec3 lookAt = followPoint + CalulateCameraLookAtOffsetFromFollowPosition(*character);
    const glm::quat view = LookAlong(lookAt - viewPoint, body.Up());
    Owner().SetPose(body.PointToWorld(smoothed),
                    SmoothRotation(view, m_rotationSmoothingVec, m_rotationSmoothing));
    m_lastCharacterPosition = body.Position();
}

// Without this, the proxy would glide over from where the previous run ended.
void CameraSplineTrackFollow::SnapToRestingPose(const Character& character) {
    m_lastTrackerPosition = character.TrackRunner()->Position();
    m_lastCharacterPosition = character.CurrentPosition();
    m_lockedToTracker = true;
    m_lockTransitionOffsetY = m_lockTransitionOffsetYVelocity = 0;
    m_positionSmoothingVec = m_rotationSmoothingVec = glm::vec3(0);
    const glm::vec3 offset = CalculateCameraOffsetFromFollowPosition(character);
    Owner().SetPose(
        CalculateFollowPosition(character) + offset,
        LookAlong(CalulateCameraLookAtOffsetFromFollowPosition(character) - offset, character.Owner().Up()));
}

// On a turn the middle lane leads elsewhere, so the camera stays behind the character.
void CameraSplineTrackFollow::UpdateMiddleLaneWeight(const Character& character) {
    const TrackPiece* piece = character.TrackRunner()->GetCurrentPiece();
    const bool isOnTurn = piece && (piece->PieceType() == TrackPiece::Type::TurnLeft ||
                                    piece->PieceType() == TrackPiece::Type::TurnRight);
    m_middleLaneWeightToUse =
        SmoothDamp(m_middleLaneWeightToUse, isOnTurn ? 0 : m_middleLaneWeight,
                   m_middleLaneWeightSmoothVelocity, MiddleLaneWeightSmoothTime, Time::Delta());
}

void CameraSplineTrackFollow::CalculateTrackerLockAndOffset(const Character& character) {
    const MainTrackMovementController& movement = character.MainTrackMovementController();
    const glm::vec3 tracker = character.TrackRunner()->Position();
    const glm::vec3 position = character.CurrentPosition();
    const float lastGroundY = m_lastTrackerPosition.y;
    m_unlockDistanceFromTracker = std::abs(tracker.y - lastGroundY);

    if (m_lockedToTracker) {
        if (m_unlockDistanceFromTracker > m_groundUnlockTrackerThreshold ||
            std::abs(tracker.y - position.y) > m_groundUnlockCharacterThreshold ||
            movement.IsSpringJumping() || movement.IsRailHopping()) {
            m_lockedToTracker = false;
            m_lockTransitionOffsetY = tracker.y > lastGroundY ? 0 : lastGroundY - position.y;
        }
    } else if (!movement.IsSpringJumping() && // it begins close to the ground
               glm::distance(position, tracker) <= m_groundLockThreshold) {
        m_lockedToTracker = true;
        m_lockTransitionOffsetY = position.y - tracker.y;
    }
    m_lastTrackerPosition = tracker;

    if (movement.IsJumping() && !m_lockedToTracker)
        m_lockTransitionOffsetY -= position.y - m_lastCharacterPosition.y;
    const float smoothTime =
        m_lockedToTracker ? m_lockTransitionOffsetOnGroundSmoothing : m_lockTransitionOffsetInAirSmoothing;
    m_lockTransitionOffsetY =
        SmoothDamp(m_lockTransitionOffsetY, 0, m_lockTransitionOffsetYVelocity, smoothTime, Time::Delta());
}

glm::vec3 CameraSplineTrackFollow::CalculateFollowPosition(const Character& character) const {
    const TrackRunner& runner = *character.TrackRunner();
    glm::vec3 point = character.CurrentPosition();
    if (!m_followJumping)
        point.y = (m_lockedToTracker ? GroundHeight(runner.Position(), character) : point.y) +
                  m_lockTransitionOffsetY;

    const glm::vec3 right = character.Owner().Right();
    const glm::vec3 toMiddle = runner.getLaneTransform(TrackPiece::Lane::Middle).m_location - point;
    point += right * (glm::dot(toMiddle, right) * std::clamp(m_middleLaneWeightToUse, 0.0f, 1.0f));

    // The camera does not follow the character down into a gap.
    if (runner.GetCurrentTrack() && runner.TrackType() == Track::Type::Main)
        point.y = std::max(point.y, GroundHeight(runner.getLowestTrackerPosition(), character));
    return point;
}

glm::vec3 CameraSplineTrackFollow::CalculateCameraOffsetFromFollowPosition(const Character& character) const {
    return OrbitOffset(HeadingOf(character));
}

glm::vec3
CameraSplineTrackFollow::CalulateCameraLookAtOffsetFromFollowPosition(const Character& character) const {
    return HeadingOf(character) * m_lookAheadOffset;
}

glm::vec3 CameraSplineTrackFollow::CalculateMovementSmoothingVector(const Character& character,
                                                                    const glm::vec3& goal) const {
    const MainTrackMovementController& movement = character.MainTrackMovementController();
    float vertical = 0;
    if (goal.y < Owner().Position().y)
        vertical = m_yAxisFallingSmoothing;
    else if (movement.IsSpringJumpingToRails())
        vertical = m_yAxisSpringJumpSmoothing;
    else if (!movement.IsSpringJumping())
        vertical = m_yAxisAscendingSmoothing.At(m_unlockDistanceFromTracker);
    return {m_laneChangeSmoothing, vertical, 0};
}

// On the way to the high rails the camera lags far below its goal, so it aims from its real height and looks
// up.
float CameraSplineTrackFollow::GetVirualPositionYValueForRotation(const Character& character, float goalY,
                                                                  float smoothedY) {
    const bool usesGoal = !character.MainTrackMovementController().IsSpringJumpingToRails();
    if (usesGoal != m_usingLocalPosition) m_yOffset = usesGoal ? smoothedY - goalY : goalY - smoothedY;
    m_usingLocalPosition = usesGoal;
    m_yOffset = SmoothDamp(m_yOffset, 0, m_yOffsetVelocity, ViewHeightSmoothTime, Time::Delta());
    return (usesGoal ? goalY : smoothedY) + m_yOffset;
}

} // namespace Zephrun
