#pragma once

#include "core/motion/CurveRunner.h"
#include "core/motion/SpeedDescriptor.h"
#include "track/segments/Track.h"
#include "track/splines/Tracker.h"

namespace Zephrun {

// Moves a position along a track. It has one cursor per lane: the current lane's cursor advances by the
// speed, and the other two stay level with it.
class TrackRunner {
public:
    using Lane = TrackPiece::Lane;
    enum class Direction { Left = 0, Right = 1 };

    // The cursor of one lane.
    class Trackers {
    public:
        Trackers() = default;
        Trackers(Lane lane, const glm::vec3& position) : m_position(position), m_lane(lane) {}

        // Moves to the nearest point of this lane in the segment. Null takes the cursor off the track.
        void SetSegment(TrackSegment* segment);
        void SetPosition(const BaseSpline::SplinePosition& place);
        // Both look at the following segment, or at the previous one when moving in reverse.
        void FindNextSpline(const Track& track);
        TrackSegment* FindNextSegment(const Track& track) const;

        // Whether the cursor is on a spline.
        bool Valid() const { return m_segment && m_piece && m_spline; }
        KnotTrackType::Type LastKnotTrackType() const;

        TrackSegment* Segment() const { return m_segment.Get(); }
        TrackPiece* Piece() const { return m_piece.Get(); }
        BaseSpline* CurrentSpline() const { return m_spline.Get(); }
        BaseSpline* NextSpline() const { return m_nextSpline.Get(); }
        const Zephrun::Tracker& Tracker() const { return m_tracker; }

    private:
        friend class TrackRunner;

        glm::vec3 Direction() const { return m_orientation * glm::vec3(0, 0, m_goingReverse ? -1 : 1); }

        glm::vec3 m_position{0};
        glm::quat m_orientation{1, 0, 0, 0};
        Lane m_lane = Lane::Middle;
        bool m_goingReverse = false;
        Zephrun::Tracker m_tracker;
        Ref<TrackSegment> m_segment;
        Ref<TrackPiece> m_piece;
        Ref<BaseSpline> m_spline;
        Ref<BaseSpline> m_nextSpline;
    };

    // The curves can be omitted for a runner that never changes lanes.
    TrackRunner(Track& trackToRun, Lane lane, const glm::vec3& position, SpeedDescriptor* speedDescriptor,
                const Curve& laneChangeRatio = {}, const Curve& laneChangeRatioRails = {},
                float laneChangeAcceptableHightLimit = 0.2f, float groundIntersectionTolerance = 1);

    // Advances by one physics step. A negative multiplier runs backwards. If a wall begins in the target lane
    // during a lane change, the runner turns back, unless the body's height above the track clears it.
    void Update(float speedMultiplier = 1, float heightAboveTrack = 0);

    // --- Positioning ---

    // Moves to the nearest point of the lane; `Any` picks the nearest lane. Does nothing on an empty track.
    void RecalculatePosition(Track& parentTrack, const glm::vec3& newPosition, Lane lane);
    void RecalculatePosition(const glm::vec3& newPosition) {
        RecalculatePosition(*m_parentTrack, newPosition, m_currentLane);
    }
    // The same, but if that point is over a gap, moves on to the end of the gap.
    void AdvanceCurrentLaneToNearestNonGap(const glm::vec3& startPosition);
    // Aborts a lane change and resets the flags.
    void Reset();
    // Must be called after the segments ahead have been replaced.
    void FindNextSpline(const Track& track) { Leading().FindNextSpline(track); }

    // --- Heights ---

    // How a body gets onto ground that is this far above its feet: it runs, lands and changes lanes onto
    // level ground and hops onto a step, but a wall stops it.
    enum class Ground { Level, Step, Wall };
    Ground GroundAt(float height) const {
        if (height <= m_laneChangeAcceptableHightLimit) return Ground::Level;
        return height <= m_groundIntersectionTolerance ? Ground::Step : Ground::Wall;
    }
    // Whether a runner passes below what would otherwise be a wall.
    static bool MayPassUnderTrack();

    // --- Lane changes ---

    // Starts a change to the neighbouring lane. During a change, the opposite direction turns back and the
    // same direction queues a second change. Returns false if no change starts now, for example on a turn or
    // if the lane is too high. A forced change cannot be turned back.
    bool SwitchLanes(Direction direction, bool forced, float acceptableHeightDelta = 0);
    void ForceMoveToLane(Lane lane);
    void CancelSwitch();
    // Lets the next swipe turn back a forced change.
    void EndForcedChange() { m_doingForcedChange = false; }
    // Ends a change in the nearer lane, and drops a queued one.
    void StayInNearerLane();
    bool IsTargetLaneValid(Lane target, float acceptableHeightDelta) const;

    bool ChangingLanes() const { return m_isSwitchingLanes; }
    bool ChangingLanesComplete() const { return m_isSwitchComplete; } // true for one step only
    Direction ChangingLanesDirection() const { return m_lastSwitchDirection; }
    float ChangingLaneProgress() const { return m_isSwitchingLanes ? LaneChangingPattern().Progress() : 1; }
    float GetRailsLaneChangeDuration() const { return m_laneChangeRatioRails.GetDuration(); }

    // --- Current position ---

    const glm::vec3& Position() const { return m_position; }
    const glm::quat& Orientation() const { return m_orientation; }
    glm::vec3 Up() const { return m_orientation * glm::vec3(0, 1, 0); }
    glm::vec3 Forward() const { return m_orientation * glm::vec3(0, 0, 1); }
    glm::vec3 Right() const { return m_orientation * glm::vec3(1, 0, 0); }

    Track* GetCurrentTrack() const { return m_parentTrack.Get(); }
    Track::Type TrackType() const { return m_parentTrack->TrackType(); }
    TrackSegment* GetCurrentSegment() const { return ActiveTracker().Segment(); }
    Lane GetCurrentLane() const { return m_currentLane; }
    Lane GetTargetLane() const { return m_targetLane; }
    // The lane that the runner is above. During a change this is the target lane from half-way on, but the
    // current lane stays the same until the end.
    Lane GetNearerLane() const { return ChangingLaneProgress() > 0.5f ? m_targetLane : m_currentLane; }
    TrackPiece* GetCurrentPiece() const { return PieceIn(m_currentLane); }
    TrackPiece* GetTargetPiece() const { return PieceIn(m_targetLane); }
    // The fraction of the current spline that has been covered.
    float SplineProgress() const { return ActiveTracker().m_tracker.SplineRatio(); }

    const Trackers& ActiveTracker() const { return TrackerOf(m_currentLane); }
    const Trackers& TargetTracker() const { return TrackerOf(m_targetLane); }
    LightweightTransform getLaneTransform(Lane lane) const;
    glm::vec3 getLowestTrackerPosition() const;
    bool IsLaneValid(Lane lane) const { return TrackerOf(lane).Valid(); }
    bool IsTargetLaneCurrentPositionGap(Lane lane) const;

    // As of the last step. TrackValid: the runner is on a spline or above the lowest lane. LaneValid: the
    // current lane has a spline. isOverGap: the nearer lane has no ground here.
    bool TrackValid() const { return m_trackValid; }
    bool LaneValid() const { return m_laneValid; }
    bool isOverGap() const { return m_isOverGap; }

    float CurrentSpeed() const { return m_currentSpeed; }
    float CurrentModifiedSpeed() const { return m_currentModifiedSpeed; }
    // A flag for the owner; the runner itself does not read it.
    bool IncreaseSpeed() const { return m_increaseSpeed; }
    void SetIncreaseSpeed(bool increase) { m_increaseSpeed = increase; }
    void SetToMiddleLaneOnNextSegment(bool toMiddle) { m_toMiddleLaneOnNextSegment = toMiddle; }

private:
    const Trackers& TrackerOf(Lane lane) const { return m_splineTrackers[static_cast<std::size_t>(lane)]; }
    Trackers& TrackerOf(Lane lane) { return m_splineTrackers[static_cast<std::size_t>(lane)]; }
    Trackers& Active() { return TrackerOf(m_currentLane); }
    // The cursor that advances by the speed: the current lane's, unless only the target lane has a spline.
    Trackers& Leading() {
        return TrackerOf(!ActiveTracker().Valid() && TargetTracker().Valid() ? m_targetLane : m_currentLane);
    }
    TrackPiece* PieceIn(Lane lane) const;

    void PlaceOnSegment(TrackSegment& segment, Lane lane, const glm::vec3& position);
    void PlaceInLane(Lane lane);
    bool AdvanceAlongSpline(Trackers& leading, bool& end);
    void MoveOntoNextSegment();
    void AlignWith(const Trackers& leading, Trackers& tracker);
    void RejoinSpline(const Trackers& leading);
    void SetToMiddleLane();
    void UpdateTransform(float heightAboveTrack);
    void UpdateFlags();

    Ground GroundIn(const Trackers& lane, float heightAboveTrack) const;
    void MoveSideways(const glm::vec3& source, const glm::vec3& destination);
    void CompleteSwitch(const glm::vec3& destination);
    const CurveRunner& LaneChangingPattern() const {
        return m_isOnRailsPattern ? m_laneChangeRatioRails : m_laneChangeRatio;
    }
    CurveRunner& LaneChangingPattern() {
        return m_isOnRailsPattern ? m_laneChangeRatioRails : m_laneChangeRatio;
    }

    glm::vec3 m_position;
    glm::quat m_orientation{1, 0, 0, 0};
    Ref<Track> m_parentTrack;
    std::array<Trackers, TrackSegment::LanesPerSegment> m_splineTrackers;
    Lane m_currentLane = Lane::Middle;
    Lane m_targetLane = Lane::Middle;

    Ref<SpeedDescriptor> m_movementSpeedDescriptor;
    float m_currentSpeed = 0;
    float m_currentModifiedSpeed = 0;
    bool m_increaseSpeed = true;
    bool m_toMiddleLaneOnNextSegment = false;
    bool m_trackValid = false;
    bool m_laneValid = false;
    bool m_isOverGap = false;

    CurveRunner m_laneChangeRatio;
    CurveRunner m_laneChangeRatioRails;
    float m_laneChangeAcceptableHightLimit;
    float m_groundIntersectionTolerance;
    Direction m_lastSwitchDirection = Direction::Left;
    bool m_isOnRailsPattern = false;
    bool m_isSwitchingLanes = false;
    bool m_isSwitchComplete = false;
    bool m_repeatLaneSwitch = false;
    bool m_doingForcedChange = false;
};

} // namespace Zephrun
