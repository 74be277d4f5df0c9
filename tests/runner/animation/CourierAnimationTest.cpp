#include "content/abilities/Magnetizer.h"
#include "content/scoring/Dashing.h"
#include "runner/animation/CharacterAnimationEvents.h"
#include "runner/character/BonusReviveController.h"
#include "tests/RunTest.h"

namespace {

using namespace Zephrun;

class CourierAnimation : public RunTest {
protected:
    static Object& Part(std::string_view name) { return *Runner().Owner().FindDescendant(name); }
    static bool IsShown(std::string_view name) { return Part(name).IsActiveInHierarchy(); }
    static std::string_view Pose() { return Movement().AnimationEvents()->Get<Animator>()->CurrentState(); }

    // Runs until the pose has changed to `last`, and returns the poses on the way.
    std::string PosesUntil(std::string_view last) {
        std::string_view current = Pose();
        std::string poses;
        RunUntil(
            [&] {
                if (std::exchange(current, Pose()) == Pose()) return false;
                poses.append(poses.empty() ? "" : " ").append(current);
                const bool isBall = current == "Roll" || current == "Slam";
                EXPECT_EQ(IsShown("ball"), isBall) << current;
                EXPECT_EQ(IsShown("skeleton"), !isBall) << current;
                return current == last;
            },
            10);
        return poses;
    }

    static void GrantBonusRevive() {
        auto& setup = BonusReviveController::Instance()->m_characterSetups.emplace_back();
        setup.m_character = Runner().GetCharacterType();
        setup.m_currentRevives = 1;
    }
};

// At a low frame rate several physics steps write their parameters before the animator reads them.
TEST_F(CourierAnimation, FollowsEveryMoveAtHighAndLowFrameRates) {
    StartOn(PlainRoad);
    for (const int frameRate : {60, 20}) {
        SCOPED_TRACE(frameRate);
        SetFrameRate(frameRate);
        RunFor(1.2);
        Movement().ForceJump();
        EXPECT_EQ(PosesUntil("Run"), "Jump Land Run");
        Movement().ForceRoll();
        EXPECT_EQ(PosesUntil("Run"), "Crouch Roll Run");
        Movement().TriggerDashpadding();
        EXPECT_EQ(PosesUntil("Roll"), "Crouch Roll");
        Movement().ForceJump();
        RunFor(0.35);
        EXPECT_EQ(Pose(), "Jump");
        Movement().ForceSlam();
        const std::string slam = PosesUntil("Run");
        EXPECT_TRUE(slam.ends_with("Roll Run")) << slam;
        EXPECT_EQ(slam.find("Crouch"), std::string::npos) << "the ball unfolds at the landing";
        Movement().TriggerSpringJump();
        EXPECT_EQ(PosesUntil("Run"), "Spring Land Run");
        Runner().DoStumble();
        EXPECT_EQ(PosesUntil("Run"), "Stumble Run");
        Dashing::Instance()->RequestInstantDash();
        EXPECT_EQ(PosesUntil("DashEnding"), "Dash DashEnding");
        EXPECT_TRUE(IsShown("gust"));
        EXPECT_EQ(PosesUntil("Run"), "Run");
        EXPECT_FALSE(IsShown("gust"));
    }
}

TEST_F(CourierAnimation, ShowsDeathsAndBothRevives) {
    StartOn(PlainRoad);
    GrantBonusRevive();
    Movement().ForceRoll();
    PosesUntil("Roll");
    Movement().ForceDeath();
    EXPECT_EQ(PosesUntil("Run"), "Rebound LyingOnBack RiseFromGround Run");
    RunFor(0.1);
    EXPECT_FALSE(Movement().IsResurrecting()) << "the clip is shorter than the revive";

    Movement().TriggerDeathState(true);
    EXPECT_EQ(PosesUntil("LyingOnFace"), "Trip LyingOnFace");
    EXPECT_TRUE(IsShown("dazed"));
    Movement().Resurrect();
    EXPECT_EQ(PosesUntil("Run"), "Revive Run");
    EXPECT_TRUE(IsShown("eyes"));
    EXPECT_FALSE(IsShown("dazed") || IsShown("stars") || IsShown("happy"));
}

TEST_F(CourierAnimation, FallsIntoAGapFromTheGroundAndFromAJump) {
    StartOn(R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap"/>)");
    RunTo(-10);
    EXPECT_EQ(PosesUntil("IntoGap"), "IntoGap");
    const float edge = Distance();
    RunFor(1.5);
    EXPECT_LT(Part("head").Position().y, -5);

    // At the low rate, the fall begins and ends between two frames.
    for (const int frameRate : {60, 4}) {
        SetFrameRate(60);
        WaitForResults();
        StartRun();
        RunTo(edge - 7);
        SetFrameRate(frameRate);
        Movement().ForceJump();
        EXPECT_EQ(PosesUntil("Plunge"), "Jump Fall Plunge") << frameRate;
    }
}

// Each of these sequences takes a few physics steps, which fit into one slow frame.
TEST_F(CourierAnimation, MissesNoPoseInSlowFrames) {
    StartOn(PlainRoad);
    GrantBonusRevive();
    SetFrameRate(4);
    Movement().ForceJump();
    RunFrame();
    Movement().ForceSlam();
    RunFrame();
    EXPECT_EQ(Pose(), "Roll");
    Movement().ForceDeath();
    EXPECT_TRUE(PosesUntil("Run").ends_with("RiseFromGround Run"));
}

TEST_F(CourierAnimation, FliesOnWhenADashSavesASpringJumpFromAGap) {
    StartOn(R"(<segment name="Plain-01"/><segment name="Gap-01" Lanes="Gap, Gap, Gap"/>)");
    Dashing::Instance()->RequestInstantDash();
    RunTo(22);
    Movement().TriggerSpringJump();
    EXPECT_EQ(PosesUntil("Dash"), "Spring Plunge Dash");
}

TEST_F(CourierAnimation, HasPosesForRailsAndTheTether) {
    StartOn(PlainRoad);
    RunFor(1.2);
    AnimationController& animation = Runner().AnimationController();
    animation.EnterRailGlide();
    EXPECT_EQ(PosesUntil("Grind"), "Grind");
    animation.TriggerRailsHop();
    animation.ExitRailGlide();
    EXPECT_EQ(PosesUntil("RailHop"), "RailHop");
    animation.JumpOnGrapplex();
    EXPECT_EQ(PosesUntil("TetherThrow"), "TetherThrow");
    animation.Reset();
    RunFor(0.1);
    EXPECT_EQ(Pose(), "Run");
}

TEST_F(CourierAnimation, LeansIntoALaneChange) {
    StartOn(PlainRoad);
    RunFor(1.2);
    for (const auto& [direction, side] : {std::pair(Direction::Left, -1), std::pair(Direction::Right, 1)}) {
        Swipe(direction);
        RunUntil([&] { return Part("lean").Up().x * side > 0.2f; }, 0.3);
        RunFor(0.6);
        EXPECT_NEAR(Part("lean").Up().x, 0, 0.01f);
    }
}

TEST_F(CourierAnimation, TakesQuickerStepsAtAHigherSpeed) {
    StartOn(PlainRoad);
    RunFor(1.2);
    const auto countSteps = [this] {
        int steps = 0;
        bool wasLeftAhead = false;
        for (int frame = 0; frame < 180; ++frame) {
            RunFrame();
            const bool isLeftAhead = Part("left_boot").Position().z > Part("right_boot").Position().z;
            steps += std::exchange(wasLeftAhead, isLeftAhead) != isLeftAhead;
        }
        return steps;
    };
    const int slow = countSteps();
    SetRunSpeed(26);
    EXPECT_GT(slow, 9);
    EXPECT_GT(countSteps(), slow + 2);
}

TEST_F(CourierAnimation, ShowsASignForEachPowerUp) {
    StartOn(PlainRoad);
    for (const bool isOn : {true, false}) {
        Runner().SetMagnetMode(isOn, MagneticObject::Rings);
        Runner().SetShieldMode(isOn);
        Runner().SetScoreDoublerMode(isOn);
        RunFor(0.3);
        for (const char* sign : {"magnet", "bubble", "doubler"}) EXPECT_EQ(IsShown(sign), isOn) << sign;
    }
}

} // namespace
