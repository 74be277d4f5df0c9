/*
 * Carries the runner sideways between neighbouring lanes. A request is checked for turns, the
 * track's edge and the height of the ground, and then sets the target lane. MoveSideways()
 * advances the curve and the position until CompleteSwitch() makes the target the current lane.
 * During a change, a request in the same direction waits for its end, and an opposite one turns
 * the runner back unless either of the two is forced.
 */
#include "runner/motion/TrackRunner.h"

#include "profile/PlayerStats.h"
#include "runner/character/CharacterDefaultParameters.h"

namespace Zephrun {
namespace {

using Lane = TrackRunner::Lane;

// Relies on the lanes having consecutive values from Left to Right, and returns nothing beyond
// either edge.
std::optional<Lane> Neighbour(Lane lane, TrackRunner::Direction direction) {
    const int neighbour = static_cast<int>(lane) + (direction == TrackRunner::Direction::Right ? 1 : -1);
    if (neighbour < static_cast<int>(Lane::Left) || neighbour > static_cast<int>(Lane::Right)) return {};
    return static_cast<Lane>(neighbour);
}

bool IsOnTurn(const TrackRunner::Trackers& tracker) {
    const TrackPiece* piece = tracker.Piece();
    return piece && (piece->PieceType() == TrackPiece::Type::TurnLeft ||
                     piece->PieceType() == TrackPiece::Type::TurnRight);
}

} // namespace

bool TrackRunner::MayPassUnderTrack() {
    const CharacterDefaultParameters* defaults = CharacterDefaultParameters::Instance();
    return defaults && defaults->m_characterParameters.m_fallUnderTrack;
}

// What the lane is to a body at this height above the track.
TrackRunner::Ground TrackRunner::GroundIn(const Trackers& lane, float heightAboveTrack) const {
    // If the lane is 1.5 higher and the body is 1.2 above the track, a rise of 0.3 is judged.
    const Ground ground = GroundAt(glm::dot(lane.m_position - m_position, Up()) - heightAboveTrack);
    return ground == Ground::Wall && MayPassUnderTrack() ? Ground::Level : ground;
}

bool TrackRunner::SwitchLanes(Direction direction, bool forced, float acceptableHeightDelta) {
    m_repeatLaneSwitch = false;
    if (IsOnTurn(ActiveTracker())) return false;
    if (m_isSwitchingLanes && direction == m_lastSwitchDirection) {
        m_repeatLaneSwitch = true;
        return false;
    }
    if (m_isSwitchingLanes && (forced || m_doingForcedChange)) {
        m_doingForcedChange = true;
        return false;
    }

    // During a change, only an opposite request gets this far, so the neighbour is the lane being
    // left: centre to right, then left, gives centre.
    const std::optional<Lane> target = Neighbour(m_targetLane, direction);
    if (!target || IsOnTurn(TrackerOf(*target)) || !IsTargetLaneValid(*target, acceptableHeightDelta))
        return false;
    if (m_isSwitchingLanes) {
        CancelSwitch();
    } else {
        const TrackPiece* piece = GetCurrentPiece();
        m_isOnRailsPattern = piece && piece->IsRail();
        LaneChangingPattern().Reset();
        m_targetLane = *target;
        m_lastSwitchDirection = direction;
        m_isSwitchingLanes = true;
    }
    m_doingForcedChange = forced;
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::ChangedLane, 1);
    return true;
}

void TrackRunner::ForceMoveToLane(Lane lane) {
    // True if the wanted lane lies on the side that the runner is coming from. Going from centre
    // to right with left wanted, the change first turns back to centre, and SwitchLanes() then
    // queues the step to left.
    const bool isBehind = lane != m_targetLane && (lane < m_targetLane) == (m_currentLane < m_targetLane);
    if (isBehind) CancelSwitch();
    if (lane == m_targetLane) {
        m_doingForcedChange = m_isSwitchingLanes;
        m_repeatLaneSwitch = false;
    } else {
        SwitchLanes(lane > m_targetLane ? Direction::Right : Direction::Left, true);
    }
}

void TrackRunner::CancelSwitch() {
    if (!m_isSwitchingLanes) return;
    std::swap(m_currentLane, m_targetLane);
    // Otherwise the next request would be mistaken for the opposite one, and the runner would jump sideways.
    m_lastSwitchDirection = m_targetLane > m_currentLane ? Direction::Right : Direction::Left;
    m_repeatLaneSwitch = false;
    // Mirrors the progress to match the swapped lanes: 0.3 of the way out becomes 0.7 of the way
    // back, so the runner does not jump.
    LaneChangingPattern().Invert();
}

void TrackRunner::StayInNearerLane() {
    if (GetNearerLane() != m_targetLane) CancelSwitch();
    m_repeatLaneSwitch = false;
}

bool TrackRunner::IsTargetLaneValid(Lane target, float acceptableHeightDelta) const {
    if (!TrackerOf(target).Valid() && !ActiveTracker().Valid()) return false;
    // A body that has sunk below the lane that it is leaving can still turn back.
    return GroundIn(TrackerOf(target), std::max(acceptableHeightDelta, 0.0f)) == Ground::Level;
}

void TrackRunner::MoveSideways(const glm::vec3& source, const glm::vec3& destination) {
    CurveRunner& pattern = LaneChangingPattern();
    pattern.Update();
    const glm::vec3 right = Right();
    const glm::vec3 aim = source + right * (glm::dot(destination - source, right) * pattern.Evaluate());
    // Corrects only the sideways part and leaves the progress along the track and the height
    // alone.
    m_position += right * glm::dot(aim - m_position, right);
    if (pattern.Finished()) CompleteSwitch(destination);
}

void TrackRunner::CompleteSwitch(const glm::vec3& destination) {
    m_isSwitchingLanes = false;
    m_isSwitchComplete = true;
    m_doingForcedChange = false;
    m_currentLane = m_targetLane;
    m_position = destination;
    m_orientation = ActiveTracker().m_orientation;
    // m_isSwitchingLanes is already false, so the queued request starts a new change instead of
    // queueing again. It is checked afresh and may be refused.
    if (m_repeatLaneSwitch) SwitchLanes(m_lastSwitchDirection, false);
}

} // namespace Zephrun
