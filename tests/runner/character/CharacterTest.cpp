/*
 * Puts one runner through hits, modes, dashes, deaths and restarts, and checks its state after set
 * stretches of game time. The tests trigger an event directly on the runner, its movement or the
 * team, and then let frames pass so that timers, blinking and colliders follow from the normal
 * update. Two of them kill the runner and send StartRunning to the same instance, where anything
 * left of the old run would show.
 */
#include "content/abilities/Magnetizer.h"
#include "content/scoring/Combo.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "platform/world/MeshRenderer.h"
#include "presentation/world/CharacterShadow.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "shell/flow/PauseSystem.h"
#include "tests/RunTest.h"
#include "tests/SoundLog.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;

class RunningCharacter : public RunTest {
protected:
    static bool IsShown() {
        return Runner().Owner().FindDescendant("body")->Get<MeshRenderer>()->IsEnabled();
    }
    static bool HasBubble() { return Runner().Owner().FindDescendant("shield")->IsActive(); }
    static bool IsInvincible() { return Runner().Invincibility().Invincible(); }
    static void StartAllModes() {
        Runner().SetMagnetMode(true, MagneticObject::Rings);
        Runner().SetShieldMode(true);
        Runner().SetScoreDoublerMode(true);
    }
    // The flags add up as integers from 0 to 3; the sum does not tell which modes are on.
    static int ActiveModes() {
        return Runner().IsInMagnetMode() + Runner().IsInShieldMode() + Runner().IsInScoreDoublerMode();
    }
    // Waits for the dead state, so a revive that follows meets a runner that has really died.
    void Die() {
        Movement().ForceDeath();
        RunUntil([] { return Movement().IsDeadState(); });
    }
};

TEST_F(RunningCharacter, AHitCostsTheShieldThenTheRingsThenTheLife) {
    StartOn(PlainRoad);
    Score().SetCurrentHeldRings(7);
    // Starts a combo, so that the drop to 0 after the hit can be seen.
    Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
    Runner().SetShieldMode(true);
    EXPECT_TRUE(HasBubble());
    Runner().TakeSoftHit(false);
    EXPECT_EQ(Combo::Instance()->ComboCount(), 0);
    EXPECT_EQ(GetStat(Stat::DamageAvoidedDistance_Run), 0);
    RunFor(0.3);
    EXPECT_FALSE(Runner().IsInShieldMode() || HasBubble());
    // The shield took the whole hit: all 7 rings are still there, and only the next hit takes
    // them.
    EXPECT_EQ(Score().CurrentHeldRings(), 7);

    Runner().TakeSoftHit(false);
    RunFor(0.1);
    EXPECT_EQ(Score().CurrentHeldRings(), 0);
    EXPECT_FALSE(Movement().IsDeadState());

    // With neither shield nor rings left, this hit costs the life.
    Runner().TakeSoftHit(true);
    RunFor(0.1);
    EXPECT_EQ(Movement().CurrentState(), State::DeathTrip);
}

TEST_F(RunningCharacter, InvincibilityBlinksAndIsNotExtendedByAStumble) {
    StartOn(PlainRoad);
    Runner().Revive();
    for (int frame = 0; frame < 30; ++frame) { // while the flash of the revive clears
        RunFrame();
        EXPECT_TRUE(IsShown());
    }
    RunFor(0.15);
    EXPECT_FALSE(IsShown());
    // Counted from the end of the 30 frames, the stumble comes at 0.15 + 2.35 = 2.5 s. The runner
    // is still protected at 3.4 s and no longer at 3.6 s, so the protection of the revive runs out
    // on its own schedule and the stumble does not restart it.
    RunFor(2.35);
    Runner().DoStumble();
    RunFor(0.9);
    EXPECT_TRUE(IsInvincible() && Runner().Invincibility().JustRespawned);
    RunFor(0.2);
    EXPECT_FALSE(IsInvincible() || Runner().Invincibility().JustRespawned);
    EXPECT_TRUE(IsShown());
}

TEST_F(RunningCharacter, IsShownDuringAPauseThatBeginsWhileItBlinks) {
    StartOn(PlainRoad);
    Runner().DoStumble();
    // The pause has to begin in a hidden phase of the blinking; otherwise the body would be shown
    // anyway and the test would prove nothing.
    RunUntil([] { return !IsShown(); });
    PauseSystem::Instance()->ForceUnpauseCountdown();
    RunFor(0.1);
    EXPECT_TRUE(IsShown());
}

TEST_F(RunningCharacter, ModesLastTheirGameTimeAndEndAtARevive) {
    StartOn(PlainRoad);
    CharacterParameters& parameters = CharacterDefaultParameters::Instance()->m_characterParameters;
    // Durations of 1, 2 and 3 s make the modes end one after another. The remaining time is a
    // fraction of the duration: after 1.5 s the doubler has 1.5 / 3 = 0.5 left.
    parameters.m_magnetModeDuration = 1;
    parameters.m_shieldModeDuration = 2;
    parameters.m_scoreDoublerModeDuration = 3;
    StartAllModes();
    EXPECT_EQ(Runner().ScoreDoublerModeRemaining(), 1);
    RunFor(1.5);
    EXPECT_TRUE(!Runner().IsInMagnetMode() && Runner().IsInShieldMode());
    EXPECT_NEAR(Runner().ScoreDoublerModeRemaining(), 0.5f, 0.02f);

    PauseSystem::Instance()->ForceUnpauseCountdown();
    // A second passes in the pause. If it counted, the shield would be at 2.5 of its 2 s and gone;
    // both modes are still on, so only game time counts.
    RunFor(1);
    EXPECT_EQ(ActiveModes(), 2);
    RunUntil([] { return !Runner().IsInShieldMode(); });
    // The shield ends after 2 s of game time, which leaves the doubler (3 - 2) / 3 of its time.
    EXPECT_NEAR(Runner().ScoreDoublerModeRemaining(), 1 / 3.0f, 0.02f);

    StartAllModes();
    Runner().Revive();
    RunFrame();
    EXPECT_EQ(ActiveModes(), 0);
}

TEST_F(RunningCharacter, TheEndOfADashBreaksWhatStandsAheadRowByRowWithoutPoints) {
    StartOn(R"(<segment name="A-01"><obstacle m_type="Block" m_lane="Left" Distance="5"/>
        <use template="track/dash_pad" m_lane="Middle" Distance="8"/>
        <obstacle m_type="Block" m_lane="Left" Distance="18"/><use template="track/crab" m_lane="Right" Distance="18"/>
        <use template="track/dash_pad" m_lane="Middle" Distance="25"/></segment>)");
    // The dash starts well before the segment, so it is already on when the runner enters it.
    RunTo(-25);
    Dashing::Instance()->RequestInstantDash();
    RunUntil(Dashing::IsDashing);
    RunTo(0);
    const TrackSegment& segment = *Runner().CurrentSegment();
    // Counts the active obstacles and objects of the segment that are, or are not, threats. The
    // inner lambda is generic because the two lists hold different types.
    const auto count = [&](bool areThreats) {
        const auto isCounted = [&](const auto& placeable) {
            return placeable->Owner().IsActive() && placeable->IsThreat() == areThreats;
        };
        return std::ranges::count_if(segment.TrackObstacles(), isCounted) +
               std::ranges::count_if(segment.TrackObjects(), isCounted);
    };
    // The two blocks and the crab are the threats. They go by rows: the single block at 5 first,
    // which leaves 2, and then the block and the crab at 18 together, which leaves 0.
    ASSERT_EQ(count(true), 3);
    Dashing::Instance()->DepleteDashMeter();
    const auto points = [] {
        return Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::ObstacleDestroyed) +
               Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::EnemiesDestroyed);
    };
    // Whatever the dash has earned so far is set aside, so only points for the breaking at its end
    // would show as a difference.
    const int64_t pointsBefore = points();
    SoundLog sounds;
    RunUntil([] { return !Dashing::IsDashing(); });
    EXPECT_EQ(count(true), 2);
    EXPECT_EQ(count(false), 1) << "a pad appears right before the runner";
    RunFor(0.3);
    EXPECT_EQ(count(true), 0);
    EXPECT_EQ(points(), pointsBefore);
    const SoundLog::Names heard = sounds.Take("sounds/run/");
    EXPECT_EQ(std::ranges::count(heard, "smash"), 2);
    EXPECT_EQ(std::ranges::count(heard, "enemy_defeated"), 1);
}

TEST_F(RunningCharacter, TheSameCharacterStartsItsNextRunClean) {
    StartOn(PlainRoad);
    const Ref<Character> character = &Runner();
    StartAllModes();
    // Leaves modes, protection, a roll and a hidden body all unfinished at the death, so each of
    // them has to be cleared by the restart.
    Runner().DoStumble();
    Movement().RollIfPossible();
    RunUntil([] { return !IsShown(); });
    Runner().KillPlayer();
    EXPECT_FALSE(Runner().IsAlive() || Runner().EnableInput() || Runner().CurrentLane());

    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    EXPECT_TRUE(character->IsAlive() && character->EnableInput() && IsShown());
    EXPECT_FALSE(ActiveModes() || HasBubble() || IsInvincible());
    EXPECT_TRUE(character->Get<CapsuleCollider>()->IsEnabled());
    EXPECT_EQ(character->PreviousPosition(), character->CurrentPosition()) << "a teleport is no movement";
}

TEST_F(RunningCharacter, ScoresATouchdownAfterTheTetherUnlessTheRunEndsFirst) {
    StartOn(PlainRoad);
    const auto points = [] { return Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::Touchdown); };
    Runner().GrapplexFinished();
    RunFor(0.5);
    EXPECT_EQ(points(), 50);

    // The run ends while this touchdown is still pending. The new run must stay at 0 points, so
    // the pending one may not be paid out there.
    Runner().GrapplexFinished();
    Runner().KillPlayer();
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    RunFor(0.5);
    EXPECT_EQ(points(), 0);
}

TEST_F(RunningCharacter, MovesOnEvenlyWhenTheWorldReturnsToTheOrigin) {
    StartOn(PlainRoad, 20);
    RunFor(1.5);
    const auto advance = [] { return Runner().CurrentPosition().z - Runner().PreviousPosition().z; };
    // Nothing else is moved here, so the matrix keeps the runner on the straight road.
    for (int frame = 0; frame < 4; ++frame) {
        const float before = Runner().CurrentPosition().z;
        // The shift must move the previous position along with the current one; otherwise the 3
        // units back would look like movement. The next frame then adds a normal step of 20 *
        // Delta, about 0.33 at a sixtieth of a second.
        PQEventDispatch::GenerateEvent(EventNames::ResetToOrigin, glm::translate(glm::mat4(1), {0, 0, -3}));
        EXPECT_NEAR(Runner().CurrentPosition().z, before - 3, 0.001f);
        EXPECT_NEAR(advance(), 0, 0.001f);
        RunFrame();
        EXPECT_NEAR(Runner().CurrentPosition().z, before - 3 + 20 * Time::Delta(), 0.05f);
    }
}

TEST_F(RunningCharacter, TheShadowStaysOnTheRoadDuringAJump) {
    StartOn(PlainRoad);
    const Object& shadow = Runner().Owner().GetInSubtree<CharacterShadow>()->Owner();
    Movement().JumpIfPossible();
    // Checks at a height where a shadow that followed the runner upwards would be far from the
    // road.
    RunUntil([] { return Runner().CurrentPosition().y > 1.5f; });
    EXPECT_TRUE(shadow.Get<MeshRenderer>()->IsEnabled());
    EXPECT_NEAR(shadow.Position().y, 0.1f, 0.05f);
    EXPECT_NEAR(shadow.Position().z, Runner().CurrentPosition().z, 0.2f);
}

TEST_F(RunningCharacter, AnOverrideReplacesTheDefaultParameters) {
    Start();
    // The override sits on a child object of the character, not on the character's own object.
    const Character& own = *InstantiateXml(R"(<object><Character/><object><CharacterParametersOverride>
        <m_characterParameters m_reviveCosts="3, 5"/></CharacterParametersOverride></object></object>)")
                                .Get<Character>();
    EXPECT_EQ(own.GetReviveCost(1), 5);
    // Indexes past either end of the price list cost 0 and do not fail.
    EXPECT_EQ(own.GetReviveCost(2) + own.GetReviveCost(-1), 0);
    EXPECT_EQ(own.CooldownTimeBetweenNearMisses(), 0.5f) << "the data does not list this one";
    // A character without an override still gets the default price, so the override has not
    // written into the shared defaults.
    EXPECT_EQ(InstantiateXml("<object><Character/></object>").Get<Character>()->GetReviveCost(1), 2);
}

TEST_F(RunningCharacter, PaidRevivesEndWithThePriceListAndCountOnlyPremiumSpending) {
    StartOn(PlainRoad);
    Team& team = *Team::Instance();
    ASSERT_EQ(Runner().MaxNumRevives(), 4);
    Die();
    team.Revive(false, Team::CostType::KorrinRings, 2);
    RunUntil([] { return Movement().CurrentState() == State::Running; });
    EXPECT_TRUE(Runner().IsAlive() && IsInvincible());

    team.Revive(true, std::nullopt, 0);
    EXPECT_FALSE(team.CanReviveWithRV());
    // One paid revive is already used, and these three use up the limit of 4. The one with true as
    // its first argument does not count towards it, or CanRevive would fail in the last round.
    for (int revive = 1; revive < 4; ++revive) {
        EXPECT_TRUE(team.CanRevive(false));
        team.Revive(false, std::nullopt, 100);
    }
    EXPECT_FALSE(team.CanRevive(false));
    // One paid, one of the other kind and three more make 5. Only the 2 spent with a cost type of
    // KorrinRings are recorded, not the three amounts of 100 without a type.
    EXPECT_EQ(GetStat(Stat::UsedRevive_Run), 5);
    EXPECT_EQ(GetStat(Stat::KRRSpentReviving_Run), 2);
}

} // namespace
