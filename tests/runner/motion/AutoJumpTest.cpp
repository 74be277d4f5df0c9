#include "core/events/PQEventDispatch.h"
#include "tests/runner/motion/MovementTest.h"

using namespace Zephrun;

class AutoJumpTest : public MovementTest {
protected:
    void DashFrom(float distance) {
        RunTo(distance);
        Dashing::Instance()->RequestInstantDash();
        RunUntil(Dashing::IsDashing, 1);
        Record();
    }
};

TEST_F(AutoJumpTest, ADashJumpsAGapAndIgnoresSwipesUpAndDown) {
    StartOn(GapRoad);
    DashFrom(-10);
    Swipe(Direction::Up);
    Swipe(Direction::Down);
    EXPECT_FLOAT_EQ(Movement().SpeedMultiplier(), 1.3f);
    RunUntilState(DashFixedJump);
    RunUntilState(Running);
    EXPECT_NEAR(Distance(), 18.4f, 0.4f);
    EXPECT_EQ(m_states, (States{Running, DashFixedJump, Running}));
    EXPECT_GT(Highest(), 1);
    EXPECT_NEAR(Lowest(), 0, 0.001f);
}

TEST_F(AutoJumpTest, ADashJumpsOntoAWall) {
    StartOn(WallRoad, 26);
    DashFrom(-5);
    RunTo(40);
    EXPECT_EQ(m_states, (States{Running, DashFixedJump, Running}));
    EXPECT_NEAR(Position().y, 4, 0.001f);
    EXPECT_LT(LargestVerticalMove(), 0.5f);
}

TEST_F(AutoJumpTest, AFallThatJustReachesTheTopOfAWallEndsWithAJumpOntoIt) {
    StartOn(R"(<segment name="Plain-01"/><segment name="Wall-01" Lanes="Straight 1, Straight 1, Straight 1">
                 <obstacle m_type="HalfHeightGapBlocker" m_lane="Middle" Distance="0"/></segment>)");
    RunTo(23);
    Swipe(Direction::Up);
    Record();
    RunTo(27.9f);
    Movement().TriggerFalling();
    RunTo(40);
    EXPECT_EQ(m_states, (States{Jumping, Falling, DashFixedJump, Running}));
    EXPECT_NEAR(Position().y, 2, 0.01f);
}

TEST_F(AutoJumpTest, ADashThatIsLeavingTheLaneOfAWallRunsOn) {
    StartOn(WallRoad);
    DashFrom(-5);
    RunTo(5);
    Swipe(Direction::Left);
    RunTo(45);
    EXPECT_EQ(m_states, States{Running});
}

TEST_F(AutoJumpTest, AMoveToTheOriginInTheAirDoesNotPutTheRunnerOnTheWallAhead) {
    StartOn(WallRoad);
    DashFrom(-5);
    RunTo(26);
    PQEventDispatch::GenerateEvent(EventNames::ResetToOrigin, glm::mat4(1));
    EXPECT_NEAR(Runner().TrackRunner()->Position().z, Runner().CharacterRigidBody()->Position().z, 0.05f);
}

TEST_F(AutoJumpTest, ARollingDashJumpsTheGapOfTheLaneThatItIsLeaving) {
    StartOn(R"(<segment name="Gap-01" Lanes="Straight, Gap, Straight"/>)");
    RunTo(5);
    Swipe(Direction::Down);
    DashFrom(7);
    RunTo(10.5f);
    Swipe(Direction::Left);
    RunTo(25);
    EXPECT_EQ(m_states, (States{Rolling, DashFixedJump, Running}));
}

TEST_F(AutoJumpTest, ADashThatIsOverEndsEvenIfThePlayerKeepsChangingLanes) {
    StartOn(PlainRoad);
    DashFrom(0);
    Dashing::Instance()->DepleteDashMeter();
    for (int swipe = 0; swipe < 4; ++swipe) Swipe(swipe % 2 == 0 ? Direction::Left : Direction::Right);
    EXPECT_FALSE(Dashing::IsDashing());
}

TEST_F(AutoJumpTest, ADashDoesNotChangeIntoAGap) {
    StartOn(R"(<segment name="Gap-01" Lanes="Gap, Straight, Straight"/>)");
    DashFrom(0);
    RunTo(13);
    Swipe(Direction::Left);
    RunTo(20);
    EXPECT_NEAR(Position().x, 0, 0.001f);
    Swipe(Direction::Left);
    RunTo(28);
    EXPECT_NEAR(Position().x, -TrackPiece::Width, 0.001f);
}

TEST_F(AutoJumpTest, ASpringJumpOverAGapIsNotCutShort) {
    StartOn(R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap">
                 <use template="track/spring" m_lane="Middle" Distance="3"/></segment><segment name="Plain-01"/>)");
    DashFrom(-10);
    RunTo(40);
    EXPECT_EQ(m_states, (States{Running, SpringJump, Running}));
}

TEST_F(AutoJumpTest, ADashThatComesDownInTheLastPartOfAGapDoesNotSink) {
    StartOn(GapRoad);
    DashFrom(-12);
    RunTo(-5);
    Movement().TriggerSpringJump();
    RunTo(30);
    EXPECT_EQ(m_states, (States{Running, SpringJump, DashFixedJump, Running}));
    EXPECT_GT(Lowest(), -0.05f);
}

TEST_F(AutoJumpTest, AJumpThatIsTakenOverInTheAirEndsOnTheTrack) {
    StartOn(GapRoad);
    RunTo(6);
    Swipe(Direction::Up);
    RunTo(9);
    Runner().Revive();
    Record();
    RunTo(25);
    EXPECT_EQ(m_states, (States{Jumping, DashFixedJump, Running}));
    EXPECT_LT(LargestVerticalMove(), 0.5f);
}

TEST_F(AutoJumpTest, NoJumpStartsTowardsAnEdgeThatLiesBehind) {
    EditData("templates/zone/pieces.xml", "0 0 12 Gap, 0 0 18", "0 0 4 Gap, 0 0 9");
    StartOn(GapRoad);
    RunUntilState(RunIntoGap);
    Movement().Resurrect();
    RunUntilState(Resurrecting);
    Record();
    RunTo(30);
    EXPECT_EQ(m_states, (States{Resurrecting, Running}));
}

TEST_F(AutoJumpTest, ARevivedRunnerJumpsTheNextGap) {
    StartOn(R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap"/>)");
    RunUntilState(RunIntoGap);
    Movement().Resurrect();
    RunUntilState(Running);
    Record();
    RunTo(55);
    EXPECT_EQ(m_states, (States{Running, DashFixedJump, Running}));
}

TEST_F(AutoJumpTest, ARevivedRunnerJumpsAWallNoHigherThanASpringWould) {
    StartOn(WallRoad);
    RunTo(8);
    Runner().Revive();
    Record();
    RunTo(45);
    EXPECT_EQ(m_states, (States{Running, DashFixedJump, Running}));
    EXPECT_LT(Highest(), Movement().SpringJumpHeight());
}

TEST_F(AutoJumpTest, AShieldedOrInvincibleRunnerDoesNotJumpBeforeAWall) {
    StartOn(WallRoad);
    for (const bool hasShield : {true, false}) {
        const float wall = hasShield ? 30 : 90;
        RunTo(wall - 10);
        Runner().SetShieldMode(hasShield);
        Runner().Invincibility().SetInvincible(!hasShield);
        Record();
        RunTo(wall - 1);
        EXPECT_EQ(m_states, States{Running});
        RunTo(wall + 15);
        EXPECT_NEAR(Position().y, 4, 0.01f);
        EXPECT_FALSE(Runner().IsInShieldMode());
    }
}

TEST_F(AutoJumpTest, TheShieldIsKeptByAPlayerWhoJumpsOntoAWall) {
    StartOn(R"(<segment name="Plain-01"/><segment name="Wall-01" Lanes="Straight, Straight 1, Straight">
                 <obstacle m_type="HalfHeightGapBlocker" m_lane="Middle" Distance="0"/></segment>)");
    RunTo(27); // 0.2 seconds before the wall
    Runner().SetShieldMode(true);
    Swipe(Direction::Up);
    RunTo(45);
    EXPECT_NEAR(Position().y, 2, 0.01f);
    EXPECT_TRUE(Runner().IsInShieldMode());
}

TEST_F(AutoJumpTest, TheShieldIsKeptByAPlayerWhoTurnsIntoAWallTooLate) {
    StartOn(WallRoad);
    RunTo(10);
    Swipe(Direction::Left);
    RunTo(28.5f); // 0.1 seconds before the wall, which turns the lane change back
    Runner().SetShieldMode(true);
    Swipe(Direction::Right);
    RunTo(45);
    EXPECT_NEAR(Position().x, -TrackPiece::Width, 0.01f);
    EXPECT_TRUE(Runner().IsInShieldMode());
}
