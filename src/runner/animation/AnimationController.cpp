/*
 * Keeps a character's animators in step with its movement by writing the same parameters to each
 * of them and passing the writes on to the character's cues. Initialise gathers the animators and
 * must run before Update does anything. Update then turns the track runner's state into lean,
 * track type, lane change triggers and speed each frame, while the other methods report single
 * events such as a roll or a landing.
 */
#include "runner/animation/AnimationController.h"

#include "platform/maths/Rotations.h"
#include "presentation/camera/CameraWobble.h"
#include "presentation/world/LightingManager.h"
#include "runner/animation/CharacterCues.h"
#include "runner/character/Character.h"
#include "runner/character/CharacterDefaultParameters.h"

namespace Zephrun {

DESCRIBE_RECORD(AnimationControllerParameters, m_leanCurve, m_gradientAnimationMultiplier,
                m_reviveFromGapAnimationLength, m_reviveFromGroundAnimationLength)
DESCRIBE(AnimationControllerParametersOverride, Component, m_animationParameters)
DESCRIBE_RECORD(AnimationController, m_animator, m_templateAnimatorsToSpawn)

void AnimationController::Initialise(Character& character) {
    Object& root = character.Owner();
    // Animators that are already listed replace the search. It must come before the templates are
    // spawned, because their copies fill the list and the character's own animators would then be
    // skipped.
    if (m_animator.empty()) {
        for (Animator* animator : root.GetAllInSubtree<Animator>(Object::Include::Inactive))
            m_animator.emplace_back(animator);
    }
    SpawnTemplateAnimators(character);
    m_cues = root.GetInSubtree<CharacterCues>(Object::Include::Inactive);
    // The cues have to be ready before Reset, which already sends them parameters.
    if (m_cues) m_cues->Initialise(character);
    m_parameters = CharacterDefaultParameters::Select(
        root, &AnimationControllerParametersOverride::m_animationParameters,
        &CharacterDefaultParameters::m_animationControllerParameters);
    m_enabled = true;
    m_character = &character;
    Reset();
}

void AnimationController::SpawnTemplateAnimators(Character& character) {
    // A second Initialise makes no further copies.
    if (std::exchange(m_templateAnimatorsSpawned, true)) return;
    for (const Ref<Animator>& source : m_templateAnimatorsToSpawn) {
        if (!source) continue;
        Object& copy = source->Owner().Copy(&character.Owner());
        copy.SetLocalPosition(glm::vec3(0));
        copy.SetLocalRotation(glm::quat(1, 0, 0, 0));
        // The copy is switched on whatever the state of its template.
        copy.SetActive(true);
        m_animator.emplace_back(copy.Get<Animator>());
    }
}

// Ends every mode whether or not it was active, so exit triggers such as On_ExitDashing can fire
// without a matching entry. On_Reset follows once the modes have ended.
void AnimationController::Reset() {
    SetDirection(0);
    ExitJump();
    ExitRoll();
    TriggerExitDashing();
    ExitRailGlide();
    ExitRailJump();
    LeaveGrapplex();
    DisableTransitionRun();
    ExitRewind();
    ExitTunnel();
    if (LightingManager* lighting = LightingManager::Instance()) lighting->SetCloudsActive(false);
    SetTrigger(Id::On_Reset);
}

// --- Every frame ---

void AnimationController::Update() {
    // Lean relies on this check, as it uses the track runner without testing it.
    if (!m_enabled || !m_character || !m_character->TrackRunner()) return;
    Character& character = *m_character;
    SetDirection(Lean(character));
    // The grapplex wins over rails if both apply.
    if (character.GrapplexController().Enabled())
        SetTrackType(TrackType::Grapplex);
    else
        SetTrackType(character.isOnRails() ? TrackType::Rails : TrackType::Main);
    const TrackRunner& runner = *character.TrackRunner();
    TriggerLaneChange(runner);
    const float pitch = ToEuler(runner.Orientation()).x;
    // The slope scales the animation's speed: a speed of 10 with a curve value of 1.2 at this
    // pitch gives 12.
    SetSpeedProgress(runner.CurrentSpeed() * m_parameters.m_gradientAnimationMultiplier.At(pitch));
}

float AnimationController::Lean(Character& character) const {
    const TrackRunner& runner = *character.TrackRunner();
    if (character.isOnRails() || !runner.ChangingLanes()) return 0;
    // The curve gives the size of the lean over the lane change and the direction its sign: 0.4
    // becomes -0.4 to the left.
    const float lean = m_parameters.m_leanCurve.At(runner.ChangingLaneProgress());
    return runner.ChangingLanesDirection() == TrackRunner::Direction::Left ? -lean : lean;
}

// The target lane also reveals the changes that the track runner starts itself, such as a queued second one.
void AnimationController::TriggerLaneChange(const TrackRunner& runner) {
    const TrackPiece::Lane target = runner.GetTargetLane();
    // The new target is stored before the second test, so one that changes without a lane change
    // is taken over silently and fires nothing later. Each further target during a change fires
    // its own trigger.
    if (std::exchange(m_targetLane, target) == target || !runner.ChangingLanes()) return;
    const bool isLeft = runner.ChangingLanesDirection() == TrackRunner::Direction::Left;
    SetTrigger(isLeft ? Id::On_Lane_Left : Id::On_Lane_Right);
}

void AnimationController::SetTrackType(TrackType type) {
    // Update calls this every frame, but the flags are written only when the type changes. Exactly
    // one of the three is then true.
    if (std::exchange(m_currentTrackType, type) == type) return;
    SetBool(Id::EnableBeam, type == TrackType::Grapplex);
    SetBool(Id::EnableRails, type == TrackType::Rails);
    SetBool(Id::EnableTrack, type == TrackType::Main);
}

void AnimationController::UpgradableAbilityLevel(float level) {
    if (std::exchange(m_abilityLevel, level) != level) SetFloat(Id::Upgradable_Ability_Level, level);
}

// --- Writing parameters ---

void AnimationController::SetBool(int32_t hash, bool value) {
    for (const Ref<Animator>& animator : m_animator) {
        // A reference can be empty, so each is tested before use.
        if (animator) animator->SetBool(hash, value);
    }
    // The cues take every parameter as a number: a flag as 1 or 0, a trigger as 1.
    if (m_cues) m_cues->OnParameterSet(hash, value ? 1 : 0);
}

void AnimationController::SetFloat(int32_t hash, float value) {
    for (const Ref<Animator>& animator : m_animator) {
        if (animator) animator->SetFloat(hash, value);
    }
    if (m_cues) m_cues->OnParameterSet(hash, value);
}

void AnimationController::SetTrigger(int32_t hash) {
    for (const Ref<Animator>& animator : m_animator) {
        if (animator) animator->SetTrigger(hash);
    }
    if (m_cues) m_cues->OnParameterSet(hash, 1);
}

void AnimationController::TriggerLanding() {
    // The jump ends first, so that it is over when On_Land fires.
    ExitJump();
    SetTrigger(Id::On_Land);
}

void AnimationController::EnterRoll() {
    // The flag is set before the triggers, so whatever reacts to them already finds the roll
    // enabled.
    SetBool(Id::Enable_Roll, true);
    SetTrigger(Id::On_Roll);
    TriggerRollPFX();
    SetTrigger(Id::On_RollStart_PFX);
}

void AnimationController::TriggerEnterDashing() {
    SetTrigger(Id::On_EnterDashing);
    SetBool(Id::Enable_Dashing, true);
}

void AnimationController::TriggerExitDashing() {
    SetTrigger(Id::On_ExitDashing);
    SetBool(Id::Enable_Dashing, false);
    SetBool(Id::Enable_DashingEnding, false);
}

void AnimationController::TriggerKillMine() {
    constexpr float wobbleIntensity = 5;
    SetTrigger(Id::On_Kill_Mine);
    CameraWobble::WobbleCamera(wobbleIntensity);
}

void AnimationController::BankRings(float amount) {
    // The amount goes first, so that a reaction to the trigger reads the new value.
    SetFloat(Id::Amount_Bank_Rings, amount);
    SetTrigger(Id::On_Bank_Rings);
}

// The two flags are always opposites: entering sets `during` and clears `after`, leaving does the
// reverse.
void AnimationController::SetMode(int32_t during, int32_t after, bool isActive) {
    SetBool(during, isActive);
    SetBool(after, !isActive);
}

void AnimationController::SetOnGrapplex(bool isRiding) {
    SetMode(Id::On_Enable_Grapplex, Id::On_Disable_Grapplex, isRiding);
    // The direction starts at 0 on entering and leaving, so no earlier swing carries over.
    SetGrapplexDirection(0);
}

} // namespace Zephrun
