/*
 * Steps a TrackRunner directly over short laid tracks and compares its position, lanes and segment
 * with values worked out by hand. A test lays its segments, puts a runner on them with Run and
 * moves it with Steps or Update; an empty track is used only where it is the case under test.
 * Segments are 30 long and lanes 1.6 apart, so a step covers 14 / 60, about 0.233, and a lane
 * change 1.6 / 12, about 0.133 sideways. Most tolerances and step counts follow from these
 * numbers.
 */
#include "tests/track/TrackWorld.h"

namespace {

using namespace Zephrun;

using Direction = TrackRunner::Direction;

// The tests step the runner manually at 60 Hz. Its speed is 14, and a lane change takes 0.2 seconds.
class TrackRunnerTest : public TrackWorld {
protected:
    static TrackRunner Run(Lane lane = Lane::Middle, const glm::vec3& from = glm::vec3(0)) {
        // Rises evenly from 0 to 1 in 0.2 seconds, which makes a lane change 12 equal steps.
        const Curve line = Curve::Line(0, 0, 0.2f, 1);
        return TrackRunner(MainTrack(), lane, from, TrackResourcesManager::Instance()->GetSpeedDescriptor(),
                           line, line);
    }
    // A negative multiplier runs backwards, and 0 updates the runner on the spot.
    static void Steps(TrackRunner& runner, int count, float speedMultiplier = 1) {
        for (int i = 0; i < count; ++i) runner.Update(speedMultiplier);
    }
    // Returns "Left to Middle" during a lane change, otherwise the current lane.
    static std::string LanesOf(const TrackRunner& runner) {
        const std::string current(EnumName(runner.GetCurrentLane()));
        return runner.ChangingLanes() ? current + " to " + std::string(EnumName(runner.GetTargetLane()))
                                      : current;
    }
};

TEST_F(TrackRunnerTest, KeepsAllLaneCursorsLevel) {
    LayPlain(4);
    TrackRunner runner = Run(Lane::Any);
    EXPECT_EQ(runner.GetCurrentLane(), Lane::Middle);
    // 300 steps are 5 seconds, so 5 * 14 = 70, which lies in the third segment from 60 to 90. The
    // 150 steps back later take off 35.
    Steps(runner, 300);
    EXPECT_NEAR(runner.Position().z, 70, 0.05f);
    EXPECT_EQ(runner.GetCurrentSegment(), MainTrack().Segments()[2].Get());
    // The lanes the runner is not in must advance with it, or a change would begin at the wrong
    // distance.
    for (const Lane lane : {Lane::Left, Lane::Right}) {
        const glm::vec3 position = runner.getLaneTransform(lane).m_location;
        EXPECT_NEAR(position.x, lane == Lane::Left ? -1.6f : 1.6f, 0.001f);
        EXPECT_NEAR(position.z, runner.Position().z, 0.02f);
    }
    Steps(runner, 150, -1);
    EXPECT_NEAR(runner.Position().z, 35, 0.05f);
}

TEST_F(TrackRunnerTest, KeepsItsPaceAndProgressThroughBoundariesLaneChangesAndRepositioning) {
    LayPlain(2);
    Lay("<segment Lanes='Gap, Gap, Straight'/>");
    LayPlain(2);
    TrackRunner runner = Run();
    // 290 steps of about 0.443 cover some 129 of the 150 laid, across the segment with gaps and
    // back again.
    for (const float multiplier : {1.9f, -1.9f}) {
        for (int step = 0; step < 290; ++step) {
            // The multiples of 23 are even and odd in turn, so the requests alternate between
            // right and left.
            if (step % 23 == 0) runner.SwitchLanes(step % 2 ? Direction::Left : Direction::Right, false);
            // Steps 40, 86 and so on lie between two changes, as each of those is over after 12
            // steps.
            if (step % 46 == 40) runner.RecalculatePosition(runner.Position());
            const float before = runner.Position().z;
            runner.Update(multiplier);
            const float z = runner.Position().z;
            ASSERT_NEAR(z - before, multiplier * 14 / 60, 0.025f) << "at " << z;
            const float start = runner.GetCurrentSegment()->Owner().Position().z;
            // Progress is the share of the 30 long segment: 0.5 at 45, in the middle of the
            // second.
            ASSERT_NEAR(runner.SplineProgress(), (z - start) / 30, 0.001f) << "at " << z;
        }
    }
}

TEST_F(TrackRunnerTest, ChangesLanes) {
    LayPlain(4);
    TrackRunner runner = Run(Lane::Left);
    EXPECT_FALSE(runner.SwitchLanes(Direction::Left, false));
    EXPECT_TRUE(runner.SwitchLanes(Direction::Right, false));
    EXPECT_EQ(LanesOf(runner), "Left to Middle");
    // Half of the 12 steps, so half of the way from -1.6 to 0.
    Steps(runner, 6);
    EXPECT_NEAR(runner.Position().x, -0.8f, 0.01f);
    EXPECT_NEAR(runner.ChangingLaneProgress(), 0.5f, 0.01f);

    // Turning back starts from the current position.
    EXPECT_TRUE(runner.SwitchLanes(Direction::Left, false));
    EXPECT_EQ(LanesOf(runner), "Middle to Left");
    Steps(runner, 1);
    // One step back from -0.8: -0.8 - 0.133 = -0.933.
    EXPECT_NEAR(runner.Position().x, -0.93f, 0.01f);
    // The half change needs six steps in all; this makes seven, which leaves room for rounding.
    Steps(runner, 6);
    EXPECT_EQ(LanesOf(runner), "Left");
    EXPECT_EQ(runner.ChangingLaneProgress(), 1);

    // A second request in the same direction starts as soon as the first change ends.
    runner.SwitchLanes(Direction::Right, false);
    Steps(runner, 3);
    // False means that no change starts now, not that the request is lost: it is kept until the
    // current change ends.
    EXPECT_FALSE(runner.SwitchLanes(Direction::Right, false));
    while (!runner.ChangingLanesComplete()) Steps(runner, 1);
    // The kept request takes effect in the very step that completes the first change, so the
    // runner is already on its way again.
    EXPECT_EQ(LanesOf(runner), "Middle to Right");
    runner.CancelSwitch();
    EXPECT_EQ(LanesOf(runner), "Right to Middle");
    // Two steps more than a full change, so the runner stands exactly in the lane.
    Steps(runner, 14);
    EXPECT_EQ(LanesOf(runner), "Middle");
    EXPECT_EQ(runner.Position().x, 0);

    // A forced change cannot be turned back.
    runner.ForceMoveToLane(Lane::Right);
    Steps(runner, 3);
    EXPECT_FALSE(runner.SwitchLanes(Direction::Left, false));
    EXPECT_EQ(LanesOf(runner), "Middle to Right");
}

TEST_F(TrackRunnerTest, AForcedChangeReachesItsLaneDuringAnyOtherChange) {
    LayPlain(4);
    using enum Lane;
    // The four possible changes between neighbouring lanes, each interrupted after a third of the
    // way.
    for (const auto& [from, to] :
         {std::pair{Left, Middle}, {Middle, Left}, {Middle, Right}, {Right, Middle}}) {
        for (const Lane forced : {Left, Middle, Right}) {
            TrackRunner runner = Run(from);
            // Relies on the lanes being numbered from left to right.
            runner.SwitchLanes(to > from ? Direction::Right : Direction::Left, false);
            Steps(runner, 4);
            runner.ForceMoveToLane(forced);
            // Enough for two full changes of 12 steps.
            for (int step = 0; step < 30; ++step) {
                const float before = runner.Position().x;
                Steps(runner, 1);
                // Just above the 0.133 of a regular step, so anything faster than a normal change
                // fails.
                ASSERT_NEAR(runner.Position().x, before, 0.14f); // without a jump
            }
            EXPECT_EQ(runner.GetCurrentLane(), forced) << EnumName(from) << " to " << EnumName(to);
        }
    }
}

TEST_F(TrackRunnerTest, ChangesLanesAndTurnsBackWithoutAJump) {
    constexpr auto slope = "<segment Lanes='Straight, Up, Straight'/>";
    constexpr auto startOfRails = "<segment name='A-'/><segment name='B-' m_type='Rail'/>";
    constexpr auto endOfRails = "<segment name='A-' m_type='Rail'/><segment name='B-'/>";
    constexpr auto singleLane = "<segment name='A-' Lanes='None, Straight, None'/><segment name='B-'/>";
    for (const auto& [road, from] :
         {std::pair(slope, 15.0f), {startOfRails, -0.5f}, {endOfRails, -0.5f}, {singleLane, -0.5f}}) {
        // Read from the newly laid segment, since each road is added behind the earlier ones. With
        // -0.5 the runner starts just before that segment and enters it in the third step, in the
        // middle of the change.
        const float start = Lay(road).Owner().Position().z + from;
        // 4 turns back within the change of 12 steps, 20 asks for a new change after it.
        for (const int stepsUntilTurn : {4, 20}) {
            TrackRunner runner = Run(Lane::Middle, {0, 0, start});
            runner.SwitchLanes(Direction::Left, false);
            for (int step = 0; step < 40; ++step) {
                if (step == stepsUntilTurn) runner.SwitchLanes(Direction::Right, false);
                const glm::vec3 before = runner.Position();
                Steps(runner, 1);
                ASSERT_NEAR(runner.Position().z - before.z, 14.0f / 60, 0.025f) << road << step;
                ASSERT_NEAR(runner.Position().x, before.x, 0.14f) << road << step;
            }
        }
    }
}

// As where a rail or a tether ends.
TEST_F(TrackRunnerTest, ChangesLanesAtOnceAfterARepositioningInTheMiddleOfAChange) {
    LayPlain(4);
    for (const Direction direction : {Direction::Left, Direction::Right}) {
        TrackRunner runner = Run();
        runner.SwitchLanes(Direction::Right, false);
        Steps(runner, 4);
        // Gives up the change after a third of the way and keeps the lane it started from. Nothing
        // of it may remain, or the next request would be taken for a turn back or made to wait.
        runner.RecalculatePosition(runner.Position());
        EXPECT_EQ(LanesOf(runner), "Middle");
        runner.SwitchLanes(direction, false);
        Steps(runner, 14);
        EXPECT_EQ(LanesOf(runner), direction == Direction::Left ? "Left" : "Right");
    }
}

TEST_F(TrackRunnerTest, TurnsBackFromAWallThatBeginsDuringTheChange) {
    LayPlain();
    Lay("<segment Lanes='Straight 2, Straight, Straight'/>");
    struct Case {
        Lane From, To, End;
        float BodyHeight, Highest;
    };
    using enum Lane;
    // A body at height 0 must turn back from the wall, one at 3.1 is high enough to get onto it,
    // and leaving the lane in which the wall begins is not hindered.
    for (const auto& [from, to, end, bodyHeight, highest] :
         {Case{Middle, Left, Middle, 0, 0}, {Middle, Left, Left, 3.1f, 4}, {Left, Middle, Middle, 0, 0}}) {
        TrackRunner runner = Run(from);
        // The wall begins at 30, so the fifth step reaches it, well within the change. The runner
        // keeps its lane here, although x is 0 even for the one on the left.
        runner.RecalculatePosition({0, 0, 29});
        runner.SwitchLanes(to > from ? Direction::Right : Direction::Left, false);
        float reached = 0;
        for (int step = 0; step < 20; ++step) {
            runner.Update(1, bodyHeight);
            reached = std::max(reached, runner.Position().y);
        }
        EXPECT_EQ(LanesOf(runner), EnumName(end));
        EXPECT_FLOAT_EQ(reached, highest);
    }
}

TEST_F(TrackRunnerTest, RejectsAChangeToATurnOrAHigherLane) {
    Lay("<segment Lanes='TurnLeft, Straight, Straight 2'/>");
    TrackRunner runner = Run();
    EXPECT_FALSE(runner.SwitchLanes(Direction::Left, false));
    EXPECT_FALSE(runner.SwitchLanes(Direction::Right, false));
    // The same request succeeds once the body is given the height of the lane, 4.
    EXPECT_TRUE(runner.SwitchLanes(Direction::Right, false, 4));
    runner = Run(Lane::Right, {0, 4, 0});
    EXPECT_TRUE(runner.SwitchLanes(Direction::Left, false)); // a lower lane is always allowed
}

TEST_F(TrackRunnerTest, CompletesALaneChangeAtASegmentBoundary) {
    LayPlain(2);
    // A change that lasts a single step.
    const Curve line = Curve::Line(0, 0, 1.0f / 60, 1);
    TrackRunner runner(MainTrack(), Lane::Middle, glm::vec3(0),
                       TrackResourcesManager::Instance()->GetSpeedDescriptor(), line, line);
    runner.RecalculatePosition({0, 0, 29.99f});
    runner.SwitchLanes(Direction::Right, false);
    // Moves by 0.38 * 14 / 60, about 0.089, from 29.99 to 30.08. The lane change and the segment
    // thus end in the same step, and neither may swallow the other's movement.
    Steps(runner, 1, 0.38f);
    EXPECT_TRUE(runner.ChangingLanesComplete());
    EXPECT_LT(glm::distance(runner.Position(), {1.6f, 0, 29.99f + 0.38f * 14 / 60}), 0.02f);
}

TEST_F(TrackRunnerTest, RunsStraightWhereALaneHasNoSpline) {
    LayPlain();
    Lay("<segment Lanes='None, Straight, Straight'/>");
    LayPlain();
    TrackRunner runner = Run(Lane::Left);
    // The integer division gives 192 steps, or 44.8, in the middle of the segment without a left
    // lane. The 85 steps later add 19.8, which leads into the next one.
    Steps(runner, 60 * 45 / 14);
    EXPECT_NEAR(runner.Position().z, 45, 1);
    EXPECT_FALSE(runner.LaneValid());
    EXPECT_EQ(runner.GetCurrentSegment(), MainTrack().Segments()[1].Get());
    Steps(runner, 60 * 20 / 14);
    EXPECT_TRUE(runner.LaneValid());
    EXPECT_NEAR(runner.Position().z, 65, 1);
}

TEST_F(TrackRunnerTest, KeepsRunningPastTheEndOfTheTrack) {
    LayPlain(2);
    TrackRunner runner = Run();
    Steps(runner, 60 * 80 / 14);
    EXPECT_NEAR(runner.Position().z, 80, 1);
    // The track ends at 60, so there is no segment here, yet the runner has kept its pace.
    EXPECT_EQ(runner.GetCurrentSegment(), nullptr);
    // Back on the track, the runner must find its place again.
    runner.RecalculatePosition({0, 0, 40});
    EXPECT_TRUE(runner.ActiveTracker().Valid());
}

TEST_F(TrackRunnerTest, DetectsGapsAndSkipsToTheirEnd) {
    Lay("<segment Lanes='Straight, Gap, Gap'/>");
    TrackRunner runner = Run();
    while (runner.Position().z < 11.5f) Steps(runner, 1);
    // The gap begins at 12. A step of 0.233 past 11.5 still ends before it.
    EXPECT_FALSE(runner.isOverGap());
    while (runner.Position().z < 12.5f) Steps(runner, 1);
    EXPECT_TRUE(runner.isOverGap());
    EXPECT_TRUE(runner.IsTargetLaneCurrentPositionGap(Lane::Right));
    EXPECT_FALSE(runner.IsTargetLaneCurrentPositionGap(Lane::Left));
    runner.AdvanceCurrentLaneToNearestNonGap(runner.Position());
    EXPECT_NEAR(runner.Position().z, 18, 0.1f);
    // Updates without moving, so the check below concerns the very end of the gap.
    Steps(runner, 1, 0);
    EXPECT_FALSE(runner.isOverGap());
}

TEST_F(TrackRunnerTest, IgnoresATrackWithoutSegments) {
    Track& rails = *Builder().GetTrack(Track::Type::Rails);
    TrackRunner waiting(rails, Lane::Left, {1, 2, 3}, nullptr);
    // Without segments there is nothing to follow, so the runner must stay exactly where it was
    // put.
    Steps(waiting, 3);
    EXPECT_EQ(waiting.Position(), glm::vec3(1, 2, 3));

    LayPlain(2);
    TrackRunner runner = Run(Lane::Right);
    // A move to the empty track is refused as a whole: track and lane both stay as they were.
    runner.RecalculatePosition(rails, {0, 0, 40}, Lane::Any);
    EXPECT_EQ(runner.GetCurrentTrack(), &MainTrack());
    EXPECT_EQ(runner.GetCurrentLane(), Lane::Right);
}

TEST_F(TrackRunnerTest, MovesToTheMiddleLaneAtTheNextSegmentOnRequest) {
    LayPlain(3);
    TrackRunner runner = Run(Lane::Left);
    runner.SetToMiddleLaneOnNextSegment(true);
    // 60 steps lead to 14, still in the first segment, so the request must wait. The next 90 lead
    // to 35, past the boundary at 30.
    Steps(runner, 60);
    EXPECT_EQ(runner.GetCurrentLane(), Lane::Left);
    Steps(runner, 90);
    EXPECT_EQ(runner.GetCurrentLane(), Lane::Middle);
    EXPECT_NEAR(runner.Position().x, 0, 0.001f);
    EXPECT_NEAR(runner.Position().z, 35, 1);
}

} // namespace
