#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/input/Input.h"
#include "platform/maths/Rotations.h"
#include "platform/window/Screen.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/CameraStateMachine.h"
#include "presentation/camera/transitions/CameraTransition.h"
#include "shell/time/TimeScaler.h"
#include "tests/RunTest.h"

namespace Zephrun {
namespace {

class RunCameraTest : public RunTest {
protected:
    static constexpr float TopSpeed = 26;

    static CameraController& Controller() { return *CameraController::Instance(); }
    static Camera& Main() { return *Controller().MainCamera(); }
    static const std::string& ProxyName() { return Controller().MainProxy()->Name(); }
    // Where a point near the runner's feet is on the screen, from 0, 0 at the bottom left to 1, 1.
    static glm::vec2 OnScreen(const glm::vec3& offset) {
        return Main().WorldToViewport(Runner().CurrentPosition() + offset);
    }

    // Runs until the condition holds. The runner must stay in view, and the camera must not jump or tremble.
    // `limit` is the largest change of the camera's step from one frame to the next, relative to the ground.
    void WatchUntil(const std::function<bool()>& isDone, float limit, double timeout = 30) {
        const auto pose = [] {
            return Main().Owner().Position() - glm::vec3(0, 0, Runner().CurrentPosition().z);
        };
        glm::vec3 last = pose();
        RunFrame();
        std::optional<glm::vec3> lastStep;
        float worstJerk = 0, worstZ = 0, farthestOut = 0;
        RunUntil(
            [&] {
                const glm::vec3 step = pose() - std::exchange(last, pose());
                if (lastStep && glm::distance(step, *lastStep) > worstJerk) {
                    worstJerk = glm::distance(step, *lastStep);
                    worstZ = Distance();
                }
                lastStep = step;
                const glm::vec2 fromCenter = glm::abs(OnScreen({0, 0.8f, 0}) - 0.5f);
                farthestOut = std::max({farthestOut, fromCenter.x, fromCenter.y});
                return isDone();
            },
            timeout);
        EXPECT_LT(worstJerk, limit) << "at distance " << worstZ;
        EXPECT_LT(farthestOut, 0.45f) << "the runner left the picture";
    }
    void WatchFor(double seconds, float limit) {
        const double end = Time::Real() + seconds;
        WatchUntil([&] { return Time::Real() >= end; }, limit);
    }
};

TEST_F(RunCameraTest, ShowsAllLanesAndTheOwnLaneAboveTheRunnersHead) {
    StartOn(PlainRoad, TopSpeed);
    for (const Key key : {Key::Left, Key::Right, Key::Right}) {
        Input::PressKey(key);
        RunFor(1.5);
        const float x = Runner().CurrentPosition().x;
        EXPECT_GT(OnScreen({-1.6f - x, 0, 0}).x, 0.02f);
        EXPECT_LT(OnScreen({1.6f - x, 0, 0}).x, 0.98f);

        const float feet = OnScreen({0, 0, 0}).y, head = OnScreen({0, 1.6f, 0}).y;
        EXPECT_GT(feet, 0.12f) << "the dash meter covers the legs";
        EXPECT_LT(head, 0.36f);
        EXPECT_GT(head - feet, 0.12f);
        EXPECT_GT(OnScreen({0, 0, 0.25f * TopSpeed}).y, OnScreen({0, 2.2f, 0}).y)
            << "the pinwheel hides the lane";
        const float ahead = 1.5f * TopSpeed;
        EXPECT_GT(OnScreen({0, 1, ahead}).y - OnScreen({0, 0, ahead}).y, 0.02f) << "an obstacle is too small";
    }
}

TEST_F(RunCameraTest, ShowsTheWholeRunnerInEveryLaneOfAnOddWindow) {
    StartOn(PlainRoad);
    const glm::ivec2 screen = Screen::Size();
    for (const glm::ivec2 size : {glm::ivec2(250, 1240), {1080, 2340}, {1600, 400}}) {
        Screen::Set(size);
        for (const Key key : {Key::Left, Key::Right, Key::Right, Key::Left}) {
            Input::PressKey(key);
            RunFor(1.2);
            for (const glm::vec3 edge : {glm::vec3(-0.4f, 0, 0), {0.4f, 1.6f, 0}}) {
                const glm::vec2 place = OnScreen(edge);
                EXPECT_LT(std::abs(place.x - 0.5f), 0.5f) << size.x << " x " << size.y;
                EXPECT_LT(std::abs(place.y - 0.5f), 0.5f) << size.x << " x " << size.y;
            }
        }
    }
    Screen::Set(screen);
}

TEST_F(RunCameraTest, AJumpDoesNotLiftTheCamera) {
    StartOn(PlainRoad);
    RunFor(1.5);
    const float height = Main().Owner().Position().y;
    Input::PressKey(Key::Up);
    RunFor(0.4);
    EXPECT_GT(Runner().CurrentPosition().y, 1.8f);
    EXPECT_NEAR(Main().Owner().Position().y, height, 0.01f);
}

TEST_F(RunCameraTest, IsSmoothOnSlopesAndStepsAtAnUnevenFrameRate) {
    StartOn(R"(<segment name="A-0"/>
               <segment name="A-1" Lanes="Up, Up, Up"/>
               <segment name="A-2" Lanes="Down 2, Down 2, Down 2"/>
               <segment name="A-3" Lanes="SteepUp, SteepUp, SteepUp"/>
               <segment name="A-4" Lanes="Straight 2, Straight 2, Straight 2"/>
               <segment name="A-5"/>
               <segment name="A-6"/>)",
            TopSpeed);
    SetFrameRate(57);
    WatchUntil([] { return Distance() > 140; }, 0.025f);
    WatchUntil([] { return Distance() > 200; }, 0.15f); // a drop of two levels
    EXPECT_TRUE(Runner().IsAlive());
}

TEST_F(RunCameraTest, DoesNotMoveAtARebasing) {
    StartOn(PlainRoad, TopSpeed);
    Input::PressKey(Key::Left);
    RunFor(3);
    float farthest = 0;
    WatchUntil(
        [&] {
            farthest = std::max(farthest, Distance());
            return Distance() < farthest - 100;
        },
        0.01f, 70);
    WatchFor(0.2, 0.01f);
}

TEST_F(RunCameraTest, TheDashHasItsOwnWiderCamera) {
    StartOn(PlainRoad);
    RunFor(1);
    const float normal = Main().fieldOfView;
    Dashing::Instance()->RequestInstantDash();
    WatchFor(1.5, 0.15f);
    EXPECT_EQ(ProxyName(), "dash");
    EXPECT_GT(Main().fieldOfView, normal + 15);
    const float wallHeight = 4;
    EXPECT_GT(Main().Owner().Position().y - 1.5f * Main().near, wallHeight)
        << "the near plane cuts into a raised lane beside the runner";
    WatchUntil([] { return !Dashing::IsDashing(); }, 0.02f);
    WatchFor(1.5, 0.03f);
    EXPECT_EQ(ProxyName(), "follow");
    EXPECT_EQ(Main().fieldOfView, normal);
}

TEST_F(RunCameraTest, ADashRightAfterAReviveFromAGapShowsTheRunner) {
    SetReviveChoice(ReviveChoice::Leave);
    StartOn(R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap"/><segment name="Plain-01"/>)");
    RunTo(4);
    Swipe(Direction::Up); // too early, so the runner falls far below the road
    RunUntil([] { return Movement().IsWaitingForRevive(); });
    SetFrameRate(20); // the dash begins in the frame of the revive
    Movement().ResurrectNoDialog();
    RunUntil([] { return Movement().IsResurrecting(); });
    Dashing::Instance()->RequestInstantDash();
    RunUntil([] { return Dashing::IsDashing(); });
    WatchFor(1, 0.3f);
    EXPECT_EQ(ProxyName(), "dash");
}

TEST_F(RunCameraTest, KeepsTheRunnerInViewDuringASpringJump) {
    StartOn(R"(<segment name="A-1"><use template="track/spring" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-2"/><segment name="A-3"/><segment name="A-4"/>)");
    RunUntil([] { return CameraStateMachine::IsInState(CameraStates::SpringJumping); });
    WatchFor(0.7, 0.8f);
    EXPECT_NEAR(Controller().getSecondaryProxyWeight(), 1, 0.01f);
    WatchFor(2, 0.3f);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Following));
}

TEST_F(RunCameraTest, ASpringLiftsTheCameraEvenly) {
    StartOn(R"(<segment name="A-1"><use template="track/spring" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-2"/><segment name="A-3"/><segment name="A-4"/>)");
    RunTo(14);
    const float start = OnScreen({0, 0, 0}).y;
    float height = Main().Owner().Position().y, place = start;
    for (int frame = 0; frame < 30; ++frame) {
        RunFrame();
        EXPECT_GE(Main().Owner().Position().y, height) << frame;
        height = Main().Owner().Position().y;
        EXPECT_NEAR(OnScreen({0, 0, 0}).y, place, 0.015f)
            << "the runner jumps on the screen in frame " << frame;
        place = OnScreen({0, 0, 0}).y;
    }
    EXPECT_GT(Runner().CurrentPosition().y, 5);
}

TEST_F(RunCameraTest, ADashGetsItsCameraBackAfterASpringJump) {
    StartOn(R"(<segment name="A-1"><use template="track/spring" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-2"/><segment name="A-3"/><segment name="A-4"/>)");
    Dashing::Instance()->RequestInstantDash();
    RunUntil([] { return CameraStateMachine::IsInState(CameraStates::SpringJumping); });
    WatchUntil([] { return !Movement().IsSpringJumping(); }, 0.8f);
    WatchFor(0.7, 0.3f);
    ASSERT_TRUE(Dashing::IsDashing());
    EXPECT_EQ(ProxyName(), "dash");
}

TEST_F(RunCameraTest, BlendsToTheRollUnderCameraOnlyAtAnObstacle) {
    StartOn(R"(<segment name="A-1"><obstacle m_type="High" m_lane="Middle" Distance="20"/></segment>
               <segment name="A-2"/>)");
    Input::PressKey(Key::Down);
    RunFor(0.4);
    EXPECT_EQ(Controller().getSecondaryProxyWeight(), 0);
    RunTo(14);
    Input::PressKey(Key::Down);
    WatchUntil([] { return Distance() > 24; }, 0.15f);
    EXPECT_GT(Controller().getSecondaryProxyWeight(), 0.7f);
    WatchUntil([] { return Distance() > 55; }, 0.03f);
    EXPECT_LT(Controller().getSecondaryProxyWeight(), 0.01f);
}

TEST_F(RunCameraTest, IsOffBetweenRunsAndStartsEachRunFromItsRestingPose) {
    StartOn(PlainRoad);
    RunFor(2);
    const CameraProxy& follow = *Controller().MainProxy();
    const glm::vec3 resting = follow.Owner().Position() - Runner().CurrentPosition();
    Input::PressKey(Key::Left);
    Dashing::Instance()->RequestInstantDash();
    RunFor(1);
    Runner().KillPlayer();
    WaitForResults();
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Off));
    EXPECT_FALSE(Main().IsEnabled());

    StartRun();
    EXPECT_TRUE(Main().IsEnabled());
    EXPECT_LT(glm::distance(follow.Owner().Position() - Runner().CurrentPosition(), resting), 0.01f);
    WatchFor(1.5, 0.2f);
    EXPECT_EQ(ProxyName(), "follow");
}

TEST_F(RunCameraTest, TheLastRequestWinsEvenInAFrozenGame) {
    StartOn(PlainRoad);
    RunFor(1);
    TimeScaler::SetGame(0);
    CameraStateMachine::SetState(CameraStates::Off);
    CameraStateMachine::SetState(CameraStates::TeamSwapping);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Following));
    RunFor(0.1);
    EXPECT_EQ(ProxyName(), "team swap camera");
    CameraStateMachine::FollowRunner();
    CameraStateMachine::SetState(CameraStates::Dashing);
    RunFor(0.1);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Dashing));
    EXPECT_EQ(ProxyName(), "dash");
    CameraStateMachine::FollowRunner();
    RunFor(0.1);
    EXPECT_EQ(ProxyName(), "follow") << "the runner is not dashing";

    const CameraStateMachine& machine = *CameraStateMachine::Instance();
    const CameraTransition* transition =
        machine.ExtractValidTransitionData(Controller().MainProxy()->Owner());
    EXPECT_EQ(transition->Class().Name(), "SimpleCameraTransition") << "the first one is only for the intro";
}

TEST_F(RunCameraTest, KeepsItsProxyIfNoneServesTheCharacter) {
    StartOn(PlainRoad);
    RunFor(1);
    Scenes::FindObject("Cameras/dash")->Get<CameraProxy>()->m_characterFilter =
        BitFlags32::SelectFlag(CharacterDefines::Type::Fenlo);
    Dashing::Instance()->RequestInstantDash();
    RunFor(0.1);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Dashing));
    EXPECT_EQ(ProxyName(), "follow");
}

class CameraEventCounter : public Component {
    REFLECTED
public:
    void Event_CameraTransitionComplete(CameraTransitions) { ++Count; }
    int Count = 0;
};
DESCRIBE(CameraEventCounter, Component, Event_CameraTransitionComplete)

TEST_F(RunCameraTest, SwingsToTheTeamSwapShotAndAnnouncesItOnce) {
    StartOn(PlainRoad);
    Input::PressKey(Key::Left);
    RunFor(1.5);
    auto& counter = Object::Make("counter").Add<CameraEventCounter>();
    PQEventDispatch::RegisterInterest(EventNames::CameraTransitionComplete, &counter);
    CameraStateMachine::SetState(CameraStates::TeamSwapping);
    WatchFor(0.5, 0.1f);
    EXPECT_EQ(counter.Count, 0);
    WatchFor(1, 0.1f);
    EXPECT_EQ(counter.Count, 1);
    Movement().TriggerFalling();
    RunFor(0.2);
    EXPECT_LT(Main().Owner().Forward().z, -0.9f) << "a landing ends only the shot of the tether";

    CameraStateMachine::FollowRunner();
    RunFor(1.5);
    EXPECT_GT(Main().Owner().Forward().z, 0.9f);
    WatchFor(0.5, 0.01f);
}

TEST_F(RunCameraTest, AFollowMoverOrbitsBelowTheBeamDuringATetherRide) {
    StartOn(PlainRoad);
    CameraStateMachine::SetState(CameraStates::TeamSwapping);
    RunFor(0.5);
    const Object& proxy = Controller().MainProxy()->Owner();
    const glm::vec3 orbit = proxy.Position() - Runner().CurrentPosition();
    Runner().EnableBeamController();
    RunFor(0.1);
    const glm::vec3 target = Runner().GetGrapplexTransform().m_location + glm::vec3(0, -3, 0);
    EXPECT_LT(glm::distance(proxy.Position(), target + orbit), 0.01f);
    EXPECT_LT(glm::distance(proxy.Forward(), glm::normalize(glm::vec3(0, 1, 4) - orbit)), 0.01f);
}

// With the camera to the right of the proxy and turned slightly to the right, the two yaws have opposite
// signs.
TEST_F(RunCameraTest, AShortSwingDoesNotSpinTheView) {
    StartOn(PlainRoad);
    RunFor(1.5);
    const Object& follow = Controller().MainProxy()->Owner();
    Object& shot = Object::Make("shot", &Runner().Owner());
    shot.SetPose(follow.Position() + glm::vec3(0.5f, 0, 0), FromEuler({0, 2, 0}) * follow.Rotation());
    CameraStateMachine::SetIntroCutsceneState(&shot.Add<CameraProxy>());
    RunFrame();
    CameraStateMachine::FollowRunner();
    WatchFor(1, 0.1f);
}

} // namespace
} // namespace Zephrun
