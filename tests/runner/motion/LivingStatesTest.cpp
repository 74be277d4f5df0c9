#include "runner/motion/MainTrackMovementControllerParameters.h"
#include "tests/runner/motion/MovementTest.h"

#include "presentation/tutorial/FTUEManager.h"
#include "shell/flow/PauseSystem.h"
#include "tests/EventFixtures.h"

using namespace Zephrun;

class LivingStatesTest : public MovementTest {
protected:
    static float RollTime() { return Tuning().m_rollingSpeedMultiplier.EndTime(); }
};

TEST_F(LivingStatesTest, TwoQuickSwipesMakeTwoMoves) {
    StartOn(PlainRoad);
    for (const int framesApart : {0, 1, 3, 9}) {
        SCOPED_TRACE(framesApart);
        const auto press = [&](Direction first, Direction second) {
            Record();
            Swipe(first);
            RunFor(framesApart / 60.0);
            Swipe(second);
            RunFor(1);
        };
        press(Direction::Left, Direction::Up);
        EXPECT_NEAR(Position().x, -TrackPiece::Width, 0.01f);
        EXPECT_EQ(m_states, (States{Running, Jumping, Running}));
        press(Direction::Right, Direction::Right);
        EXPECT_NEAR(Position().x, TrackPiece::Width, 0.01f);
        press(Direction::Left, Direction::Right);
        EXPECT_NEAR(Position().x, TrackPiece::Width, 0.01f);
        EXPECT_LT(std::ranges::min(m_path, {}, &glm::vec3::x).x, TrackPiece::Width - 0.1f);
        press(Direction::Up, Direction::Down);
        EXPECT_EQ(m_states, (States{Running, Jumping, Slamming, Rolling, Running}));
        Swipe(Direction::Left);
        RunFor(0.5);
    }
}

TEST_F(LivingStatesTest, AJumpHasItsHeightAndLengthAtEveryFrameRate) {
    StartOn(PlainRoad);
    for (const int frameRate : {30, 60, 144}) {
        SCOPED_TRACE(frameRate);
        SetFrameRate(frameRate);
        Record();
        Swipe(Direction::Up);
        RunFor(1);
        EXPECT_EQ(m_states, (States{Running, Jumping, Running}));
        EXPECT_NEAR(Highest(), Tuning().m_jumpHeight, 0.02f);
        const auto framesInAir = std::ranges::count_if(m_path, [](glm::vec3 at) { return at.y > 0.001f; });
        EXPECT_NEAR(static_cast<float>(framesInAir) / static_cast<float>(frameRate),
                    Movement().JumpTimeLength(), 0.04f);
    }
    EXPECT_EQ(GetStat(Stat::JumpedInTheAir_Run), 3);
}

TEST_F(LivingStatesTest, TheBodyAdvancesEvenlyAcrossStepsSegmentsLanesAndAMoveToTheOrigin) {
    m_secondsUntilRebasing = 7;
    StartOn(PlainRoad);
    constexpr int frameRate = 144;
    constexpr float segmentLength = 30;
    SetFrameRate(frameRate);
    RunFor(0.1);
    Record();
    for (int jump = 0; jump < 14; ++jump) {
        Swipe(jump % 2 == 0 ? Direction::Left : Direction::Right);
        Swipe(Direction::Up);
        RunFor(0.75);
    }

    int movesToOrigin = 0;
    for (size_t i = 1; i < m_path.size(); ++i) {
        const float advance = m_path[i].z - m_path[i - 1].z;
        movesToOrigin += advance < -1;
        // The world moves by whole segments.
        ASSERT_NEAR(std::remainder(advance, segmentLength), 14.0f / frameRate, 0.01f) << "frame " << i;
    }
    EXPECT_GT(movesToOrigin, 0);
    EXPECT_LT(LargestVerticalMove(), 0.1f);
}

TEST_F(LivingStatesTest, AMoveDoesNotUndoWhatHappenedToTheRunnerBeforeTheSameStep) {
    StartOn(PlainRoad);
    using Movement = MainTrackMovementController;
    const std::pair<void (Movement::*)(), State> cases[] = {
        {&Movement::TriggerSpringJump, SpringJump},
        {&Movement::TriggerDashpadding, DashPadding},
        {&Movement::TriggerJumpToGrapplex, JumpingToGrapplex},
        {&Movement::ForceDeath, DeathRebounding}};
    RunTest::Movement().TriggerIntro(true);
    RunTest::Movement().JumpIfPossible();
    RunFor(0.05);
    EXPECT_EQ(RunTest::Movement().CurrentState(), PerformingIntro);
    RunTest::Movement().TriggerLeaveIntro();
    for (const auto& [happening, expected] : cases) {
        RunUntilState(Running);
        (RunTest::Movement().*happening)();
        RunTest::Movement().JumpIfPossible();
        RunTest::Movement().RollIfPossible();
        RunTest::Movement().TriggerFalling();
        RunFor(0.05);
        EXPECT_EQ(RunTest::Movement().CurrentState(), expected);
    }
    EXPECT_EQ(GetStat(Stat::JumpedInTheAir_Run), 0);
}

TEST_F(LivingStatesTest, ASwipeUpJustBeforeTheRunnerCanJumpIsNotLost) {
    StartOn(PlainRoad);
    const float jumpTime = Movement().JumpTimeLength();
    const auto land = [&](double early) {
        Swipe(Direction::Up);
        RunUntilState(Jumping);
        RunFor(jumpTime - early);
        Record();
    };
    land(0.1);
    Swipe(Direction::Up);
    RunFor(1);
    EXPECT_EQ(m_states, (States{Jumping, Running, Jumping, Running}));

    land(0.4);
    Swipe(Direction::Up); // too early to be meant for the landing
    RunFor(1);
    EXPECT_EQ(m_states, (States{Jumping, Running}));

    land(0.15);
    Swipe(Direction::Up);
    Swipe(Direction::Down); // the player has changed their mind
    RunFor(1);
    EXPECT_EQ(m_states, (States{Jumping, Slamming, Rolling, Running}));

    Record();
    Movement().TriggerDashpadding();
    Swipe(Direction::Up);
    RunFor(0.2);
    EXPECT_EQ(m_states, (States{Running, DashPadding, Jumping}));

    RunUntilState(Running);
    Record();
    Swipe(Direction::Up);
    RunUntilState(Jumping);
    Movement().TriggerDashpadding(); // the runner has hardly left the ground
    RunFor(0.2);
    EXPECT_EQ(m_states, (States{Running, Jumping, DashPadding, Jumping}));
}

TEST_F(LivingStatesTest, ASpringDoesNotCutShortALaneChange) {
    StartOn(R"(<segment name="A-01"><use template="track/spring" m_lane="Middle" Distance="12"/></segment>
               <segment name="Plain-01"/>)");
    RunTo(10);
    Record();
    Swipe(Direction::Left);
    RunUntilState(SpringJump);
    RunFor(0.5);
    EXPECT_NEAR(Position().x, -TrackPiece::Width, 0.01f);
    EXPECT_LT(LargestSidewaysMove(), 0.2f);
}

TEST_F(LivingStatesTest, TheTutorialLocksEachSwipe) {
    StartOn(PlainRoad);
    const std::pair<Direction, void (*)(bool)> locks[] = {{Direction::Left, FTUEManager::SetLeftDisabled},
                                                          {Direction::Right, FTUEManager::SetRightDisabled},
                                                          {Direction::Up, FTUEManager::SetJumpDisabled},
                                                          {Direction::Down, FTUEManager::SetRollDisabled}};
    Record();
    for (const auto& [direction, lock] : locks) {
        lock(true);
        Swipe(direction);
        RunFor(0.1);
        lock(false);
        EXPECT_NEAR(Position().x, 0, 0.001f);
    }
    EXPECT_EQ(m_states, States{Running});
}

TEST_F(LivingStatesTest, AStreakHasThreeRollsAndThenCoolsDown) {
    StartOn(PlainRoad);
    const double rollTime = RollTime();
    for (int roll = 0; roll < 3; ++roll) {
        EXPECT_TRUE(Movement().IsRollPossible());
        Swipe(Direction::Down);
        RunFor(0.7 * rollTime);
    }
    Swipe(Direction::Down);
    RunUntil([] { return !Movement().IsRolling(); }, 0.5 * rollTime); // a fourth roll would last longer
    EXPECT_EQ(GetStat(Stat::UsedRoll_Run), 1);

    // A slam during the cool-down waits on the ground for its roll.
    Swipe(Direction::Up);
    Swipe(Direction::Down);
    RunFor(Tuning().m_minTimeBetweenRollStreaks - 0.3);
    EXPECT_TRUE(Movement().IsSlamming());
    EXPECT_NEAR(Position().y, 0, 0.001f);
    RunFor(0.35);
    EXPECT_TRUE(Movement().IsRolling());

    // A single roll has no cool-down, and protects from enemies for another moment.
    RunUntilState(Running);
    EXPECT_TRUE(Movement().IsRollPossible());
    RunFor(Tuning().m_rollEnemyInvulnerabilityGraceTime - 0.1);
    EXPECT_FALSE(Movement().isVulnerabletoEnemies());
    RunFor(0.2);
    EXPECT_TRUE(Movement().isVulnerabletoEnemies());
}

// A player in doubt swipes more than once, and sees neither the limit of a streak nor its cool-down.
TEST_F(LivingStatesTest, ASwipeDownGetsTheRunnerUnderABeamWhateverCameBefore) {
    constexpr float speed = 20;
    StartOn(R"(<segment name="A-01"><obstacle m_lane="Middle" Distance="15" m_type="High"/></segment>)",
            speed);
    float beam = 15;
    // How many seconds before each beam the player swipes.
    for (const std::vector<float>& times : std::initializer_list<std::vector<float>>{
             {1.4f, 1.2f}, {0.7f, 0.5f}, {0.4f, 0.2f}, {1.3f, 1.0f, 0.7f, 0.4f}}) {
        for (int count = 0; count < 4; ++count, beam += 30) {
            for (const float time : times) {
                RunTo(beam - time * speed);
                Swipe(Direction::Down);
            }
            RunTo(beam + 1);
            ASSERT_FALSE(Movement().IsDeadState()) << times[0] << " s before beam " << count;
        }
    }
}

TEST_F(LivingStatesTest, TheCoolDownOfRollsIsOnlyLiftedForAnObstacleInTheRunnersLane) {
    StartOn(R"(<segment name="A-01"><obstacle m_lane="Left" Distance="15" m_type="High"/>
                 <use template="track/bee" m_lane="Middle" Distance="15"/></segment>)");
    for (int roll = 0; roll < 2; ++roll) {
        Swipe(Direction::Down);
        RunFor(0.3);
    }
    RunUntilState(Running);
    for (int frame = 0; frame < 50; ++frame, RunFrame()) ASSERT_FALSE(Movement().IsRollPossible()) << frame;
    Swipe(Direction::Left);
    EXPECT_TRUE(Movement().IsRollPossible());
}

TEST_F(LivingStatesTest, ASwipeDownInTheFrameInWhichARollEndsStartsTheNextOne) {
    StartOn(PlainRoad);
    const long rollFrames = std::lround(RollTime() * 60);
    for (long framesApart = rollFrames - 6; framesApart < rollFrames + 4; ++framesApart) {
        Movement().RollIfPossible();
        RunFor(framesApart / 60.0);
        Swipe(Direction::Down);
        RunFor(0.2);
        EXPECT_TRUE(Movement().IsRolling()) << framesApart;
        RunFor(2);
    }
}

TEST_F(LivingStatesTest, AJumpGetsTheRunnerUpWhoWaitsForTheRollOfASlam) {
    StartOn(PlainRoad);
    for (int roll = 0; roll < 2; ++roll) {
        Swipe(Direction::Down);
        RunFor(0.3);
    }
    Swipe(Direction::Up);
    RunUntilState(Jumping);
    Swipe(Direction::Down);
    RunFor(0.2);
    ASSERT_EQ(Movement().CurrentState(), Slamming);
    ASSERT_NEAR(Position().y, 0, 0.001f);
    Swipe(Direction::Up);
    RunFor(0.05);
    EXPECT_EQ(Movement().CurrentState(), Jumping);
}

// A storm has no intro, during which a cool-down could pass unseen.
TEST_F(LivingStatesTest, TheRunnerCanRollFromTheFirstMomentOfAStorm) {
    Start();
    StartEventRun(MakeEventWith("boss", "vorbek"));
    Swipe(Direction::Down);
    RunFor(0.05);
    EXPECT_EQ(Movement().CurrentState(), Rolling);
}

// The left lane is 2 higher.
TEST_F(LivingStatesTest, ASlamDuringALaneChangeDoesNotSinkIntoARaisedLane) {
    StartOn(R"(<segment name="Raised-01" Lanes="Straight 1, Straight, Straight"/>)");
    RunTo(5);
    Swipe(Direction::Up);
    RunUntil([] { return Position().y > 1.9f; }, 1);
    Swipe(Direction::Left);
    Swipe(Direction::Down);
    RunUntil([] { return Position().x < -0.5f * TrackPiece::Width; }, 1);
    Record();
    RunFor(0.5);
    EXPECT_GT(Lowest(), 1.6f);
}

// The ramp beside the road begins at 30 and again 60 further on.
TEST_F(LivingStatesTest, ALateSwipeBackOntoARampDoesNotSinkIntoIt) {
    StartOn(R"(<segment name="Plain-01"/><segment name="Up-01" Lanes="Up, Straight, Straight"/>)", 26);
    RunTo(5);
    Swipe(Direction::Left);
    for (const float start : {33.0f, 98.0f}) {
        RunTo(start);
        Swipe(Direction::Right);
        RunUntil([] { return Runner().TrackRunner()->ChangingLaneProgress() > 0.7f; }, 1);
        Swipe(Direction::Left);
        RunUntil([] { return Position().x < -0.5f * TrackPiece::Width; }, 1);
        for (int frame = 0; frame < 30; ++frame, RunFrame()) {
            const float height = Runner().CharacterRigidBody()->Position().y;
            ASSERT_LT(Runner().TrackRunner()->Position().y - height, 0.25f) << start << " " << frame;
        }
    }
}

TEST_F(LivingStatesTest, AnEarlyRollGoesOnUntilTheObstacleIsBehind) {
    StartOn(RoadWithObstacle("High"));
    RunTo(-3);
    Swipe(Direction::Down);
    RunUntilState(Running);
    EXPECT_NEAR(Distance(), 16, 0.5f);
}

TEST_F(LivingStatesTest, ADashPadRollDoesNotWaitForTheReusedObstacleOfAnEarlierRoll) {
    StartOn(RoadWithObstacle("High"));
    RunTo(-3);
    Swipe(Direction::Down);
    RunUntilState(Running);
    Runner().CurrentSegment()->TrackObstacles().at(0)->Owner().SetPosition({0, 0, 400});
    Movement().TriggerDashpadding();
    RunFor(2.1);
    EXPECT_EQ(Movement().CurrentState(), Running);
}

TEST_F(LivingStatesTest, TheRunnerFollowsSlopesAndFallsOffALedge) {
    StartOn(R"(<segment name="Up-01" Lanes="SteepUp, SteepUp, SteepUp"/>
               <segment name="Down-01" Lanes="HalfDown 2, HalfDown 2, HalfDown 2"/>
               <segment name="Plain-01"/>)",
            26);
    Record();
    RunTo(59);
    EXPECT_EQ(m_states, States{Running});
    EXPECT_NEAR(Highest(), 4, 0.05f);
    RunTo(75);
    EXPECT_EQ(m_states, (States{Running, Falling, Running}));
    EXPECT_NEAR(Lowest(), 0, 0.001f);
    EXPECT_LT(LargestVerticalMove(), 0.3f);
}

TEST_F(LivingStatesTest, ARollThatEndsAtALedgeFallsInsteadOfSnappingDown) {
    StartOn(R"(<segment name="Up-01" Lanes="Up, Up, Up"/><segment name="Plain-01"/>)");
    constexpr float stepLength = 14 / 60.0f;
    Record();
    // One of these rolls ends in the step that leaves the ledge.
    const float rollSteps = std::round(RollTime() * 60);
    float ledge = 30;
    for (float steps = rollSteps - 1; steps <= rollSteps + 3; ++steps, ledge += 60) {
        RunTo(ledge - steps * stepLength);
        Movement().RollIfPossible();
    }
    RunFor(2);
    EXPECT_EQ(std::ranges::count(m_states, Falling), 5);
    EXPECT_LT(LargestVerticalMove(), 0.5f);
}

TEST_F(LivingStatesTest, ASpringThrowsTheRunnerHighAndScoresTheTouchdown) {
    StartOn(R"(<segment name="A-01"><use template="track/spring" m_lane="Middle" Distance="5"/></segment>
               <segment name="Plain-01"/>)");
    const auto touchdownScore = [] {
        return Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::Touchdown);
    };
    Record();
    RunTo(40);
    EXPECT_EQ(m_states, (States{Running, SpringJump, Running}));
    EXPECT_NEAR(Highest(), 15, 0.4f);
    EXPECT_NEAR(Lowest(), 0, 0.001f);
    const int64_t firstTouchdown = touchdownScore();
    EXPECT_GT(firstTouchdown, 0);

    RunTo(72);
    Record();
    Swipe(Direction::Down);
    RunTo(100);
    EXPECT_EQ(m_states, (States{SpringJump, Slamming, Rolling, Running}));
    EXPECT_GT(touchdownScore(), firstTouchdown);

    // Quitting in the air leaves nothing for the next run.
    RunUntilState(SpringJump);
    PauseSystem::Instance()->RequestPause(true);
    WaitForPages();
    Tap("quit");
    WaitForResults();
    StartRun();
    EXPECT_EQ(touchdownScore(), 0);
}

TEST_F(LivingStatesTest, ADashPadRollBreaksHardObstaclesAndItsBoostOutlastsTheRoll) {
    StartOn(R"(<segment name="A-01"><use template="track/dash_pad" m_lane="Middle" Distance="5"/>
                 <obstacle m_type="Block" m_lane="Middle" Distance="12"/></segment><segment name="Plain-01"/>)");
    RunTo(15);
    EXPECT_FALSE(Runner().CurrentSegment()->TrackObstacles().at(0)->IsActiveAndEnabled());
    EXPECT_EQ(GetStat(Stat::NearMiss_Run), 0);
    EXPECT_EQ(Movement().CurrentState(), DashPadding);
    EXPECT_TRUE(Movement().IsRolling());
    Swipe(Direction::Up);
    EXPECT_TRUE(Movement().IsJumping());
    EXPECT_FALSE(Movement().IsRolling());
    EXPECT_GT(Movement().SpeedMultiplier(), 1.3f);
    RunFor(1.5);
    EXPECT_EQ(Movement().SpeedMultiplier(), 1);
}

TEST_F(LivingStatesTest, TheIntroRunsAtHalfSpeedUntilItIsToldToEnd) {
    StartOn(PlainRoad);
    Movement().TriggerIntro(true);
    RunFor(3);
    Swipe(Direction::Up);
    EXPECT_EQ(Movement().CurrentState(), PerformingIntro);
    EXPECT_EQ(Movement().SpeedMultiplier(), 0.5f);
    Movement().TriggerLeaveIntro();
    const float rampTime = Movement().Parameters().m_postEventAcceleration.EndTime();
    RunFor(rampTime / 2);
    EXPECT_NEAR(Movement().SpeedMultiplier(), 0.75f, 0.03f);
    RunFor(rampTime / 2 + 0.1);
    EXPECT_EQ(Movement().CurrentState(), Running);
}

TEST_F(LivingStatesTest, AfterARejoinTheBodySlidesToTheRunner) {
    StartOn(PlainRoad);
    Movement().RejoinTrack(Position(), TrackPiece::Lane::Left);
    RunFor(0.1);
    EXPECT_LT(Position().x, 0);
    EXPECT_GT(Position().x, -0.5f);
    RunFor(2);
    EXPECT_NEAR(Position().x, -TrackPiece::Width, 0.001f);
}

TEST_F(LivingStatesTest, AJumpUpASlopeDoesNotSinkIntoTheRoad) {
    StartOn(
        R"(<segment name="Up-01" Lanes="Up, Up, Up"/><segment name="High-01" Lanes="Straight 2, Straight 2, Straight 2"/>
               <segment name="Down-01" Lanes="Down 2, Down 2, Down 2"/>)",
        26);
    RunTo(-10);
    float deepest = 0;
    for (int frame = 0; frame < 600; ++frame) {
        if (frame % 50 == 0) Swipe(Direction::Up);
        RunFrame();
        const float height = Runner().CharacterRigidBody()->Position().y;
        deepest = std::max(deepest, Runner().TrackRunner()->Position().y - height);
    }
    EXPECT_LT(deepest, 0.01f);
}
