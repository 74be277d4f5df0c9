#include "runner/motion/TrackRunner.h"

#include "shell/time/TimeDelta.h"

#include <ranges>

namespace Zephrun {
namespace {

glm::vec3 Normalised(const glm::vec3& direction) {
    const float length = glm::length(direction);
    return length > 0.00001f ? direction / length : glm::vec3(0);
}

} // namespace

TrackRunner::TrackRunner(Track& trackToRun, Lane lane, const glm::vec3& position,
                         SpeedDescriptor* speedDescriptor, const Curve& laneChangeRatio,
                         const Curve& laneChangeRatioRails, float laneChangeAcceptableHightLimit)
    : m_position(position),
      m_parentTrack(&trackToRun),
      m_movementSpeedDescriptor(speedDescriptor),
      m_laneChangeRatio(laneChangeRatio),
      m_laneChangeRatioRails(laneChangeRatioRails),
      m_laneChangeAcceptableHightLimit(laneChangeAcceptableHightLimit) {
    for (const Lane each : {Lane::Left, Lane::Middle, Lane::Right}) {
        m_splineTrackers[static_cast<std::size_t>(each)] = Trackers(each, position);
    }
    if (TrackSegment* segment = trackToRun.FindNearestSegment(position)) {
        PlaceOnSegment(*segment, lane == Lane::Any ? Lane::Middle : lane, position);
    }
}

// --- One step ---

void TrackRunner::Update(float speedMultiplier) {
    m_isSwitchComplete = false;
    m_currentSpeed = m_movementSpeedDescriptor ? m_movementSpeedDescriptor->GetSpeed() : 0;
    m_currentModifiedSpeed = m_currentSpeed * speedMultiplier;
    for (Trackers& tracker : m_splineTrackers) {
        tracker.m_goingReverse = m_currentModifiedSpeed < 0;
        tracker.m_tracker.SetIsReverse(tracker.m_goingReverse);
    }

    Trackers& active = Active();
    if (!active.NextSpline()) active.FindNextSpline(*m_parentTrack);
    bool end = false;
    const bool onSpline = AdvanceActiveTracker(end);
    if (!onSpline) {
        active.m_position +=
            active.m_lastKnownDirection * std::abs(m_currentModifiedSpeed) * TimeDelta::Independent();
    }
    for (Trackers& tracker : m_splineTrackers) {
        if (&tracker != &active) AlignWithActiveTracker(tracker);
    }

    if (end && std::exchange(m_toMiddleLaneOnNextSegment, false))
        SetToMiddleLane();
    else
        UpdateTransform();
    if (!onSpline) RejoinSpline();
    UpdateFlags();
}

// Returns false if the active tracker has no spline or has run off the last one.
bool TrackRunner::AdvanceActiveTracker(bool& end) {
    Trackers& active = Active();
    if (!active.Valid()) return false;
    end = active.m_tracker.AdvanceAlongSpline(std::abs(m_currentModifiedSpeed), active.NextSpline());
    if (end) {
        // The tracker has already carried the rest of the step onto the next spline. Placing it again would
        // drop that distance, and the runner would stutter at every segment.
        const Tracker crossed = active.m_tracker;
        MoveOntoNextSegment();
        if (crossed.GetSpline() == active.CurrentSpline()) active.m_tracker = crossed;
    }
    if (!active.Valid()) {
        active.m_lastKnownDirection = Normalised(active.m_lastKnownDirection);
        return false;
    }
    const glm::vec3 before = active.m_position;
    active.m_tracker.GetTransform(active.m_position, active.m_orientation);
    active.m_lastKnownDirection = active.m_position - before;
    return true;
}

void TrackRunner::MoveOntoNextSegment() {
    for (Trackers& tracker : m_splineTrackers) tracker.SetSegment(tracker.FindNextSegment(*m_parentTrack));
}

void TrackRunner::AlignWithActiveTracker(Trackers& tracker) {
    const Trackers& active = ActiveTracker();
    if (tracker.Valid()) {
        const BaseSpline::SplinePosition place =
            tracker.m_spline->FindAdjacentPointOnSpline(active.m_position, Forward());
        if (!place.m_valid) return;
        const glm::vec3 before = tracker.m_position;
        tracker.SetPosition(place);
        tracker.m_lastKnownDirection = Normalised(tracker.m_position - before);
        return;
    }
    const int lanesToTheRight = static_cast<int>(tracker.m_lane) - static_cast<int>(active.m_lane);
    if (std::abs(lanesToTheRight) != 1) return;
    tracker.m_position =
        active.m_position + Right() * (static_cast<float>(lanesToTheRight) * TrackPiece::Width);
    tracker.m_orientation = active.m_orientation;
}

// After a stretch without a spline, the runner rejoins the next spline once it passes that spline's start.
void TrackRunner::RejoinSpline() {
    Trackers& active = Active();
    const BaseSpline* next = active.NextSpline();
    if (!next) return;
    if (glm::dot(active.m_position - next->Owner().Position(), active.m_lastKnownDirection) > 0) {
        MoveOntoNextSegment();
    }
}

void TrackRunner::SetToMiddleLane() {
    if (!ActiveTracker().Segment()) return;
    m_currentLane = m_targetLane = Lane::Middle;
    m_position = ActiveTracker().m_position;
    m_orientation = ActiveTracker().m_orientation;
}

// During a lane change the runner follows the higher of the two lanes.
void TrackRunner::UpdateTransform() {
    const glm::vec3 source = ActiveTracker().m_position;
    const glm::vec3 destination = TargetTracker().m_position;
    const Trackers& carrier = destination.y > source.y ? TargetTracker() : ActiveTracker();
    m_orientation = carrier.m_orientation;
    glm::vec3 offset = carrier.m_position - m_position;
    if (m_isSwitchingLanes) offset -= Right() * glm::dot(offset, Right());
    m_position += offset;
    if (m_isSwitchingLanes) MoveSideways(source, destination);
}

void TrackRunner::UpdateFlags() {
    m_laneValid = ActiveTracker().Valid();
    m_trackValid = m_laneValid || m_position.y > getLowestTrackerPosition().y;
    m_isOverGap = ActiveTracker().LastKnotTrackType() == KnotTrackType::Type::Gap;
}

// --- Positioning ---

void TrackRunner::PlaceOnSegment(TrackSegment& segment, Lane lane, const glm::vec3& position) {
    for (Trackers& tracker : m_splineTrackers) {
        tracker.m_position = position;
        tracker.SetSegment(&segment);
    }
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
