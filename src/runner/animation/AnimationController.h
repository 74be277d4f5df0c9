#pragma once

#include "core/Platform.h"
#include "runner/animation/AnimatorParameter.h"
#include "track/segments/TrackPiece.h"

namespace Zephrun {

class Character;
class CharacterCues;
class TrackRunner;

// The tuning of a character's animation.
struct AnimationControllerParameters {
    REFLECTED_RECORD
    platform::Curve m_leanCurve;                   // the lean over a lane change's progress; optional
    platform::Curve m_gradientAnimationMultiplier; // the factor of the tempo over the pitch, 0 to 360 degrees
    float m_reviveFromGapAnimationLength = 3.8f;
    float m_reviveFromGroundAnimationLength = 2.43f;
};

// Replaces the default animation parameters of the character in whose tree it is.
class AnimationControllerParametersOverride : public Component {
    REFLECTED
public:
    AnimationControllerParameters m_animationParameters;
};

// Sets the parameters of all animators of one character, and passes them on to its cues. Every operation is
// safe without an animator, and before Initialise().
class AnimationController {
public:
    REFLECTED_RECORD
    enum class TrackType { Main = 0, Rails = 1, Grapplex = 2 };

    void Initialise(Character& character);
    // Returns the animators to plain running.
    void Reset();
    // Writes the lean, lane changes, the track type and the speed. The character calls it in every frame.
    void Update();

    // Only Update() depends on it.
    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }

    float ReviveFromGapAnimDuration() const { return m_parameters.m_reviveFromGapAnimationLength; }
    float ReviveFromGroundAnimDuration() const { return m_parameters.m_reviveFromGroundAnimationLength; }

    // The hash is a constant of AnimatorParameter.
    void SetBool(int32_t hash, bool value);
    void SetFloat(int32_t hash, float value);
    void SetTrigger(int32_t hash);

    // --- Moving on the ground and in the air ---
    void SetTrackType(TrackType type);
    void SetSpeedProgress(float value) { SetFloat(Id::Speed_Value, value); }
    void SetDirection(float value) { SetFloat(Id::Direction_Value, value); }
    void TriggerIntro(bool shortVersion) { SetTrigger(shortVersion ? Id::On_Intro_Short : Id::On_Intro); }
    void EnterJump() { SetBool(Id::Enable_Jump, true); }
    void ExitJump() { SetBool(Id::Enable_Jump, false); }
    void TriggerLanding(); // also ends the jump
    void SetFall(float progress) { SetFloat(Id::Falling_Value, progress); }
    void EnterRoll();
    void ExitRoll() { SetBool(Id::Enable_Roll, false); }
    void TriggerRollPFX() { SetTrigger(Id::On_Roll_PFX); }
    void TriggerSlam() { SetTrigger(Id::On_Slam); }
    void TriggerSlamEnd() { SetTrigger(Id::On_SlamEnd); }
    // 0 to 1 while rising, 1 to 2 while falling.
    void SetSpringJumpValue(float value) { SetFloat(Id::Spring_Jump_Value, value); }
    void SetSpringToGround(bool value) { SetBool(Id::Enable_Spring_To_Ground, value); }
    void TriggerDashpad() { SetTrigger(Id::On_Dashpad); }
    void TriggerEnterDashing();
    void EndingDashing() { SetBool(Id::Enable_DashingEnding, true); }
    void TriggerExitDashing();
    void EnableTransitionRun() { SetBool(Id::Enable_Transition_Run, true); }
    void DisableTransitionRun() { SetBool(Id::Enable_Transition_Run, false); }
    void EnterRewind() { SetBool(Id::Rewind, true); }
    void ExitRewind() { SetBool(Id::Rewind, false); }
    void EnterTunnel() { SetTrigger(Id::On_EnterTunnel); }
    void ExitTunnel() { SetTrigger(Id::On_ExitTunnel); }
    void TriggerJoinTeam() { SetTrigger(Id::On_Join_Team); }
    void TriggerTakeOver() { SetTrigger(Id::On_Take_Over); }

    // --- Rails and the tether ---
    void GoingToRails() { SetTrigger(Id::On_GoingToRails); }
    void EnterRailGlide() { SetBool(Id::Enable_Grind, true); }
    void ExitRailGlide() { SetBool(Id::Enable_Grind, false); }
    void EnterRailJump() { SetBool(Id::Enable_Rail_Jump, true); }
    void ExitRailJump() { SetBool(Id::Enable_Rail_Jump, false); }
    void TriggerRailsHop() { SetTrigger(Id::On_Rail_Hop); }
    void JumpOnGrapplex() { SetOnGrapplex(true); }
    void LeaveGrapplex() { SetOnGrapplex(false); }
    void SetGrapplexDirection(float direction) { SetFloat(Id::Grapplex_Direction_Value, direction); }

    // --- Hits, deaths and revives ---
    void TriggerStumble() { SetTrigger(Id::On_Stumble); }
    void TriggerRingsLost() { SetTrigger(Id::On_Rings_Lost); }
    void TriggerNearMiss() { SetTrigger(Id::On_Near_Miss); }
    void TriggerObstacleSmashed() { SetTrigger(Id::On_Obstacle_Smashed); }
    void TriggerReboundDeath() { SetTrigger(Id::On_Death_Rebound); }
    void TriggerTripDeath() { SetTrigger(Id::On_Death_Trip); }
    void TriggerDeathFinish() { SetTrigger(Id::On_Death); }
    void TriggerFallIntoGap() { SetTrigger(Id::On_Run_Into_Gap); }
    void Revive() { SetTrigger(Id::On_Revive); }
    void SetFenloReviveTrigger() { SetTrigger(Id::On_Fenlo_Ability); }
    void TriggerForceFenloRevive() { SetTrigger(Id::On_Force_Fenlo_Revive); }
    void ProtectedCombo() { SetTrigger(Id::On_Protected_Combo); }

    // --- Enemies ---
    void TriggerSmashModeKill() { SetTrigger(Id::On_Dash_Kill); }
    void TriggerKillRollgrub() { SetTrigger(Id::On_Kill_Rollgrub); }
    void TriggerKillCrab() { SetTrigger(Id::On_Kill_Crab); }
    void TriggerKillBee() { SetTrigger(Id::On_Kill_Bee); }
    void TriggerKillBeeAttack() { SetTrigger(Id::On_Kill_BeeAttack); }
    void TriggerKillMine(); // also shakes the camera
    void PassedRollgrub() { SetTrigger(Id::On_PassedRollgrub); }

    // --- Pick-ups and rewards ---
    void RingCollected() { SetTrigger(Id::On_Ring_Collect); }
    void OrbCollected() { SetTrigger(Id::On_Orb_Collect); }
    void LargeRingsCollect() { SetTrigger(Id::On_Large_Rings_Collect); }
    void SmallRingsCollect() { SetTrigger(Id::On_Small_Rings_Collect); }
    void KRRCollect() { SetTrigger(Id::On_KRR_Collect); }
    void Hooped() { SetTrigger(Id::On_Hooped); }
    void BankRings(float amount);
    void TriggerCelebration() { SetTrigger(Id::On_Celebrate); }
    void MagnetCollect() { SetMode(Id::On_Magnet_Collect, Id::On_Magnet_Expire, true); }
    void MagnetExpire() { SetMode(Id::On_Magnet_Collect, Id::On_Magnet_Expire, false); }
    void ShieldCollect() { SetMode(Id::On_Shield_Collect, Id::On_Shield_Expire, true); }
    void ShieldExpire() { SetMode(Id::On_Shield_Collect, Id::On_Shield_Expire, false); }
    void SmashCollect() { SetMode(Id::On_Smash_Collect, Id::On_Smash_Expire, true); }
    void SmashExpire() { SetMode(Id::On_Smash_Collect, Id::On_Smash_Expire, false); }
    void ScoreDoublerCollect() { SetMode(Id::On_ScoreDoubler_Collect, Id::On_ScoreDoubler_Expire, true); }
    void ScoreDoublerExpire() { SetMode(Id::On_ScoreDoubler_Collect, Id::On_ScoreDoubler_Expire, false); }

    // --- Abilities ---
    void OnBonusAbility1Unlocked() { SetBool(Id::On_Bonus_Ability_1_Unlocked, true); }
    void OnBonusAbility2Unlocked() { SetBool(Id::On_Bonus_Ability_2_Unlocked, true); }
    void UpgradableAbilityLevel(float level);

private:
    using Id = AnimatorParameter;

    void SpawnTemplateAnimators(Character& character);
    float Lean(Character& character) const;
    void TriggerLaneChange(const TrackRunner& runner);
    // A mode has one bool that is on while it lasts, and one that is on afterwards.
    void SetMode(int32_t during, int32_t after, bool isActive);
    void SetOnGrapplex(bool isRiding);

    bool m_enabled = false;
    TrackType m_currentTrackType = TrackType::Main;
    TrackPiece::Lane m_targetLane = TrackPiece::Lane::Middle;
    Ref<Character> m_character;
    Ref<CharacterCues> m_cues;
    AnimationControllerParameters m_parameters;
    float m_abilityLevel = 0;
    // If the data lists none, Initialise() takes all animators in the character's tree. A courier has
    // several.
    std::vector<Ref<platform::Animator>> m_animator;
    std::vector<Ref<platform::Animator>> m_templateAnimatorsToSpawn;
    bool m_templateAnimatorsSpawned = false;
};

} // namespace Zephrun
