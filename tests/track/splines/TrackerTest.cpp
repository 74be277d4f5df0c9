/*
 * Moves a Tracker along two splines that meet and checks its steps, its changes of spline and its
 * order relative to other trackers. A tracker starts from a SplinePosition, and each advance moves
 * it by speed times frame time; when it runs off its spline it goes on to the next one passed in
 * and returns true. The fixture sets the frame time once, so the tests advance trackers directly
 * without running more frames.
 */
#include "track/splines/Tracker.h"
#include "track/splines/LightWeightSpline.h"

#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;

// A bend, followed by a straight. Advancing at speed 1 moves 0.1 units.
class TrackerTest : public EngineTest {
protected:
    // Both splines exist by now, as members are initialised before the body runs. Their world
    // positions must be calculated before they are searched, and the single frame sets the 0.1
    // second step.
    TrackerTest() {
        for (LightWeightSpline* spline : {&m_bend, &m_straight}) spline->RecalulatePositions();
        m_engine.RunFrame(0.1);
    }
    static LightWeightSpline& Make(const std::string& attributes, const std::string& path) {
        return *InstantiateXml("<object " + attributes + "><LightWeightSpline Path='" + path + "'/></object>")
                    .Get<LightWeightSpline>();
    }
    static glm::vec3 PositionOf(const Tracker& tracker) {
        glm::vec3 position;
        glm::quat rotation;
        tracker.GetTransform(position, rotation);
        return position;
    }
    // Advances by 0.25 units per step.
    static int StepsToEnd(Tracker& tracker, BaseSpline* next) {
        // Starts at 1 because the call that reports the end is a step too. The tracker must be on
        // a spline, since without one the call returns false forever.
        int steps = 1;
        while (!tracker.AdvanceAlongSpline(2.5f, next)) ++steps;
        return steps;
    }

    LightWeightSpline& m_bend = Make("", "0 0 0, 0 0 10, 4 0 17 60, 10 0 20 90");
    // Begins where the bend ends, at (10, 0, 20), with the same heading. Its knots lie at x = 10,
    // 18 and 30 in the world.
    LightWeightSpline& m_straight = Make("position='10 0 20' rotation='0 90 0'", "0 0 0, 0 0 8, 0 0 20");
};

TEST_F(TrackerTest, MovesAtConstantSpeedOverKnotsAndSplines) {
    Tracker tracker(m_bend.FindAdjacentPointOnSpline({0, 0, 0}, {0, 0, 1}));
    glm::vec3 last = PositionOf(tracker);
    int ends = 0;
    for (int i = 0; i < 150; ++i) {
        // Adds one for each call that reports an end; the straight is long enough that only the
        // bend's end is reached.
        ends += tracker.AdvanceAlongSpline(2.5f, &m_straight);
        const glm::vec3 position = PositionOf(tracker);
        EXPECT_NEAR(glm::distance(position, last), 0.25f, 0.005f) << "step " << i;
        last = position;
    }
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(tracker.GetSpline(), &m_straight);
    // 150 steps cover 37.5 units. What the bend does not use up is the distance along the
    // straight, so nothing may be lost at the joint.
    EXPECT_NEAR(last.x, 10 + 150 * 0.25f - m_bend.TotalLength(), 0.01f);
    EXPECT_NEAR(tracker.SplineRatio(), (last.x - 10) / 20, 0.001f);
}

TEST_F(TrackerTest, ReversesOntoTheEndOfThePreviousSpline) {
    Tracker tracker(m_straight.FindNearestPointOnSpline({12, 0, 20}));
    tracker.SetIsReverse(true);
    StepsToEnd(tracker, &m_bend);
    EXPECT_EQ(tracker.GetSpline(), &m_bend);
    // The bend has four knots, so index 2 is its last stretch: in reverse the tracker enters from
    // the far end.
    EXPECT_EQ(tracker.KnotIndex(), 2);
    EXPECT_TRUE(tracker.IsReverse());
    // The step that crosses the joint may carry on by up to its full 0.25 units.
    EXPECT_LT(glm::distance(PositionOf(tracker), {10, 0, 20}), 0.26f);
    // Without a next spline the tracker stops at the very start of the bend.
    StepsToEnd(tracker, nullptr);
    EXPECT_LT(glm::distance(PositionOf(tracker), {0, 0, 0}), 0.01f);
}

TEST_F(TrackerTest, IsAtTheEndWhenResetToTheLastKnot) {
    const BaseSpline::SplinePosition end = m_straight.FindAdjacentPointOnSpline({30, 0, 25}, {1, 0, 0});
    EXPECT_EQ(end.m_knotIndex, 2);
    Tracker tracker(m_bend.FindNearestPointOnSpline({0, 0, 5}));
    // Resetting also replaces the spline, so the tracker leaves the bend for the end of the
    // straight.
    tracker.Reset(end);
    EXPECT_LT(glm::distance(PositionOf(tracker), {30, 0, 20}), 0.001f);
    EXPECT_TRUE(tracker.AdvanceAlongSpline(2.5f, nullptr));
}

TEST_F(TrackerTest, JumpsFromKnotToKnot) {
    Tracker tracker(m_straight.FindNearestPointOnSpline({12, 0, 20}));
    EXPECT_FALSE(tracker.AdvanceToNextKnot(&m_bend));
    EXPECT_LT(glm::distance(tracker.GetSplinePosition().m_position, {18, 0, 20}), 0.001f);
    // The second knot is 8 of 20 units along, which is 0.4.
    EXPECT_NEAR(tracker.SplineRatio(), 0.4f, 0.001f);
    // This jump reaches the last knot and is not yet an end. The following one leaves the spline,
    // returns true and lands on the first knot of the bend.
    EXPECT_FALSE(tracker.AdvanceToNextKnot(nullptr));
    EXPECT_EQ(tracker.GetSpline(), &m_straight);
    EXPECT_TRUE(tracker.AdvanceToNextKnot(&m_bend));
    EXPECT_LT(glm::distance(PositionOf(tracker), {0, 0, 0}), 0.001f);
}

TEST_F(TrackerTest, ComparesPositionsInTheDirectionOfTravel) {
    const Tracker behind(m_bend.FindNearestPointOnSpline({0, 0, 5}));
    const Tracker ahead(m_bend.FindNearestPointOnSpline({9, 0, 20}));
    Tracker back = behind;
    back.SetIsReverse(true);
    EXPECT_TRUE(Tracker::IsInFront(ahead, behind));
    EXPECT_FALSE(Tracker::IsInFront(behind, ahead));
    EXPECT_FALSE(Tracker::IsInFront(behind, behind));
    // The first tracker's direction decides: travelling backwards, the one at z = 5 is ahead of
    // the one near the bend's end.
    EXPECT_TRUE(Tracker::IsInFront(back, ahead));
}

// A tracker without a spline does not step onto the next one either.
TEST_F(TrackerTest, DoesNotAdvanceWithoutASpline) { EXPECT_FALSE(Tracker().AdvanceAlongSpline(10, &m_bend)); }

} // namespace
