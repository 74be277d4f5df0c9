#include "runner/motion/TrackRunner.h"

#include "platform/objects/Time.h"

#include <ranges>

namespace Zephrun {

TrackRunner::TrackRunner(Track& trackToRun, Lane lane, const glm::vec3& position,
                         SpeedDescriptor* speedDescriptor, const Curve& laneChangeRatio,
                         const Curve& laneChangeRatioRails, float laneChangeAcceptableHightLimit,
                         float groundIntersectionTolerance)
    : m_position(position),
      m_parentTrack(&trackToRun),
      m_movementSpeedDescriptor(speedDescriptor),
      m_laneChangeRatio(laneChangeRatio),
      m_laneChangeRatioRails(laneChangeRatioRails),
      m_laneChangeAcceptableHightLimit(laneChangeAcceptableHightLimit),
      m_groundIntersectionTolerance(groundIntersectionTolerance) {
    for (const Lane each : {Lane::Left, Lane::Middle, Lane::Right}) {
        m_splineTrackers[static_cast<std::size_t>(each)] = Trackers(each, position);
    }
    if (TrackSegment* segment = trackToRun.FindNearestSegment(position)) {
        PlaceOnSegment(*segment, lane == Lane::Any ? Lane::Middle : lane, position);
    }
}

// --- One step ---

void TrackRunner::Update(float speedMultiplier, float heightAboveTrack) {
    m_isSwitchComplete = false;
    m_currentSpeed = m_movementSpeedDescriptor ? m_movementSpeedDescriptor->GetSpeed() : 0;
    m_currentModifiedSpeed = m_currentSpeed * speedMultiplier;
    for (Trackers& tracker : m_splineTrackers) {
        tracker.m_goingReverse = m_currentModifiedSpeed < 0;
        tracker.m_tracker.SetIsReverse(tracker.m_goingReverse);
    }

    Trackers& leading = Leading();
    if (!leading.NextSpline()) leading.FindNextSpline(*m_parentTrack);
    bool end = false;
    const bool onSpline = AdvanceAlongSpline(leading, end);
    if (!onSpline)
        leading.m_position += leading.Direction() * std::abs(m_currentModifiedSpeed) * Time::Delta();
    for (Trackers& tracker : m_splineTrackers) {
        if (&tracker != &leading) AlignWith(leading, tracker);
    }

    if (end && std::exchange(m_toMiddleLaneOnNextSegment, false))
        SetToMiddleLane();
    else
        UpdateTransform(heightAboveTrack);
    if (!onSpline) RejoinSpline(leading);
    UpdateFlags();
}

// Returns false if the cursor has no spline or has run off the last one.
bool TrackRunner::AdvanceAlongSpline(Trackers& leading, bool& end) {
    if (!leading.Valid()) return false;
    end = leading.m_tracker.AdvanceAlongSpline(std::abs(m_currentModifiedSpeed), leading.NextSpline());
    if (end) {
        // The tracker has already carried the rest of the step onto the next spline. Placing it again would
        // drop that distance, and the runner would stutter at every segment.
        const Tracker crossed = leading.m_tracker;
        MoveOntoNextSegment();
        if (crossed.GetSpline() == leading.CurrentSpline()) leading.m_tracker = crossed;
    }
    if (!leading.Valid()) return false;
    leading.m_tracker.GetTransform(leading.m_position, leading.m_orientation);
    return true;
}

void TrackRunner::MoveOntoNextSegment() {
    for (Trackers& tracker : m_splineTrackers) tracker.SetSegment(tracker.FindNextSegment(*m_parentTrack));
}

void TrackRunner::AlignWith(const Trackers& leading, Trackers& tracker) {
    if (tracker.Valid()) {
        // Without the slope, which would put a lower lane's cursor further ahead or behind.
        const glm::vec3 forward = Forward() * glm::vec3(1, 0, 1);
        const BaseSpline::SplinePosition place =
            tracker.m_spline->FindAdjacentPointOnSpline(leading.m_position, forward);
        if (place.m_valid) tracker.SetPosition(place);
        return;
    }
    const int lanesToTheRight = static_cast<int>(tracker.m_lane) - static_cast<int>(leading.m_lane);
    if (std::abs(lanesToTheRight) != 1) return;
    tracker.m_position =
        leading.m_position + Right() * (static_cast<float>(lanesToTheRight) * TrackPiece::Width);
    tracker.m_orientation = leading.m_orientation;
}

// After a stretch without a spline, the runner rejoins the next spline once it passes that spline's start.
void TrackRunner::RejoinSpline(const Trackers& leading) {
    const BaseSpline* next = leading.NextSpline();
    if (next && glm::dot(leading.m_position - next->Owner().Position(), leading.Direction()) > 0)
        MoveOntoNextSegment();
}

void TrackRunner::SetToMiddleLane() {
    if (ActiveTracker().Segment()) PlaceInLane(Lane::Middle);
}

// During a lane change the runner follows the higher of the two lanes, unless a wall begins there.
void TrackRunner::UpdateTransform(float heightAboveTrack) {
    if (GetNearerLane() != m_targetLane && GroundIn(TargetTracker(), heightAboveTrack) == Ground::Wall)
        CancelSwitch();

    const glm::vec3 source = ActiveTracker().m_position;
    const glm::vec3 destination = TargetTracker().m_position;
    const Trackers* lower = &TargetTracker();
    const Trackers* higher = &ActiveTracker();
    if (destination.y > source.y) std::swap(lower, higher);
    const Trackers& carrier = GroundIn(*higher, heightAboveTrack) == Ground::Wall ? *lower : *higher;
    m_orientation = carrier.m_orientation;
    glm::vec3 offset = carrier.m_position - m_position;
    if (m_isSwitchingLanes) offset -= Right() * glm::dot(offset, Right());
    m_position += offset;
    if (m_isSwitchingLanes) MoveSideways(source, destination);
}

void TrackRunner::UpdateFlags() {
    m_laneValid = ActiveTracker().Valid();
    m_trackValid = m_laneValid || m_position.y > getLowestTrackerPosition().y;
    m_isOverGap = IsTargetLaneCurrentPositionGap(GetNearerLane());
}

// --- Positioning ---

void TrackRunner::PlaceOnSegment(TrackSegment& segment, Lane lane, const glm::vec3& position) {
    for (Trackers& tracker : m_splineTrackers) {
        tracker.m_position = position;
        tracker.SetSegment(&segment);
    }
    PlaceInLane(lane);
}

void TrackRunner::PlaceInLane(Lane lane) {
    // A change that went on would take the next swipe for a second one, or for one that turns back.
    m_isSwitchingLanes = m_repeatLaneSwitch = m_doingForcedChange = false;
    m_currentLane = m_targetLane = lane;
    m_position = ActiveTracker().m_position;
    m_orientation = ActiveTracker().m_orientation;
}

void TrackRunner::RecalculatePosition(Track& parentTrack, const glm::vec3& newPosition, Lane lane) {
    TrackSegment* nearestSegment = nullptr;
    Lane nearestLane = lane;
    float minDistance = std::numeric_limits<float>::max();
    for (const Ref<TrackSegment>& segment : parentTrack.Segments()) {
        for (const Ref<TrackPiece>& piece : segment->Pieces()) {
            if (!piece || !piece->Spline() || (lane != Lane::Any && piece->PieceLane() != lane)) continue;
            const glm::vec3 offset =
                piece->Spline()->FindNearestPointOnSpline(newPosition).m_position - newPosition;
            if (glm::dot(offset, offset) >= minDistance) continue;
            minDistance = glm::dot(offset, offset);
            nearestSegment = segment.Get();
            nearestLane = piece->PieceLane();
        }
    }
    if (!nearestSegment) return;

    m_parentTrack = &parentTrack;
    PlaceOnSegment(*nearestSegment, nearestLane, newPosition);
}

void TrackRunner::AdvanceCurrentLaneToNearestNonGap(const glm::vec3& startPosition) {
    RecalculatePosition(startPosition);
    Trackers& active = Active();
    bool hasMoved = false;
    while (active.LastKnotTrackType() == KnotTrackType::Type::Gap) {
        active.FindNextSpline(*m_parentTrack);
        const int knot = active.m_tracker.KnotIndex();
        if (active.m_tracker.AdvanceToNextKnot(active.NextSpline()))
            active.SetSegment(active.FindNextSegment(*m_parentTrack));
        else if (active.m_tracker.KnotIndex() == knot)
            break; // the track ends in a gap
        hasMoved = true;
    }
    if (!hasMoved) return;
    // Uses the knot's exact position: a nearest-point search can end just before it, over the gap.
    const BaseSpline::SplinePosition edge = active.m_tracker.GetSplinePosition();
    PlaceOnSegment(*active.Segment(), m_currentLane, edge.m_position);
    active.SetPosition(edge);
    m_position = active.m_position;
}

void TrackRunner::Reset() {
    m_laneChangeRatio.Reset();
    m_laneChangeRatioRails.Reset();
    m_isSwitchingLanes = m_isSwitchComplete = m_repeatLaneSwitch = m_doingForcedChange = false;
    m_trackValid = m_laneValid = m_isOverGap = false;
    m_increaseSpeed = true;
}

// --- Current position ---

TrackPiece* TrackRunner::PieceIn(Lane lane) const {
    const TrackSegment* segment = GetCurrentSegment();
    return segment ? segment->GetPiece(lane) : nullptr;
}

LightweightTransform TrackRunner::getLaneTransform(Lane lane) const {
    return {TrackerOf(lane).m_position, TrackerOf(lane).m_orientation};
}

glm::vec3 TrackRunner::getLowestTrackerPosition() const {
    const auto height = [](const Trackers& tracker) { return tracker.m_position.y; };
    // On a tie the rightmost lane wins.
    return std::ranges::min(m_splineTrackers | std::views::reverse, {}, height).m_position;
}

bool TrackRunner::IsTargetLaneCurrentPositionGap(Lane lane) const {
    return TrackerOf(lane).LastKnotTrackType() == KnotTrackType::Type::Gap;
}

} // namespace Zephrun
