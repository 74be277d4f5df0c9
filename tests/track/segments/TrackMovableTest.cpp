/*
 * Tests placeables that travel along the track by themselves: when they start, how they pass from
 * segment to segment, and how they stop and resume. LayCrab builds the road around one such
 * object, StartRun brings the runner whose approach sets it off, and RunFrames moves both. The
 * last test does the same with a mine in a whole run.
 */
#include "tests/track/TrackWorld.h"

#include "platform/physics/Physics.h"
#include "tests/RunTest.h"
#include "track/segments/TrackMovable.h"

namespace {

using namespace Zephrun;

// Equal lowest and highest speeds make the curve irrelevant: the object moves 12 units per second,
// or 0.2 in a frame of 1/60 second.
constexpr const char* ladder = "<SpeedDescriptor><m_speeds><item m_ProgressCurve='0 0, 1 1' m_minSpeed='12' "
                               "m_MaxSpeed='12' m_Duration='1'/></m_speeds></SpeedDescriptor>";

class TrackMovableTest : public TrackWorld {
protected:
    // Lays a crab at z = 55 that starts moving when the runner is 30 units away.
    TrackObject& LayCrab(const std::string& speed, const std::string& kind = "Crab") {
        // The plain segment in front fills 0 to 30, so an object 25 units into the next one stands
        // at 55. The four laid afterwards give it road to run on.
        LayPlain();
        TrackSegment& segment = Lay("<segment><object position='0 0 25'>"
                                    "<TrackObject m_lane='Any'/><Enemy m_kind='" +
                                    kind +
                                    "'/>"
                                    "<TrackMovable m_activationDistance='30'/>" +
                                    speed + "</object></segment>");
        LayPlain(4);
        return *segment.TrackObjects()[0];
    }
    static float Z(const Component& component) { return component.Owner().Position().z; }
};

TEST_F(TrackMovableTest, RunsAlongTheTrackOnceTheRunnerIsNear) {
    TrackObject& crab = LayCrab(ladder);
    TrackSegment& home = *MainTrack().Segments()[1];
    const Character& character = StartRun();
    while (Z(character) < 24) RunFrames(1);
    // The runner comes within 30 units at 55 - 30 = 25, so the crab still stands at 24 and has
    // moved at 27.
    EXPECT_EQ(Z(crab), 55);
    while (Z(character) < 27) RunFrames(1);
    EXPECT_GT(Z(crab), 55.5f);
    EXPECT_LT(Z(crab), 58);

    // The crab is handed to the segment that it enters, so it survives the despawn of the one that it left.
    RunFrames(60);
    EXPECT_GT(Z(crab), 65);
    EXPECT_TRUE(home.TrackObjects().empty());
    EXPECT_EQ(crab.Owner().Parent(), &MainTrack().Segments()[2]->Owner());
    // After the first call the segment the crab came from has index 0, so the second call removes
    // that one.
    MainTrack().DespawnSegmentAtIndex(0);
    MainTrack().DespawnSegmentAtIndex(0);
    EXPECT_TRUE(crab.Owner().IsActiveInHierarchy());

    const glm::mat4 back = glm::translate(glm::mat4(1), glm::vec3(0, 0, -60));
    MainTrack().Owner().SetPosition({0, 0, -60});
    for (const auto& segment : MainTrack().Segments()) segment->GenerateEndPoints();
    const float before = Z(crab);
    // The track was moved by hand, so the event has to tell the movable to shift the path it
    // follows. Otherwise the next frame would move the crab by far more than 0.2.
    PQEventDispatch::GenerateEvent(EventNames::ResetToOrigin, back);
    RunFrames(1);
    EXPECT_NEAR(Z(crab), before + 0.2f, 0.1f);
}

TEST_F(TrackMovableTest, MovesThroughItsBodyIfItHasOne) {
    const TrackObject& grub = LayCrab(ladder, "Rollgrub");
    Body& body = *grub.Get<Body>();
    // With interpolation the object trails behind its body. That lag is what shows below that the
    // body was moved and not the object directly.
    body.SetIsInterpolated(true);
    StartRun();
    RunFrames(150);
    EXPECT_GT(Z(grub), 56);
    EXPECT_LT(Z(grub), body.Position().z) << "a teleport would not be interpolated";
}

TEST_F(TrackMovableTest, DoesNotMoveWithoutASpeedLadderOrWhenStopped) {
    const TrackObject& still = LayCrab("");
    const TrackObject& crab = LayCrab(ladder);
    StartRun();
    crab.Get<TrackMovable>()->Initialize(Lane::Any);
    crab.Get<TrackMovable>()->ForceActivate();
    RunFrames(30);
    EXPECT_EQ(Z(still), 55);
    // The second crab lies behind the six segments of the first call, at 180 + 55 = 235.
    // ForceActivate starts it although the runner is far away.
    EXPECT_GT(Z(crab), 236);
    crab.Get<TrackMovable>()->ForceStop();
    const float stopped = Z(crab);
    RunFrames(30);
    EXPECT_EQ(Z(crab), stopped);
    crab.Get<TrackMovable>()->Reset();
    RunFrames(30);
    EXPECT_GT(Z(crab), stopped + 1);
}

// An obstacle has no animation to wait for.
TEST_F(RunTest, AMineMovesTowardsTheRunnerWhileItsNeighbourStays) {
    StartOn(R"(<segment name="Plain-01"/><segment name="Mines-02">
        <use template="track/mine_moving" m_lane="Left" Distance="20"/>
        <obstacle m_type="Mine" m_lane="Right" Distance="20"/></segment>)");
    // The road begins with number 2, so index 3 is the second segment given above. Its mines stand
    // at 30 + 20 = 50 from RoadStart.
    const std::vector<Ref<TrackObstacle>> mines = Runner().CurrentTrack()->Segments()[3]->TrackObstacles();
    const auto distance = [&](std::size_t mine) { return mines[mine]->Owner().Position().z - RoadStart; };
    RunTo(4);
    EXPECT_NEAR(distance(0), 50, 0.01f);
    RunTo(38);
    Photograph("build/mine_moving.png");
    // The mine has come 4 * 33 / 14, or about 9.4 units, closer and is expected near 40.6.
    EXPECT_NEAR(distance(0), 50 - 4 * 33 / 14.0f, 2);
    EXPECT_NEAR(distance(1), 50, 0.01f);
}

} // namespace
