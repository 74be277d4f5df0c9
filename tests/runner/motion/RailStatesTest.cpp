/*
 * Runs a character along rails on the ground and along high rails that a spring leads up to, and
 * compares the recorded states, heights and distances with what each stretch should produce. The
 * two Start helpers lay the road, run to a known distance and begin the recording, so the expected
 * state lists start from there. Tests call Record again where only a later part matters. The
 * parameterised suites reuse the same helpers for several swipes, landing roads and frame rates.
 */
#include "platform/maths/Rotations.h"
#include "platform/objects/Time.h"
#include "platform/world/Camera.h"
#include "presentation/camera/CameraStateMachine.h"
#include "tests/SoundLog.h"
#include "tests/runner/motion/MovementTest.h"

namespace {

using namespace Zephrun;

class RailStates : public MovementTest {
protected:
    using Lane = TrackPiece::Lane;
    static constexpr float RailHeight = 29;
    // The high rails begin here, 22.5 after the spring.
    static constexpr float RailsStart = 34.5f;

    // Returns when the runner grinds on rails that reach from 0 to 60.
    void StartOnGroundRails() {
        StartOn(
            R"(<segment name="A-1" m_type="Rail"/><segment name="A-2" m_type="Rail"/><segment name="A-3"/>)");
        RunTo(2);
        ASSERT_EQ(Movement().CurrentState(), RailGrinding);
        Record();
    }
    // Returns just before the spring. The high rails have three segments; `second` has the middle one's
    // lanes and `content` its objects.
    void StartBelowHighRails(const std::string& second = "Straight 2, Straight 2, Straight 2",
                             const std::string& content = "") {
        // Used for the first and the third segment, so that only the middle one differs between
        // tests.
        const std::string full =
            R"(<segment name="A-1" m_type="Rail" Lanes="Straight 2, Straight 2, Straight 2"/>)";
        ReplaceData("Track/Rails.xml",
                    R"(<object><section name="High" m_type="Rails" m_difficultyMax="10">)" + full +
                        R"(<segment name="A-2" m_type="Rail" Lanes=")" + second + "\">" + content +
                        "</segment>" + full + "</section></object>");
        std::string road = R"(<segment name="Spring-1">
            <use template="track/rails_spring" m_lane="Middle" Distance="12" m_numSegmentsToSpawn="3"/></segment>)";
        // Segment i covers 30 * i to 30 * (i + 1), so 4 and 5 are the stretch from 120 to 180. The
        // high rails end at 34.5 + 3 * 30 = 124.5. A test must set m_landingRoad before this loop
        // reads it.
        for (int i = 1; i < 13; ++i) road += i == 4 || i == 5 ? m_landingRoad : PlainRoad;
        StartOn(road, 20);
        RunTo(8);
        Record();
    }
    static int64_t TouchdownScore() {
        return Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::Touchdown);
    }
    static Lane CurrentLane() { return *Runner().CurrentLane(); }
    static Track::Type CurrentTrack() { return Runner().CurrentTrack()->TrackType(); }

    // The two segments from 120 to 180. The high rails end above the first.
    std::string_view m_landingRoad = PlainRoad;
};

// Neither downward swipe may leave a trace in the states: the first comes while grinding, the
// second 0.2 seconds into the jump.
TEST_F(RailStates, ARunnerGrindsAlongRailsAndCanJumpButNotRollOrSlamThere) {
    StartOnGroundRails();
    Swipe(Direction::Down);
    RunTo(10);
    Swipe(Direction::Up);
    RunFor(0.2);
    Swipe(Direction::Down);
    RunTo(59);
    // Created after the jump has landed, so that the log covers just the step from rail to road at
    // 60, which must not sound like a landing.
    SoundLog sounds;
    RunTo(65);
    EXPECT_EQ(m_states, (States{RailGrinding, Jumping, RailGrinding, Running}));
    EXPECT_EQ(sounds.Take("sounds/run/land"), SoundLog::Names{});
    // The whole 60 of rail is expected, the jumped part included.
    EXPECT_NEAR(GetStat(Stat::RailGrindDistanceGround_Run), 60, 2);
}

TEST_F(RailStates, ALaneChangeIsAHopAndTheLastSwipeDuringItStartsTheNext) {
    EditData("scenes/s_game.xml", "0.3 1 2.5", "0.8 1 2.5"); // long enough for two swipes
    StartOnGroundRails();
    Swipe(Direction::Left);
    Swipe(Direction::Left);
    Swipe(Direction::Right);
    // The first swipe's hop is still under way, and the later ones have not redirected it.
    EXPECT_EQ(Runner().TrackRunner()->GetTargetLane(), Lane::Left);
    // No frame between the two hops ends in RailGrinding, or this would stop in the left lane.
    // That is also why the pair leaves a single RailGrindingLaneChanging in the list.
    RunUntilState(RailGrinding);
    EXPECT_EQ(CurrentLane(), Lane::Middle);
    // The left lane was reached in full, so the waiting swipe did not cut the first hop short.
    EXPECT_NEAR(std::ranges::min(m_path, {}, &glm::vec3::x).x, -TrackPiece::Width, 0.05f);
    EXPECT_NEAR(Highest(), 0.6f, 0.05f);

    // There is no rail beyond the outer one.
    Swipe(Direction::Right);
    Swipe(Direction::Right);
    RunUntilState(RailGrinding);
    EXPECT_EQ(CurrentLane(), Lane::Right);
    EXPECT_EQ(m_states, (States{RailGrinding, RailGrindingLaneChanging, RailGrinding,
                                RailGrindingLaneChanging, RailGrinding}));
}

TEST_F(RailStates, TheSecondOfTwoSwipesBeforeTheRailsIsAHop) {
    StartOn(R"(<segment name="A-1" m_type="Rail"/><segment name="A-2" m_type="Rail"/><segment name="A-3"/>)");
    float rails = 0;
    // The first change ends up to three steps after the rails' start, or in the middle of the first rail.
    for (const float swipe : {-3.7f, -3.4f, -3.1f, -2.8f, -0.5f}) {
        // In the first round rails is 0, so these distances are negative and lie before the rails.
        RunTo(rails - 10);
        Swipe(Direction::Left);
        RunTo(rails + swipe);
        Record();
        Swipe(Direction::Right);
        // Has to wait for the change started by the swipe above. By the time that ends the runner
        // is on the rails, so this one becomes a hop, which the height of 0.6 confirms.
        Swipe(Direction::Right);
        RunTo(rails + 10);
        EXPECT_EQ(m_states, (States{Running, RailGrinding, RailGrindingLaneChanging, RailGrinding})) << swipe;
        EXPECT_NEAR(Highest(), 0.6f, 0.05f) << swipe;
        EXPECT_EQ(CurrentLane(), Lane::Right) << swipe;
        // Brings the runner from the right lane back to the middle, where each round begins. The
        // three segments of the road are 90 long, hence the step to the next rails.
        Swipe(Direction::Left);
        rails += 90;
    }
}

TEST_F(RailStates, ASwipeDuringAHopDoesNotCancelADeath) {
    StartOnGroundRails();
    Swipe(Direction::Left);
    // Still waiting when the death comes. If it started its hop afterwards, the runner would leave
    // the death and the wait below would fail.
    Swipe(Direction::Right);
    ASSERT_TRUE(Movement().IsRailHopping());
    Movement().ForceDeath();
    RunUntilState(DeathLayingOnTrack);
}

TEST_F(RailStates, ASpringLeadsUpToTheHighRailsAndTheirEndBackDown) {
    StartBelowHighRails();
    SoundLog sounds;
    RunUntilState(JumpingToRails);
    const double takeOff = Time::Scaled();
    RunUntilState(RailGrinding);
    // At 20 a second, the pace RailFrameRates measures on this road, the 22.5 from spring to rails
    // take about 1.125 seconds.
    EXPECT_NEAR(Time::Scaled() - takeOff, 1.11, 0.05);
    // The flight peaks 4 above the rails and comes down onto them.
    EXPECT_NEAR(Highest(), RailHeight + 4, 0.1f);
    EXPECT_NEAR(Distance(), RailsStart, 0.6f);
    RunFor(0.2);
    EXPECT_NEAR(Position().y, RailHeight, 0.01f);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::FollowingOnHighRails));
    EXPECT_EQ(sounds.Take("sounds/run/rail_"), (SoundLog::Names{"launch", "grind", "touch"}));

    RunUntilState(Falling);
    EXPECT_NEAR(Distance(), RailsStart + 90, 1);
    SetFrameRate(144);
    float lowest = 1; // of the feet in the picture
    // The condition also does the measuring, so the lowest value covers the fall up to the frame
    // in which the runner is back on the road.
    RunUntil([&] {
        lowest = std::min(lowest, Camera::Main()->WorldToViewport(Position()).y);
        return Movement().CurrentState() == Running;
    });
    EXPECT_GT(lowest, 0.05f) << "the road's camera is too slow for the fall";
    EXPECT_EQ(m_states, (States{Running, JumpingToRails, RailGrinding, Falling, Running}));
    EXPECT_EQ(CurrentTrack(), Track::Type::Main);
    // A snap from the rails to the road would show as a single move of nearly 29.
    EXPECT_LT(LargestVerticalMove(), 1.7f);
    // The change from one track to the other must not set the runner back.
    EXPECT_TRUE(std::ranges::is_sorted(m_path, {}, &glm::vec3::z));
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Following));
    EXPECT_NEAR(GetStat(Stat::RailGrindDistanceRails_Run), 90, 2);
    RunFor(0.1);
    EXPECT_GT(TouchdownScore(), 0);
}

class RailSpringSwipes : public RailStates, public testing::WithParamInterface<TouchDriver::Direction> {};

TEST_P(RailSpringSwipes, DoNotCancelTheFlight) {
    StartBelowHighRails();
    // At this rate the swipe fits between the contact and the next physics step.
    SetFrameRate(1000);
    // The statistic rises at the contact, while the state is still Running. The assertion after
    // the swipe makes sure that the swipe fell into this short interval.
    RunUntil([] { return GetStat(Stat::UsedSpring_Run) > 0; });
    Swipe(GetParam());
    ASSERT_EQ(Movement().CurrentState(), Running);
    SetFrameRate(60);
    // Longer than the flight of about 1.11 seconds, so the list must already end on the rails.
    RunFor(1.3);
    EXPECT_EQ(m_states, (States{Running, JumpingToRails, RailGrinding}));
}

INSTANTIATE_TEST_SUITE_P(Directions, RailSpringSwipes,
                         testing::Values(TouchDriver::Direction::Up, TouchDriver::Direction::Down));

class RailLandings : public RailStates, public testing::WithParamInterface<std::string_view> {};

TEST_P(RailLandings, EndOnTheRoadWhateverLiesBelow) {
    m_landingRoad = GetParam();
    StartBelowHighRails();
    RunUntilState(RailGrinding);
    // The runner leaves the rails above the left lane, the one that is steep in the second road.
    Swipe(Direction::Left);
    RunUntilState(Falling);
    Record();
    // Waits for the end of the fall rather than for a state, because the state after it depends on
    // the road: rails below lead to grinding, otherwise the runner runs.
    RunUntil([] { return !Runner().isInAir(); });
    RunFor(0.1);
    EXPECT_EQ(m_states, (States{Falling, Runner().isOnRails() ? RailGrinding : Running}));
    // The body must come down where the track runner has got to, or the two would go on apart.
    EXPECT_LT(glm::distance(Position(), Runner().TrackRunner()->Position()), 1);
    EXPECT_TRUE(std::ranges::is_sorted(m_path, {}, &glm::vec3::z));
}

INSTANTIATE_TEST_SUITE_P(Roads, RailLandings,
                         testing::Values(R"(<segment name="A-1" Lanes="Straight, Straight 2, Straight"/>)",
                                         R"(<segment name="A-1" Lanes="SteepUp, Straight, Straight"/>)",
                                         R"(<segment name="A-1" m_type="Rail"/>)",
                                         R"(<use template="track/fork_left"/>)"));

TEST_F(RailStates, ARailThatEndsDropsItsRiderOntoTheRoadEvenInADash) {
    // The middle rail is missing in the second segment, so it ends at 34.5 + 30 = 64.5.
    StartBelowHighRails("Straight 2, None, Straight 2");
    RunUntilState(RailGrinding);
    Dashing::Instance()->FillDashMeter();
    for (int tap = 0; tap < 2; ++tap) TapAt({360, 640});
    RunUntilState(Falling);
    EXPECT_TRUE(Dashing::IsDashing());
    EXPECT_NEAR(Distance(), RailsStart + 30, 2);
    // Runs to the end of the dash, so the state list also covers what happens after the landing.
    RunUntil([] { return !Dashing::IsDashing(); });
    EXPECT_EQ(m_states, (States{Running, JumpingToRails, RailGrinding, Falling, Running}));
}

TEST_F(RailStates, AHopAwayFromAnEndingRailIsCompletedAndOneIntoTheAirFalls) {
    StartBelowHighRails("Straight 2, None, None");
    RunTo(RailsStart + 26);
    Swipe(Direction::Left);
    // From swipe to check are 4.5, or 0.225 seconds at 20 a second. The hop thus began on the
    // middle rail and is still under way past its end.
    RunTo(RailsStart + 30.5f);
    ASSERT_TRUE(Movement().IsRailHopping());
    RunTo(RailsStart + 40);
    EXPECT_EQ(Movement().CurrentState(), RailGrinding);
    EXPECT_EQ(CurrentTrack(), Track::Type::Rails);
    // No touchdown has been scored, so the runner did not come down to the road in between.
    EXPECT_EQ(TouchdownScore(), 0);

    Record();
    Swipe(Direction::Right);
    Swipe(Direction::Left); // must not turn the fall into a hop on the road
    RunUntilState(Running);
    EXPECT_EQ(m_states, (States{RailGrinding, RailGrindingLaneChanging, Falling, Running}));
    EXPECT_LT(LargestVerticalMove(), 1.7f);
}

class RailFrameRates : public RailStates, public testing::WithParamInterface<int> {};

TEST_P(RailFrameRates, DoNotChangeTheSpeedOfAHopOffAnEndingRail) {
    StartBelowHighRails("Straight 2, None, None");
    RunTo(RailsStart + 26);
    SetFrameRate(GetParam());
    Swipe(Direction::Left);
    // Comes after SetFrameRate, since the check below multiplies each move by one common rate. At
    // 20 frames a second a move is 1 long, at 144 about 0.14.
    Record();
    RunUntilState(RailGrinding);
    for (size_t i = 1; i < m_path.size(); ++i)
        ASSERT_NEAR((m_path[i].z - m_path[i - 1].z) * static_cast<float>(GetParam()), 20, 0.5f);
}

INSTANTIATE_TEST_SUITE_P(, RailFrameRates, testing::Values(20, 144));

TEST_F(RailStates, ARunnerWhoDiesOnTheHighRailsIsRevivedOnThem) {
    // The mine lies in the middle segment, at 34.5 + 30 + 10 = 74.5.
    StartBelowHighRails("Straight 2, Straight 2, Straight 2",
                        R"(<obstacle m_type="Mine" m_lane="Middle" Distance="10"/>)");
    RunUntilState(DeathLayingOnTrack);
    EXPECT_NEAR(Position().y, RailHeight, 0.5f);
    Movement().ResurrectNoDialog();
    RunUntilState(RailGrinding);
    EXPECT_EQ(CurrentTrack(), Track::Type::Rails);
}

TEST_F(RailStates, ARunnerWhoDiesBesideAMissingRailIsRevivedOnTheNextOne) {
    StartBelowHighRails("Straight 2, None, None");
    RunTo(RailsStart + 10);
    Swipe(Direction::Left);
    // Within the second segment, where only the left lane has a rail.
    RunTo(RailsStart + 45);
    Swipe(Direction::Right);
    RunFor(0.2); // more than half-way into the air
    Movement().ForceDeath();
    RunUntilState(DeathLayingOnTrack);
    const float death = Distance();
    Movement().ResurrectNoDialog();
    RunUntilState(RailGrinding);
    EXPECT_EQ(CurrentLane(), Lane::Left);
    // The middle rail begins again only at RailsStart + 60. Staying this close to the place of
    // death shows that the runner was moved sideways to the left rail and not ahead.
    EXPECT_NEAR(Distance(), death, 1);
}

TEST_F(RailStates, ARunnerWhoIsHitInTheFallFromTheRailsLandsOnTheRoad) {
    StartBelowHighRails();
    // The rails ended at 124.5, so the runner is 11.5 into the fall.
    RunTo(136); // the road behind has just been removed up to 120
    ASSERT_EQ(Movement().CurrentState(), Falling);
    Runner().CharacterRigidBody()->SetRotation(FromAngleAxis(15, {0, 0, 1})); // as after banked rails
    Movement().ForceDeath();
    RunUntilState(DeathLayingOnTrack);
    // The runner must lie beyond the start of the first segment that is still there, not on the
    // removed part.
    EXPECT_GT(Position().z, Runner().CurrentTrack()->Segments().front()->Owner().Position().z);
    EXPECT_LT(glm::distance(Position(), Runner().TrackRunner()->Position()), 0.1f);
}

} // namespace
