/*
 * Sends objects along a spline through the static Pool and checks where they are and when they are
 * told of their arrival. Pool::Add takes an object, a spline and a curve, running frames moves the
 * object, and SplinePoolTraversalFinished is called on its component at the end. Traversals share
 * one pool, so starting or removing one must not disturb the others.
 */
#include "track/splines/Pool.h"

#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/splines/Spline.h"

namespace {

using namespace Zephrun;

class PoolPassenger : public Component {
    REFLECTED
public:
    void SplinePoolTraversalFinished() {
        ++Arrivals;
        // The callback is taken out of the field before it runs, so it fires at most once even if
        // another arrival follows.
        if (OnArrival) std::exchange(OnArrival, {})();
    }
    int Arrivals = 0;
    std::function<void()> OnArrival;
};

// Registers the method by name; the tests never call it themselves and rely on the pool's message
// to reach it.
DESCRIBE(PoolPassenger, Component, SplinePoolTraversalFinished)

class SplinePool : public EngineTest {
protected:
    // The curve gives the share of the path covered at each second. The default covers all of it
    // in one second, which is 60 frames.
    PoolPassenger& Start(const Curve& curve = Curve::Line(0, 0, 1, 1)) {
        PoolPassenger& passenger = Object::Make("passenger").Add<PoolPassenger>();
        Pool::Add(passenger.Owner(), m_spline, curve);
        return passenger;
    }

    // The control points lie a third of the way in from each end, so the curve adds no speeding up
    // or slowing down of its own.
    Spline& m_spline = *InstantiateXml(R"xml(
        <object name="path">
          <Spline m_knots="first, second"/>
          <object name="first"><Knot m_length="24" m_controlPointNext="0 0 8"/></object>
          <object name="second" position="0 0 24"><Knot m_controlPointPrev="0 0 -8"/></object>
        </object>)xml")
                            .Get<Spline>();
};

TEST_F(SplinePool, MovesAnObjectByItsCurveAndReportsTheArrivalOnce) {
    PoolPassenger& steady = Start();
    // This curve reaches the end of the path after a quarter of a second and keeps rising to 4.
    // The object waits at z = 24 until the curve's last key at one second.
    PoolPassenger& early = Start(Curve::Line(0, 0, 1, 4));
    RunFrames(30);
    EXPECT_NEAR(steady.Owner().Position().z, 12, 0.5f);
    EXPECT_EQ(early.Owner().Position().z, 24);
    EXPECT_EQ(early.Arrivals, 0) << "the curve's last key ends a traversal";
    RunFrames(60);
    EXPECT_EQ(steady.Owner().Position().z, 24);
    EXPECT_EQ(steady.Arrivals, 1);
    EXPECT_EQ(early.Arrivals, 1);
}

TEST_F(SplinePool, RemoveStopsOnlyThatObjectAndSendsNothing) {
    PoolPassenger& stopped = Start();
    PoolPassenger& other = Start();
    RunFrames(30);
    Pool::Remove(stopped.Owner());
    // The path's own object is not travelling, so removing it must change nothing for the others.
    Pool::Remove(m_spline.Owner());
    RunFrames(60);
    EXPECT_NEAR(stopped.Owner().Position().z, 12, 0.5f);
    EXPECT_EQ(stopped.Arrivals, 0);
    EXPECT_EQ(other.Arrivals, 1);
}

TEST_F(SplinePool, GrowsBeyondTenTraversalsEvenDuringAMessage) {
    std::vector<PoolPassenger*> passengers{&Start()};
    // The first arrival starts 25 more traversals while the pool is still sending its message, so
    // the pool has to bear growing at that moment. 130 frames cover two traversals of 60, one
    // after the other.
    passengers[0]->OnArrival = [&] {
        for (int i = 0; i < 25; ++i) passengers.push_back(&Start());
    };
    RunFrames(130);
    ASSERT_EQ(passengers.size(), 26u);
    for (const PoolPassenger* passenger : passengers) EXPECT_EQ(passenger->Arrivals, 1);
}

} // namespace
