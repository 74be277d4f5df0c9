#include "tests/runner/motion/MovementTest.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/world/MeshRenderer.h"
#include "profile/PlayerStateWriter.h"
#include "runner/character/BonusReviveController.h"
#include "shell/text/PQLanguage.h"
#include "ui/stacks/OverlaySystem.h"

using namespace Zephrun;

namespace {

class DeathEventLog : public Component {
    REFLECTED
public:
    std::string Events;

protected:
    void OnCreate() override {
        PQEventDispatch::RegisterInterest(EventNames::OnPlayerDeath, this);
        PQEventDispatch::RegisterInterest(EventNames::OnRevive, this);
        PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    }

private:
    void Event_OnPlayerDeath(PlayerStateWriter&) { Events += "death "; }
    void Event_OnRevive() { Events += "revive "; }
    void Event_EndRunning(PlayerStateWriter&, const std::string& reason) { Events += reason; }
};

DESCRIBE(DeathEventLog, Component, Event_OnPlayerDeath, Event_OnRevive, Event_EndRunning)

} // namespace

class DeathStatesTest : public MovementTest {
protected:
    void StartAs(CharacterDefines::Type character, std::string_view road) {
        SetRoad(road);
        Start();
        PlayerStateWriter writer("Choosing the runner");
        writer.PlayerState.SetCharacterSlots(
            std::array{CharacterDefines::Type::None, character, CharacterDefines::Type::None});
        writer.Dispose();
        SetRunSpeed(14);
        StartRun();
        m_log = &Team::Instance()->Owner().Add<DeathEventLog>();
        Record();
    }
    void RunUntilDead() {
        RunUntil([] { return !Runner().IsAlive(); }, 15);
    }

    Ref<DeathEventLog> m_log;
};

namespace {

struct DeathCase {
    std::string Name;
    std::string Road;
    std::optional<float> JumpAt;
    std::vector<MainTrackMovementController::State> StatesBeforeDecision;
    MainTrackMovementController::CauseOfDeath Cause;
};

} // namespace

class DeathCasesTest : public DeathStatesTest, public testing::WithParamInterface<DeathCase> {
public:
    static std::vector<DeathCase> Cases() {
        const std::string wall = R"(<segment name="Wall-01" Lanes="Straight, Straight 2, Straight">
            <obstacle m_type="HeightGapBlocker" m_lane="Middle" Distance="0"/></segment>)";
        const std::string lowWall = R"(<segment name="Wall-01" Lanes="Straight, Straight 1, Straight">
            <obstacle m_type="HalfHeightGapBlocker" m_lane="Middle" Distance="0"/></segment>)";
        const std::string blockAfterGap = R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap">
            <obstacle m_type="High" m_lane="Middle" Distance="19"/></segment>)";
        const std::string gap(GapRoad);
        const Cause onTrack = Cause::DeathOnTrack;
        return {
            {"RunIntoAGap", gap, {}, {Running, RunIntoGap}, Cause::DeathFall},
            {"JumpTooEarly", gap, 4, {Running, Jumping, Falling, DeathFalling}, Cause::DeathFall},
            {"Crash", RoadWithObstacle("Block"), {}, {Running, DeathRebounding, DeathLayingOnTrack}, onTrack},
            {"CrashIntoAWall",
             wall,
             {},
             {Running, DeathRebounding, DeathLayingOnTrack},
             Cause::DeathTallCollision},
            {"HeadFirst",
             RoadWithObstacle("High"),
             12,
             {Running, Jumping, DeathRebounding, DeathLayingOnTrack},
             onTrack},
            {"ClipWithoutRings",
             RoadWithObstacle("Block"),
             13,
             {Running, Jumping, DeathTrip, DeathLayingOnTrack},
             onTrack},
            {"ClipAWallWithoutRings",
             lowWall,
             -1.7f,
             {Running, Jumping, DeathRebounding, DeathLayingOnTrack},
             Cause::DeathTallCollision},
            {"ReboundIntoAGap",
             blockAfterGap,
             9.5f,
             {Running, Jumping, DeathRebounding, DeathFalling},
             Cause::DeathFall},
        };
    }
};

TEST_P(DeathCasesTest, EndsTheRunAfterOneDeathEvent) {
    const DeathCase& death = GetParam();
    StartAs(CharacterDefines::Type::Velko, death.Road);
    if (death.JumpAt) {
        RunTo(*death.JumpAt);
        Swipe(Direction::Up);
    }
    RunUntilDead();
    States expected = death.StatesBeforeDecision;
    expected.push_back(DecideResurrection);
    EXPECT_EQ(m_states, expected);
    EXPECT_EQ(Movement().CauseOfDeathValue(), death.Cause);
    EXPECT_EQ(GetStat(Stat::Deaths_Run), 1);
    WaitForResults();
    EXPECT_EQ(m_log->Events, "death Completed");
}

INSTANTIATE_TEST_SUITE_P(Deaths, DeathCasesTest, testing::ValuesIn(DeathCasesTest::Cases()),
                         [](const auto& test) { return test.param.Name; });

TEST_F(DeathStatesTest, AGapCanBeJumpedFromEitherEndOfTheTakeOffZone) {
    StartAs(CharacterDefines::Type::Velko, GapRoad);
    for (const float takeOff : {8.0f, 90 + 11.0f}) {
        RunTo(takeOff);
        Swipe(Direction::Up);
    }
    RunTo(120);
    EXPECT_EQ(m_states, (States{Running, Jumping, Running, Jumping, Running}));
}

TEST_F(DeathStatesTest, ASwipeInTheVeryStepInWhichTheGapBeginsStillJumps) {
    StartOn(GapRoad);
    SetFrameRate(1000); // so that the swipe fits between two physics steps
    RunUntil([] { return Movement().IsDeathPending(); });
    Swipe(Direction::Up);
    ASSERT_EQ(Movement().CurrentState(), Running);
    SetFrameRate(60);
    Record();
    RunTo(30);
    EXPECT_EQ(m_states, (States{Running, Jumping, Running}));
}

TEST_F(DeathStatesTest, AnInvincibleRunnerThatMeetsAWallJumpsOntoIt) {
    StartOn(WallRoad);
    // The wall begins at 30 and again 60 further on.
    for (const float invincibleFrom : {20.0f, 89.0f}) {
        RunTo(invincibleFrom - 1);
        if (invincibleFrom > 30) Swipe(Direction::Up);
        RunTo(invincibleFrom);
        Runner().Invincibility().SetInvincible(true);
        Record();
        RunTo(invincibleFrom + 15);
        EXPECT_NEAR(Position().y, 4, 0.001f);
        EXPECT_LT(LargestVerticalMove(), 0.6f);
    }
    EXPECT_EQ(m_states, (States{Jumping, DashFixedJump, Running}));
}

TEST_F(DeathStatesTest, ACrashInTheAirBesideARaisedLaneEndsOnTheGround) {
    StartOn(R"(<segment name="A-01" Lanes="Straight 1, Straight, Straight"/>)");
    RunTo(5);
    Swipe(Direction::Up);
    RunUntil([] { return Position().y > 1.9f; });
    Movement().ForceDeath();
    RunUntilState(DeathLayingOnTrack);
    EXPECT_NEAR(Runner().CharacterRigidBody()->Position().y, 0, 0.001f);
}

TEST_F(DeathStatesTest, ARunnerWhoDiesDuringALaneChangeLiesInsideOneLane) {
    constexpr float headRadius = 0.3f;
    StartOn(PlainRoad);
    for (const bool tripsForward : {false, true}) {
        RunTo(5);
        Swipe(Direction::Right);
        RunUntil([] { return Position().x > 0.55f * TrackPiece::Width; });
        Movement().TriggerDeathState(tripsForward);
        RunUntilState(DeathLayingOnTrack);
        RunFor(0.9);
        EXPECT_NEAR(Position().x, TrackPiece::Width, 0.02f);
        EXPECT_NEAR(Runner().HeadBone()->Position().x, TrackPiece::Width,
                    0.5f * TrackPiece::Width - headRadius);
        WaitForResults();
        StartRun();
    }
}

TEST_F(DeathStatesTest, ACrashInTheAirIntoAWallEndsOnTheGroundBeforeIt) {
    StartOn(WallRoad, 26);
    RunTo(19); // then the body is nearer to the wall's top than to the ground
    Swipe(Direction::Up);
    RunUntilState(DeathLayingOnTrack);
    EXPECT_NEAR(Runner().CharacterRigidBody()->Position().y, 0, 0.001f);
}

TEST_F(DeathStatesTest, ARunnerWhoClipsTheTopOfAWallIsThrownBack) {
    StartOn(R"(<segment name="Plain-01"/><segment name="Plain-02"/>
               <segment name="Wall-01" Lanes="Straight, Straight 1, Straight">
                 <obstacle m_type="HalfHeightGapBlocker" m_lane="Middle" Distance="0"/></segment>)",
            26);
    RunTo(55);
    Swipe(Direction::Up);
    RunUntilState(DeathLayingOnTrack); // the body was nearer to the wall's top than to the ground
    EXPECT_NEAR(Runner().CharacterRigidBody()->Position().y, 0, 0.001f);
    EXPECT_LT(Distance(), 60 - 2);
}

TEST_F(DeathStatesTest, ATripJustAboveTheGroundEndsBeforeTheWall) {
    StartOn(WallRoad);
    RunTo(20);
    Swipe(Direction::Up);
    RunTo(28.5f); // the body is nearer to the ground than to the wall's top
    Movement().TriggerDeathState(/*tripForward*/ true);
    RunUntilState(DeathLayingOnTrack);
    EXPECT_NEAR(Distance(), 30, 0.2f);
}

TEST_F(DeathStatesTest, ARunnerWhoTripsOverAGapLiesDownBeyondIt) {
    StartOn(GapRoad);
    RunTo(4);
    Swipe(Direction::Up);
    RunTo(12.5f); // low above the gap
    Movement().TriggerDeathState(/*tripForward*/ true);
    RunUntilState(DeathLayingOnTrack);
    EXPECT_NEAR(Distance(), 18, 0.3f);
    EXPECT_NEAR(Runner().CharacterRigidBody()->Position().y, 0, 0.001f);
}

TEST_F(DeathStatesTest, WithoutARemainingReviveTheRunEndsWithoutADecision) {
    StartAs(CharacterDefines::Type::Velko, RoadWithObstacle("Block"));
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::PaidRevive, Runner().MaxNumRevives());
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::FreeVideoRevive, Runner().MaxNumAdRevives());
    RunUntilState(DeathRebounding);
    const float crash = Distance();
    RunUntilState(DeathLayingOnTrack);
    EXPECT_LT(Distance(), crash - 1);
    EXPECT_NEAR(Position().y, 0, 0.001f);
    RunFor(0.9);
    EXPECT_EQ(m_log->Events, "");
    RunFor(0.2);
    EXPECT_EQ(m_log->Events, "death Completed");
    EXPECT_EQ(m_states.back(), DeathLayingOnTrack);
}

TEST_F(DeathStatesTest, AReviveAfterAFallContinuesBeyondTheGapOnAClearedTrack) {
    StartAs(CharacterDefines::Type::Velko, R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap">
        <obstacle m_type="Block" m_lane="Middle" Distance="28"/></segment><segment name="Plain-01"/>)");
    RunTo(4);
    Runner().DoStumble(); // its invincibility must not shorten that of the revive
    Swipe(Direction::Up);
    RunUntilState(DeathFalling);
    RunFor(1.9);
    Movement().Resurrect();
    RunUntilState(Running);
    EXPECT_NEAR(Distance(), 18, 0.2f);
    EXPECT_NEAR(Position().y, 0, 0.001f);
    EXPECT_FALSE(Runner().CurrentSegment()->TrackObstacles().at(0)->IsActiveAndEnabled());
    EXPECT_NEAR(Movement().SpeedMultiplier(), Tuning().m_speedMultiplierOnRevive.m_minSpeed, 0.05f);
    RunFor(2);
    EXPECT_EQ(Movement().SpeedMultiplier(), 1);
    EXPECT_TRUE(Runner().Invincibility().Invincible());
    EXPECT_EQ(m_log->Events, "revive ");
}

TEST_F(DeathStatesTest, AWhiteFlashHidesTheReviveAndShowsTheRunnerWhenItClears) {
    using enum CharacterDefines::Type;
    SetRoad(RoadWithObstacle("Block"));
    Start();
    for (const auto runner : {Velko, Fenlo}) { // Fenlo's revive is animated
        SetTeam(None, runner, None);
        StartRun();
        RunUntil([] { return Movement().IsWaitingForRevive(); });
        if (runner == Velko) Movement().Resurrect();
        const auto* flash = Scenes::FindObject("Bloom/group")->Get<CanvasGroup>();
        const Ref<TrackObstacle> obstacle = Runner().CurrentSegment()->TrackObstacles().at(0);
        float lastOpacity = 0;
        for (; obstacle->IsActiveAndEnabled(); RunFrame()) lastOpacity = flash->alpha;
        EXPECT_EQ(lastOpacity, 1);
        const auto* body = Runner().RenderableObject()->FindDescendant("body")->Get<MeshRenderer>();
        int shownFrames = 0;
        while (body->IsEnabled()) {
            RunFrame();
            shownFrames += flash->alpha < 0.2f;
        }
        EXPECT_GT(shownFrames, 15);
        Runner().KillPlayer();
        WaitForResults();
    }
}

TEST_F(DeathStatesTest, FenloRevivesOnceInEachRun) {
    StartAs(CharacterDefines::Type::Fenlo, RoadWithObstacle("Block"));
    for (int run = 0; run < 2; ++run) {
        RunUntilState(AnimatedResurrecting);
        RunFor(0.5);
        EXPECT_TRUE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_freerevive));
        RunUntilDead();
        EXPECT_EQ(std::exchange(m_log->Events, ""), "death revive death Completed");
        EXPECT_EQ(GetStat(Stat::FreeCharacterAbilityRevive_Run), 1);
        EXPECT_EQ(GetStat(Stat::UsedRevive_Run), 1);
        WaitForResults();
        StartRun();
    }
}

TEST_F(DeathStatesTest, FenloFliesOutOfAGapAndCanBeSteeredAgain) {
    StartAs(CharacterDefines::Type::Fenlo, GapRoad);
    RunUntilState(AnimatedResurrecting);
    RunFor(Runner().AnimationController().ReviveFromGapAnimDuration() / 2);
    EXPECT_NEAR(Distance(), 15, 0.3f);
    RunUntilState(Running);
    EXPECT_NEAR(Distance(), 18, 0.2f);
    Swipe(Direction::Left);
    RunFor(0.5);
    EXPECT_NEAR(Position().x, -TrackPiece::Width, 0.001f);
}

TEST_F(DeathStatesTest, FenloRisesFromWhereHeLies) {
    StartAs(CharacterDefines::Type::Fenlo, PlainRoad);
    RunTo(5);
    Swipe(Direction::Right);
    RunUntil([] { return Position().x > 0.55f * TrackPiece::Width; });
    Movement().ForceDeath();
    RunUntilState(DeathLayingOnTrack);
    EXPECT_LT(Position().x, 0.95f * TrackPiece::Width); // still on its way to the middle of the lane
    Record();
    RunUntilState(Running);
    EXPECT_LT(LargestSidewaysMove(), 0.03f);
    EXPECT_NEAR(Position().x, TrackPiece::Width, 0.001f);
}

TEST_F(DeathStatesTest, OnlyACharactersFirstEnabledSetupGrantsBonusRevives) {
    Start();
    using Type = CharacterDefines::Type;
    BonusReviveController& revives = *BonusReviveController::Instance();
    EXPECT_FALSE(revives.GetName(Type::Fenlo).value().empty());
    EXPECT_FALSE(revives.GetName(Type::Velko));
    revives.m_characterSetups = {
        {{true, Type::Fenlo}, 2}, {{true, Type::Fenlo}, 5}, {{false, Type::Pella}, 1}};
    for (const auto& [character, expected] :
         {std::pair(Type::Fenlo, 2), {Type::Pella, 0}, {Type::Velko, 0}}) {
        revives.Reset(character);
        int granted = 0;
        while (granted < 9 && revives.UseCharacterBonusRevive(character)) ++granted;
        EXPECT_EQ(granted, expected);
    }
}

TEST_F(DeathStatesTest, AnUnknownAbilityNameIsLoggedAndKeepsTheOldText) {
    Start();
    BonusReviveController& revives = *BonusReviveController::Instance();
    revives.m_characterSetups.push_back({{.m_abilityNameStringID = "NO_SUCH_TEXT", .m_abilityName = "old"}});
    revives.UpdateStrings(*PQLanguage::Strings());
    EXPECT_EQ(revives.m_characterSetups.front().m_abilityName,
              revives.GetName(CharacterDefines::Type::Fenlo));
    EXPECT_EQ(revives.m_characterSetups.back().m_abilityName, "old");
    EXPECT_EQ(TakeErrors().size(), 1u);
}
