/*
 * Ties the character's controllers to the engine's callbacks and to the events of a run.
 * OnCreate() picks the parameters, initialises the controllers and subscribes; OnStep() and
 * OnFrame() then drive the controllers unless the character hibernates. The start event puts
 * position, flags and controllers back to their initial state and decides who hibernates, and the
 * end event disables movement and lets the modes expire. Hibernation is the shared switch: it
 * stops the work, and the next frame hides the model and disables the colliders.
 */
#include "runner/character/Character.h"

#include "core/events/PQEventDispatch.h"
#include "core/objects/ObjectUtils.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "runner/character/BonusReviveController.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"
#include "runner/collision/JumpDetectionController.h"
#include "runner/collision/NearMissController.h"
#include "shell/device/SupportedFeatures.h"
#include "shell/time/TimeDelta.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

// Null when there is no resources manager. It is asked again at each start of a run, so the
// controllers get the ladder that is current then.
SpeedDescriptor* RunSpeedLadder() {
    const TrackResourcesManager* resources = TrackResourcesManager::Instance();
    return resources ? resources->GetSpeedDescriptor() : nullptr;
}

} // namespace

DESCRIBE(Character, CharacterBase, m_trackCollision, m_invincibility, m_renderableObject, m_headBone,
         m_handBone, m_skeletonRoot, m_shadow, m_shieldObject, m_spriteTargetCenter, m_spriteTargetLeft,
         m_spriteTargetRight, m_grapplexWhipColour, m_nearMissDetector, m_jumpDetector, OnContactBegin,
         DirectionalSpringTraversalFinished, SplinePoolTraversalFinished, Event_ResetRunning,
         Event_StartRunning, Event_EndRunning, Event_EnterTunnel, Event_ExitTunnel, Event_ResetToOrigin,
         Event_CutsceneFinished, Event_TeamSwapCharacterSelected, Event_EndTeamSwap)

void Character::OnCreate() {
    CharacterBase::OnCreate();
    // Keeps a pointer, not a copy, so the chosen set has to outlive the character. It is set
    // before the controllers are initialised, since they receive the character and can ask it for
    // Parameters().
    m_parameters =
        &CharacterDefaultParameters::Select(Owner(), &CharacterParametersOverride::m_characterParameters,
                                            &CharacterDefaultParameters::m_characterParameters);
    // Later code uses m_rigidBody without a null check, so the body has to exist before it is
    // fetched.
    ObjectUtils::EnsureComponent<Body>(Owner());
    m_rigidBody = Get<Body>();
    m_rigidBody->SetIsInterpolated(m_parameters->m_rigidbodyInterpolation);

    m_MainTrackMovementController.Initialise(*this, RunSpeedLadder());
    m_trackCollision.Initialise(*this);
    m_beamController.Initialise(*this, RunSpeedLadder());
    m_animationController.Initialise(*this);
    m_invincibility.Initialise(*this);
    Subscribe();

    if (m_shadow &&
        !SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::CharacterProjectorShadows)) {
        Object::Destroy(m_shadow.Get());
        // SetVisible() tests this reference, so it must not keep pointing to the destroyed shadow.
        m_shadow = nullptr;
    }
}

// The other handlers find the character already reset when a run starts, and still running when it ends.
void Character::Subscribe() {
    PQEventDispatch::RegisterInterest(EventNames::ResetRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this, PQEventDispatch::Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this, PQEventDispatch::Priority::Lowest);
    PQEventDispatch::RegisterInterest(EventNames::EnterTunnel, this);
    PQEventDispatch::RegisterInterest(EventNames::ExitTunnel, this);
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
    PQEventDispatch::RegisterInterest(EventNames::CutsceneFinished, this);
    PQEventDispatch::RegisterInterest(EventNames::TeamSwapCharacterSelected, this);
    PQEventDispatch::RegisterInterest(EventNames::EndTeamSwap, this);
}

void Character::OnDestroy() {
    m_beamController.Shutdown();
    // Covers each registration made in Subscribe(), so a new event needs no line here.
    PQEventDispatch::UnregisterAllInterests(this);
}

// --- Steps and frames ---

void Character::OnStep() {
    if (m_hibernate) return;
    m_MainTrackMovementController.Step(TimeDelta::Delta());
    m_beamController.Step(TimeDelta::Delta());
}

void Character::OnFrame() {
    // Before the return below, or a character that has just begun to hibernate would stay visible.
    SetVisible(!m_hibernate);
    if (m_hibernate) return;
    m_previousPosition = CurrentPosition();
    if (const CharacterAbilityLevels* abilities = CharacterAbilityLevels::Instance())
        abilities->CheckAbilityStatus(m_animationController, m_characterDefineType);
    // Not reached while hibernating, so the mode timers of a hibernating character stand still.
    UpdateModeTimers();
    UpdateClearing();
    m_MainTrackMovementController.Update(TimeDelta::Delta());
    m_invincibility.Update(TimeDelta::Delta());
    m_animationController.Update();
}

// Has no hibernation check, unlike OnStep() and OnFrame().
void Character::OnLate() { m_beamController.UpdateWhipModel(); }

void Character::SetVisible(bool visible) {
    // Colliders are switched only when the visibility changes. A character without a renderable
    // object keeps its colliders as they are.
    if (!m_renderableObject || m_renderableObject->IsActive() == visible) return;
    m_renderableObject->SetActive(visible);
    if (visible)
        m_trackCollision.EnableStandardCollider();
    else
        m_trackCollision.DisableAllColliders();
    if (m_shadow) m_shadow->SetActive(visible);
}

void Character::OnContactBegin(Collider& other) {
    // With no controller enabled there is no track, so contacts after the end of a run are
    // ignored.
    if (CurrentTrack()) m_trackCollision.OnContactBegin(other);
}

void Character::Teleport(const glm::vec3& position) {
    m_rigidBody->SetPosition(position);
    // Moves along with the body: after a jump from z 10 to z 50, the stretch between the previous
    // and the current position is empty instead of 40 long.
    m_previousPosition = position;
}

void Character::SetActive(bool active) {
    // Sets input and hibernation. On deactivation the model is still shown until the next
    // OnFrame() hides it.
    CharacterBase::SetActive(active);
    m_animationController.SetEnabled(active);
    m_MainTrackMovementController.SetEnabled(active);
    if (!active) return;
    // The team needs a running character with a body here, as its position is where this one joins
    // the track.
    m_MainTrackMovementController.RejoinTrack(Team::RunningCharacter()->CharacterRigidBody()->Position(),
                                              TrackPiece::Lane::Middle);
    // Otherwise it would collect the rings along the whole way since it began to hibernate.
    m_previousPosition = CurrentPosition();
    if (m_characterSwapController) m_characterSwapController->Deactivate();
}

// --- Bus events ---

void Character::Event_ResetRunning() { m_beamController.Reset(); }

void Character::Event_StartRunning() {
    m_rigidBody->SetPosition(glm::vec3(0));
    m_rigidBody->SetRotation({1, 0, 0, 0});
    // Clears the modes without their setters, so no expiry animation or end event follows. The
    // timers may keep old values, because UpdateModeTimers() checks the flags first. The shield
    // object has to be switched off separately below.
    m_flags.Clear();
    m_MainTrackMovementController.Reset(RunSpeedLadder());
    // Read after the body has moved to the origin, or the first frame would span the distance from
    // the last run's end.
    m_previousPosition = CurrentPosition();
    m_trackCollision.Reset();
    m_beamController.Initialise(*this, RunSpeedLadder());
    m_animationController.Reset();
    m_invincibility.Reset();
    if (m_characterSwapController) m_characterSwapController->Deactivate();

    m_characterInputEnabled = true;
    m_isAlive = true;
    // Only the member whose start lane is the middle one begins awake; one that starts on the left
    // or right hibernates. Without a team the character hibernates too.
    m_hibernate = Team::IsNull() || Team::Instance()->getStartLane(*this) != TrackPiece::Lane::Middle;
    // A member that already hibernated in the last run does not disable them again in its next frame.
    if (m_hibernate && m_renderableObject && !m_renderableObject->IsActive())
        m_trackCollision.DisableAllColliders();
    if (m_renderableObject) m_renderableObject->SetLocalPosition(glm::vec3(0));
    SetShieldActive(false);
    if (BonusReviveController* revives = BonusReviveController::Instance())
        revives->Reset(m_characterDefineType);
}

void Character::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    // With both controllers off, CurrentTrack() is null from here on.
    m_MainTrackMovementController.SetEnabled(false);
    DisableBeamController();
    m_animationController.Reset();
    // Leaves the flags set, so it takes one more OnFrame() to switch the modes off.
    ExpireModes();
    // A wait for the landing would score its touchdown after the run.
    StopRoutines();
}

void Character::Event_EnterTunnel() { m_animationController.EnterTunnel(); }

void Character::Event_ExitTunnel() { m_animationController.ExitTunnel(); }

void Character::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    m_rigidBody->Rebase(resetTransform);
    // Must shift by the same transform as the body. If the world moves back by 1000, a previous z
    // of 1003 becomes 3; left alone, it would lie 1000 away from the character. The 1 as fourth
    // component makes the translation apply.
    m_previousPosition = resetTransform * glm::vec4(m_previousPosition, 1);
    m_MainTrackMovementController.ResetToOrigin(resetTransform);
    // Not the body's position: in the air, its nearest point may be further up a slope or on top of a wall.
    if (auto* runner = TrackRunner())
        runner->RecalculatePosition(resetTransform * glm::vec4(runner->Position(), 1));
}

void Character::Event_CutsceneFinished() { m_MainTrackMovementController.TriggerLeaveIntro(); }

void Character::Event_TeamSwapCharacterSelected() {
    m_MainTrackMovementController.TriggerLeaveIntro();
    // The event reaches hibernating members as well, but only an awake one plays the takeover.
    if (!m_hibernate) m_animationController.TriggerTakeOver();
}

// Has no hibernation check, so hibernating members are marked alive too.
void Character::Event_EndTeamSwap() { m_isAlive = true; }

// --- Parts and tuning ---

NearMissController* Character::NearMissDetector() const { return m_nearMissDetector.Get(); }

JumpDetectionController* Character::JumpDetector() const { return m_jumpDetector.Get(); }

} // namespace Zephrun
