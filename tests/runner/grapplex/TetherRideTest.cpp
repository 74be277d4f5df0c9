#include "content/placeables/Hoop.h"
#include "content/scoring/Dashing.h"
#include "platform/input/Input.h"
#include "platform/window/Screen.h"
#include "platform/world/MeshRenderer.h"
#include "presentation/camera/CameraController.h"
#include "profile/SpriteInventory.h"
#include "runner/animation/CharacterAnimationEvents.h"
#include "tests/SoundLog.h"
#include "tests/runner/grapplex/TetherTest.h"

namespace Zephrun {
namespace {

class TetherRide : public TetherTest {
protected:
    static Object& Whip() { return *Runner().HandBone()->FindChild("whip"); }
    static std::string_view Pose() { return Movement().AnimationEvents()->Get<Animator>()->CurrentState(); }
    static bool HasTetherCamera() { return CameraStateMachine::IsInState(CameraStates::GrapplexFollowing); }

    void ExpectRunningNormally() {
        RunFor(0.6);
        EXPECT_EQ(Movement().CurrentState(), State::Running) << Whereabouts();
        EXPECT_EQ(Runner().CurrentTrack()->TrackType(), Track::Type::Main);
        EXPECT_EQ(Pose(), "Run");
        EXPECT_FALSE(Whip().IsActive());
        EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Following));
    }
};

TEST_F(TetherRide, PullsTheRunnerUpCarriesItToTheEndOfTheBeamAndDropsIt) {
    StartWithTethers(RoadWithPickUp(), 20);
    SoundLog sounds;
    RunUntil([] { return Movement().IsJumpingToGrapplex(); });
    const float beamEnd = Beam().Owner().Position().z + 6 * 30;

    // The body starts where it is, and never stops or turns back.
    for (int frame = 0; frame < 130; ++frame) {
        const glm::vec3 before = Runner().CurrentPosition();
        RunFrame();
        ASSERT_GT(Runner().CurrentPosition().z - before.z, 0.25f) << frame;
        ASSERT_GT(Runner().CurrentPosition().y - before.y, -0.001f) << frame;
    }
    EXPECT_LT(glm::distance(Hanging(), {0, -4.6f, -1.6f}), 0.05f);
    EXPECT_NEAR(Runner().CharacterRigidBody()->Displacement().z * 60, 20 * 1.4f, 0.1f);
    EXPECT_TRUE(HasTetherCamera());
    EXPECT_EQ(Pose(), "Tether");
    EXPECT_LT(glm::distance(Whip().PointToWorld({0, 0, 2}), Runner().GetGrapplexTransform().m_location),
              0.5f);
    EXPECT_EQ(Whip().FindDescendant("grapplex_mesh")->Get<MeshRenderer>()->tint,
              Runner().GrapplexWhipColour());

    RunUntilReleased();
    EXPECT_NEAR(Runner().GetGrapplexTransform().m_location.z, beamEnd, 0.5f);
    EXPECT_TRUE(Whip().IsActive()) << "the tether vanishes in one frame";
    RunUntil([] { return Beam().Segments().empty(); }, 2);
    EXPECT_LT(CameraController::FindMainCamera()->WorldToViewport({0, 8, beamEnd}).z, 0)
        << "the beam vanishes in front of the camera";
    EXPECT_GT(GetStat(Stat::GrapplexDistance_Run), 100);
    RunUntilLanded();
    ExpectRunningNormally();
    EXPECT_EQ(sounds.Take("sounds/run/tether_"), SoundLog::Names({"throw", "glide", "release"}));
    RunUntil([] { return TracksManager::Instance()->CanSpawnGrapplex(); }, 3);
    EXPECT_TRUE(Beam().Segments().empty());
}

TEST_F(TetherRide, TheThrowGoesOnWhereARaisedLaneEnds) {
    StartWithTethers(R"(<segment name="Raised-01" Lanes="Straight 1, Straight 1, Straight 1">
        <use template="track/power_up" m_powerUpType="Grapplex" m_lane="Middle" Distance="27"/></segment>)" +
                     Repeat(PlainRoad, 14));
    RunUntil([] { return Movement().IsJumpingToGrapplex(); });
    float lowest = 2;
    RunUntil([&] {
        lowest = std::min(lowest, Runner().CurrentPosition().y);
        return Runner().isOnGrapplex();
    });
    EXPECT_NEAR(lowest, 2, 0.001f);
}

TEST_F(TetherRide, TheCameraStaysWithTheRunnerOnEveryWayDown) {
    const auto slam = [] { Input::PressKey(Key::Down); };
    const auto dash = [] { Dashing::Instance()->RequestInstantDash(); };
    struct WayDown {
        const char* Name;
        std::function<void()> BeforeTheRide, DuringTheRide, AfterTheRide;
        CameraStates CameraOnTheRoad;
    };
    const WayDown waysDown[] = {
        {"slam", {}, {}, slam, CameraStates::Following},
        {"dash that runs out on the beam", dash, {}, {}, CameraStates::Following},
        {"dash that waits for the release", {}, dash, {}, CameraStates::Dashing},
    };
    StartWithTethers(RoadWithPickUp());
    for (const WayDown& way : waysDown) {
        SCOPED_TRACE(way.Name);
        RunTo(10);
        if (way.BeforeTheRide) way.BeforeTheRide();
        RunUntilRiding();
        if (way.DuringTheRide) way.DuringTheRide();
        HoldKey(Direction::Left);
        RunUntilReleased();
        ReleaseKey();
        if (way.AfterTheRide) way.AfterTheRide();

        float farthestOut = 0, lowest = 1;
        int64_t landingsInTheAir = 0;
        const auto watch = [&] {
            const glm::vec3 position = Runner().CurrentPosition();
            const glm::vec3 onScreen = CameraController::FindMainCamera()->WorldToViewport(position);
            farthestOut = std::max(farthestOut, std::abs(onScreen.x - 0.5f));
            lowest = std::min(lowest, onScreen.y);
            if (position.y > 1)
                landingsInTheAir = Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::Touchdown);
            return position.y < 0.1f;
        };
        RunUntil(watch);
        for (const double landing = Time::Real(); Time::Real() < landing + 0.8; RunFrame()) watch();
        EXPECT_LT(farthestOut, 0.4f);
        EXPECT_GT(lowest, 0.12f) << "the dash meter covers the legs";
        EXPECT_EQ(landingsInTheAir, 0);
        EXPECT_TRUE(CameraStateMachine::IsInState(way.CameraOnTheRoad));

        Runner().KillPlayer();
        WaitForResults();
        StartRun();
    }
}

TEST_F(TetherRide, TheDisplayAsksForADashOnlyAfterTheLanding) {
    StartWithTethers(RoadWithPickUp());
    RunUntilRiding();
    Dashing::Instance()->FillDashMeter();
    RunUntilReleased();
    RunFor(0.4);
    EXPECT_FALSE(IsVisible("firstTap")) << "a tap does nothing in the fall";
    RunUntilLanded();
    RunFor(0.4);
    EXPECT_TRUE(IsVisible("firstTap"));
}

// The runner can still touch something on the road while it is pulled up.
TEST_F(TetherRide, EndsInAFallWhateverTheRunnerHasTouchedOnTheWayUp) {
    StartWithTethers(RoadWithPickUp());
    RunUntilRiding();
    Movement().TriggerSpringJump();
    Movement().ForceDeath();
    RunUntilLanded();
    ExpectRunningNormally();
}

TEST_F(TetherRide, TheHeldArrowKeysSwingTheRunnerWithinHalfASecond) {
    StartWithTethers(RoadWithPickUp());
    RunUntilRiding();
    RunFor(1.3);
    const float fullSwing = 4.6f * std::sin(glm::radians(38.0f));
    for (const auto& [key, x] : {std::pair(Direction::Left, -fullSwing), {Direction::Right, fullSwing}}) {
        HoldKey(key);
        RunFor(0.5);
        EXPECT_NEAR(Hanging().x, x, 0.5f);
        RunFor(0.6);
        EXPECT_NEAR(Hanging().x, x, 0.1f);
    }
    ReleaseKey();
    RunFor(0.6);
    EXPECT_NEAR(Hanging().x, 0, 0.2f);
}

TEST_F(TetherRide, AHeldDragSwingsTheRunnerAndIsNeitherALaneChangeNorATap) {
    StartWithTethers(RoadWithPickUp());
    RunUntilRiding();
    RunFor(1.3);
    Dashing::Instance()->FillDashMeter();
    const glm::vec2 middle = glm::vec2(Screen::Size()) / 2.0f;
    for (const float side : {1.0f, -1.0f}) {
        Input::Device().Press(0, middle);
        RunFrame();
        Input::Device().Move(0, {middle.x * (1 + side / 2), middle.y});
        RunFor(1);
        EXPECT_GT(Hanging().x * side, 2.5f);
        EXPECT_FALSE(IsVisible("firstTap")) << "asks for a dash that cannot start here";
        if (side > 0) Input::Device().Lift(0);
    }
    RunUntilLanded();
    const auto lane = Runner().CurrentLane();
    RunFor(0.3);
    Input::Device().Lift(0);
    RunFor(0.5);
    EXPECT_EQ(Runner().CurrentLane(), lane);
    EXPECT_FALSE(Dashing::IsDashing());
}

TEST_F(TetherRide, ASpriteLengthensTheBeamAndIsLitDuringTheRide) {
    const std::string wall =
        R"(<segment name="Wall-01"><obstacle m_type="Block" m_lane="Middle" Distance="5"/>
                                  <obstacle m_type="Block" m_lane="Middle" Distance="20"/></segment>)";
    SetRoad(Repeat(PlainRoad, 7) + RoadWithPickUp(wall) + Repeat(wall, 4));
    Start();
    SetChance(100);
    SetRunSpeed(26);
    const auto sprite = EquipSprite("swing", SpriteType::Durable, 14);
    StartRun();
    EXPECT_FALSE(sprite->IsActive());
    RunUntilRiding();
    EXPECT_TRUE(sprite->IsActive());
    const float start = Beam().Owner().Position().z;
    RunUntilReleased();
    EXPECT_NEAR(Runner().GetGrapplexTransform().m_location.z - start, (6 + 17) * 30, 1);
    EXPECT_FALSE(sprite->IsActive());
    RunUntilLanded();
    ExpectRunningNormally();
}

TEST_F(TetherRide, ASpriteAddsAsManyMetresAsItPromises) {
    StartWithTethers(RoadWithPickUp());
    const auto metresOfRide = [this] {
        RunUntilRiding();
        RunUntilReleased();
        return static_cast<float>(GetStat(Stat::GrapplexDistance_Run));
    };
    const float usual = metresOfRide();
    Runner().KillPlayer();
    WaitForResults();
    const auto sprite = EquipSprite("swing", SpriteType::Consumable);
    StartRun();
    EXPECT_NEAR(metresOfRide() - usual, std::stof(sprite->EffectString()), 5);
}

TEST_F(TetherRide, StandsStillInAPauseAndLeavesNothingToTheNextRunAfterAQuit) {
    StartWithTethers(RoadWithPickUp());
    RunUntilRiding();
    HoldKey(Direction::Right);
    RunFor(0.3);
    const glm::vec3 pulled = Hanging();
    Tap("pause");
    WaitForPages();
    const glm::vec3 paused = Runner().CurrentPosition();
    RunFor(0.5);
    EXPECT_EQ(Runner().CurrentPosition(), paused);
    Tap("quit");
    WaitForResults();
    ReleaseKey();

    StartRun();
    ExpectRunningNormally();
    RunUntilRiding();
    HoldKey(Direction::Right);
    RunFor(0.3);
    EXPECT_NEAR(Hanging().x, pulled.x, 0.1f);
    EXPECT_NEAR(Hanging().y, pulled.y, 0.1f);
    RunUntilLanded();
    ExpectRunningNormally();
}

TEST_F(TetherRide, AThrowThatFindsNoBeamLeavesTheRunnerOnTheRoad) {
    StartOn(PlainRoad);
    Movement().TriggerJumpToGrapplex();
    RunFor(0.4);
    ExpectRunningNormally();
}

TEST_F(TetherRide, AThrowInAJumpLetsTheRunnerComeDown) {
    StartOn(PlainRoad);
    Swipe(Direction::Up);
    RunUntil([] { return Runner().CurrentPosition().y > 1.9f; }, 1);
    Movement().TriggerJumpToGrapplex();
    RunFor(0.2);
    EXPECT_TRUE(Movement().IsJumpingToGrapplex());
    EXPECT_LT(Runner().CurrentPosition().y, 1.5f);
}

TEST_F(TetherRide, ADashPadCancelsTheThrow) {
    StartWithTethers(R"(<segment name="A-01">)" + std::string(PickUp) +
                     R"(<use template="track/dash_pad" m_lane="Middle" Distance="18"/></segment>)" +
                     Repeat(PlainRoad, 9));
    RunTo(90);
    ExpectRunningNormally();
}

TEST_F(TetherRide, ASwipeAtThePickUpDoesNotCancelTheThrow) {
    StartWithTethers(RoadWithPickUp());
    RunTo(12);
    // At this rate the swipe fits between the contact and the next physics step.
    SetFrameRate(1000);
    RunUntil([] { return GetStat(Stat::UsedGrapplex_Run) == 1; }, 1);
    Swipe(Direction::Up);
    ASSERT_EQ(Movement().CurrentState(), State::Running);
    SetFrameRate(60);
    RunFor(0.4);
    EXPECT_TRUE(Runner().isOnGrapplex());
}

TEST_F(TetherRide, KeepsItsCameraWhenADashEndsAndLosesItInASlam) {
    StartWithTethers(RoadWithPickUp(), 14);
    RunTo(0);
    Dashing::Instance()->RequestInstantDash();
    RunUntilRiding();
    RunUntil([] { return !Dashing::IsDashing(); });
    RunFor(0.1);
    ASSERT_TRUE(Runner().isOnGrapplex());
    EXPECT_TRUE(HasTetherCamera());

    RunUntilReleased();
    RunFor(0.1);
    Swipe(Direction::Down);
    RunUntil([] { return Movement().IsRolling(); }, 3);
    RunFor(0.5);
    ExpectRunningNormally();
}

TEST_F(TetherRide, StartsFromAJumpOrALaneChange) {
    StartWithTethers(R"(<segment name="A-01">
        <use template="track/power_up" m_powerUpType="Grapplex" m_lane="Middle" position="0 1.5 15"/></segment>)" +
                     Repeat(PlainRoad, 16));
    RunTo(5);
    Swipe(Direction::Up);
    RunTo(12);
    HoldKey(Direction::Left);
    RunUntilRiding();
    ReleaseKey();
    RunUntilLanded();
    ExpectRunningNormally();
    EXPECT_NEAR(Runner().CurrentPosition().x, 0, 0.01f);
    Swipe(Direction::Right);
    RunFor(0.5);
    EXPECT_NEAR(Runner().CurrentPosition().x, TrackPiece::Width, 0.01f);
}

TEST_F(TetherRide, FromARailCountsNoRailDistance) {
    StartWithTethers(R"(<segment name="A-01" m_type="Rail">)" + std::string(PickUp) + "</segment>" +
                     Repeat(R"(<segment name="Rail-01" m_type="Rail"/>)", 14));
    RunUntilRiding();
    RunFrame();
    const int64_t onRails = GetStat(Stat::RailGrindDistance_Run);
    RunFor(2);
    EXPECT_EQ(GetStat(Stat::RailGrindDistance_Run), onRails);
    RunUntilLanded();
    RunFor(0.5);
    EXPECT_TRUE(Runner().isOnRails());
    EXPECT_NEAR(Runner().CurrentPosition().y, 0, 0.01f);
}

TEST_F(TetherRide, TheWorldMovesToTheOriginOnlyAfterTheLanding) {
    SetRoad(RoadWithPickUp());
    Start();
    SetChance(100);
    SetRunSpeed(26);
    SetJunctionInterval(4);
    StartRun();
    RunUntilRiding();
    float z = Runner().CurrentPosition().z;
    RunUntil(
        [&] { return Runner().CurrentPosition().z < std::exchange(z, Runner().CurrentPosition().z) - 9; });
    EXPECT_FALSE(Runner().isOnGrapplex() || Runner().isInAir());
    ExpectRunningNormally();
}

class TetherAndForks : public TetherTest, public testing::WithParamInterface<float> {};

TEST_P(TetherAndForks, NoForkIsLaidBelowABeamOrItsLanding) {
    SetRoad(Repeat(PlainRoad, 8) + R"(<segment name="PickUp-01">)" + std::string(PickUp) + "</segment>");
    Start();
    SetChance(100);
    SetRunSpeed(26);
    SetTeam(Courier::Fenlo, Courier::Velko, Courier::Pella);
    SetJunctionInterval(GetParam());
    StartRun();
    RunTo(250);
    int forks = 0;
    for (const auto& segment : TracksManager::Instance()->GetTrack(Track::Type::Main)->Segments())
        forks += segment->IsFork();
    EXPECT_EQ(forks + !Beam().Segments().empty(), 1) << "either a fork or a beam";
}

// The junction is due before or after the pick-up is laid.
INSTANTIATE_TEST_SUITE_P(, TetherAndForks, testing::Values(1.0f, 6.0f));

// --- The way down ---

struct Ground {
    const char* Name;
    const char* Segments;
    float Speed;
    TouchDriver::Direction Swing;
};

class TetherLanding : public TetherTest, public testing::WithParamInterface<Ground> {};

TEST_P(TetherLanding, KeepsMovingForwardAndLeavesASecondToReact) {
    // The pick-up is out of sight at first, so the road below its beam is laid during the run.
    StartWithTethers(Repeat(PlainRoad, 7) + RoadWithPickUp(GetParam().Segments), GetParam().Speed);
    RunUntilRiding();
    HoldKey(GetParam().Swing);
    RunUntilReleased();
    while (Runner().CurrentPosition().y > 6) {
        const float speed = Runner().CharacterRigidBody()->Displacement().z * 60 / GetParam().Speed;
        ASSERT_NEAR(speed, 1, 0.5f) << "at height " << Runner().CurrentPosition().y;
        RunFrame();
    }
    RunUntilLanded();
    for (int frame = 0; frame < 60; ++frame) {
        RunFrame();
        ASSERT_LT(Runner().CharacterRigidBody()->Displacement().y, 1.1f) << Whereabouts();
    }
    EXPECT_FALSE(Movement().IsDeadState()) << Whereabouts();
    EXPECT_FALSE(Runner().Invincibility().Invincible()) << "stumbled";
}

constexpr const char* tetherGaps = R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap"/>)";
constexpr const char* tetherWalls = R"(<segment name="Low-01"/>
    <segment name="High-01" Lanes="Straight 2, Straight 1, Straight 2">
      <obstacle m_type="HeightGapBlocker" m_lane="Left" Distance="0"/>
      <obstacle m_type="HalfHeightGapBlocker" m_lane="Middle" Distance="0"/>
      <obstacle m_type="HeightGapBlocker" m_lane="Right" Distance="0"/></segment>)";
constexpr const char* tetherTerraces =
    R"(<segment name="High-01" Lanes="Straight 2, Straight 2, Straight 2"/><segment name="Low-01"/>)";
constexpr const char* tetherHazards = R"(<segment name="Hazards-01">
    <obstacle m_type="Block" m_lane="Left" Distance="2"/><obstacle m_type="Low" m_lane="Left" Distance="12"/>
    <use template="track/crab" m_lane="Left" Distance="22"/></segment>)";
constexpr auto tetherLeft = TouchDriver::Direction::Left;
constexpr auto tetherRight = TouchDriver::Direction::Right;

INSTANTIATE_TEST_SUITE_P(, TetherLanding,
                         testing::Values(Ground{"GapsSlow", tetherGaps, 14, tetherLeft},
                                         Ground{"GapsFast", tetherGaps, 26, tetherRight},
                                         Ground{"WallsSlow", tetherWalls, 14, tetherRight},
                                         Ground{"WallsFast", tetherWalls, 26, tetherLeft},
                                         Ground{"Terraces", tetherTerraces, 14, tetherLeft},
                                         Ground{"HazardsSlow", tetherHazards, 14, tetherLeft},
                                         Ground{"HazardsFast", tetherHazards, 26, tetherLeft}),
                         [](const auto& info) { return info.param.Name; });

TEST_F(TetherRide, AFallAfterARejoinDoesNotHoverJustAboveTheRoad) {
    StartOn(PlainRoad);
    SetRunSpeed(0);
    RunFor(0.1);
    Body& body = *Runner().CharacterRigidBody();
    Movement().RejoinTrack(body.Position(), TrackPiece::Lane::Any);
    body.SetPosition(body.Position() + glm::vec3(0, 0.015f, 0));
    Movement().TriggerFalling();
    RunFor(0.2);
    EXPECT_EQ(Movement().CurrentState(), State::Running);
}

// --- The sections ---

class TetherSections : public TetherTest {
protected:
    struct Shares {
        float Collected;
        float InTheMiddle;
    };

    // Rides the next beam, and returns shares of its rings, orbs and hoops.
    Shares Ride(bool steers) {
        RunUntilRiding();
        std::vector<glm::vec3> places;
        for (const auto* streak : Beam().Owner().GetAllInSubtree<LightWeightRingStreak>()) {
            for (const Ring& ring : streak->Rings()) places.push_back(ring.Position());
        }
        for (const Hoop* hoop : Beam().Owner().GetAllInSubtree<Hoop>())
            places.push_back(hoop->Owner().Position());
        const auto inTheMiddle = std::ranges::count_if(places, [](const glm::vec3& place) {
            return std::abs(place.x - Beam().Owner().Position().x) < 1.5f;
        });

        const int64_t before = Collected();
        while (Runner().isOnGrapplex()) steers ? SteerToRings() : RunFrame();
        RunUntilLanded();
        if (const float x = Runner().CurrentPosition().x; std::abs(x) > 1)
            Swipe(x < 0 ? Direction::Right : Direction::Left);
        const auto total = static_cast<float>(places.size());
        return {static_cast<float>(Collected() - before) / total, static_cast<float>(inTheMiddle) / total};
    }

    static int64_t Collected() {
        return GetStat(Stat::RingsCollected_Run) + GetStat(Stat::OrbsCollected_Run) +
               GetStat(Stat::EnteredHoop_Run);
    }
};

TEST_F(TetherSections, GiveEverythingToAPlayerWhoSteersAtTopSpeedAndLittleToOneWhoDoesNot) {
    SetRoad(R"(<segment name="PickUp-01">)" + std::string(PickUp) + "</segment>");
    Start();
    SetChance(0); // a beam that is laid before the run would not count
    SetRunSpeed(26);
    const auto sections = TemplateGroups::Load(TemplateGroups::Group::Grapplex);
    TracksManager::Instance()->SetOrderedGameplayForTrack(Track::Type::Grapplex, sections, true, true);
    StartRun();
    SetChance(100);
    for (const Ref<TemplateSection>& section : sections) {
        SCOPED_TRACE(section->Owner().Name());
        ASSERT_EQ(std::ssize(section->TemplateSegments()), Runner().CalcGrapplexTrackLength());
        const Shares shares = Ride(true);
        EXPECT_EQ(shares.Collected, 1);
        EXPECT_LT(shares.InTheMiddle, 0.5f);
    }
    ReleaseKey();
    const Shares idle = Ride(false);
    EXPECT_NEAR(idle.Collected, idle.InTheMiddle, 0.1f);
}

} // namespace
} // namespace Zephrun
