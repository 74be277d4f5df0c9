#pragma once

#include "content/abilities/PendingKills.h"
#include "content/abilities/upgrades/ProtectionAbility.h"
#include "core/flags/BitFlags32.h"
#include "platform/drawing/Color.h"
#include "runner/character/CharacterBase.h"
#include "runner/character/CharacterParameters.h"
#include "runner/collision/Invincibility.h"
#include "runner/collision/TrackCollisionController.h"
#include "runner/grapplex/GrapplexController.h"
#include "shell/EventNames.h"
#include "track/segments/TrackObstacle.h"

namespace Zephrun {

class JumpDetectionController;
class NearMissController;

// One member of the team. It drives its controllers, holds the power-up modes, takes hits and ends the run.
// The character in the middle slot is the one that runs.
class Character : public CharacterBase {
    REFLECTED
public:
    // Ring streaks run earlier, because they need the previous position. Cameras run later.
    static constexpr int FrameOrder = 0;

    // --- Parts ---

    Zephrun::TrackRunner* TrackRunner() { return m_MainTrackMovementController.TrackRunner(); }
    const Zephrun::TrackRunner* TrackRunner() const { return m_MainTrackMovementController.TrackRunner(); }
    Zephrun::TrackCollisionController& TrackCollisionController() { return m_trackCollision; }
    Zephrun::Invincibility& Invincibility() { return m_invincibility; }
    const Zephrun::Invincibility& Invincibility() const { return m_invincibility; }
    Zephrun::GrapplexController& GrapplexController() { return m_beamController; }
    NearMissController* NearMissDetector() const;
    JumpDetectionController* JumpDetector() const;
    Object* RenderableObject() const { return m_renderableObject.Get(); }
    Object* HeadBone() const { return m_headBone.Get(); }
    Object* HandBone() const { return m_handBone.Get(); }
    Object* GetRingExplosionPosition() const { return m_skeletonRoot.Get(); }
    Object* SpriteTargetCenter() const { return m_spriteTargetCenter.Get(); }
    Object* SpriteTargetLeft() const { return m_spriteTargetLeft.Get(); }
    Object* SpriteTargetRight() const { return m_spriteTargetRight.Get(); }
    const Color& GrapplexWhipColour() const { return m_grapplexWhipColour; }

    // --- Position; track, segment, piece and lane are null or empty outside a run ---

    glm::vec3 CurrentPosition() const { return Owner().Position(); }
    const glm::vec3& PreviousPosition() const { return m_previousPosition; } // at the last frame update
    Track* CurrentTrack() const;
    TrackSegment* CurrentSegment() const;
    TrackSegment* LastKnownSegment() const; // also outside a run
    TrackPiece* CurrentPiece() const;
    TrackPiece* TargetPiece() const;
    std::optional<TrackPiece::Lane> CurrentLane() const;
    // Where the character runs on: `Any` during a lane change, because the player can still turn back or go
    // further. A roll or a dash ends only where each of these lanes allows it.
    TrackPiece::Lane NextLane() const;
    float CurrentSegmentProgression() const;
    float CurrentBaseSpeed() const;
    float CurrentActualSpeed() const;
    LightweightTransform GetGrapplexTransform() const { return m_beamController.BeamTransform(); }

    // --- State ---

    bool IsAlive() const { return m_isAlive; }
    bool isInAir() const;
    bool isOnRails() const;
    bool isOnHighRails() const;
    bool isOnGrapplex() const { return m_beamController.Enabled(); }
    bool isOverGap() const;
    std::string StateText() const { return m_MainTrackMovementController.StateName(); }

    // --- Power-up modes ---

    bool IsInSmashMode() const { return m_flags.IsSet(SmashMode); }
    bool IsInMagnetMode() const { return m_flags.IsSet(MagnetMode); }
    bool IsInShieldMode() const { return m_flags.IsSet(ShieldMode); }
    bool IsInScoreDoublerMode() const { return m_flags.IsSet(ScoreDoublerMode); }
    // Falls from 1 to 0 while the score doubler lasts.
    float ScoreDoublerModeRemaining() const {
        return m_scoreDoublerModeTimer * m_scoreDoublerModeMaxTimeInverse;
    }
    void SetMagnetMode(bool activate, MagneticObject magnetType);
    void SetShieldMode(bool activate);
    void SetScoreDoublerMode(bool activate);
    void SetShieldActive(bool active);
    void BreakShield();
    // For a team swap. The modes go on if `runner` is the same character, and otherwise end as usual.
    void TakeModesOf(const Character& runner);

    // --- Hits, death and revival ---

    // Costs the shield, or else the held rings, or else the character's life.
    void TakeSoftHit(bool tripForwardIfDeath);
    void DoStumble();
    // The collision rules ask these before they apply damage. No character has such a protection.
    bool ProtectedAgainst(TrackObstacle::Type /*obstacle*/) const { return false; }
    bool ProtectedAgainst(ProtectionAbility::ThreatType /*threat*/) const { return false; }
    bool ProtectedAgainst(const Enemy& /*enemy*/) const { return false; }
    void BreakCombo(bool isDead);
    void GenerateOnPlayerDeathEvent();
    // Ends the run, in the transaction "End of Run".
    void KillPlayer();
    void Revive();
    // What stands ahead breaks as if the dash had hit it, the nearest first. It scores nothing.
    void ClearPlaceablesAfterDash();
    void ClearPlaceablesAfterRevive();
    int32_t MaxNumRevives() const;
    int32_t GetReviveCost(int32_t index) const;

    // --- Switching between the track, the high rails and the tether ---

    void MoveToBeam();
    void GrapplexFinished();
    void EnableBeamController();
    void DisableBeamController();
    void RemoveMainTrackMovementController(Track::Type destination);
    void DirectionalSpringTraversalFinished();
    void SplinePoolTraversalFinished();
    void EnterHighRails();
    // Moves the character without running there, so it collects no rings on the way.
    void Teleport(const glm::vec3& position);
    // Wakes or hibernates the character at the end of a team swap.
    void SetActive(bool active);

    // --- Tuning ---

    const CharacterParameters& Parameters() const { return *m_parameters; }
    float DashingChargePerRing() const { return m_parameters->m_dashingChargePerRing; }
    float DashDuration() const { return m_parameters->m_dashDuration; }
    float DashingSpeedMultiplier() const { return m_parameters->m_dashingSpeedMultiplier; }
    float VariableGapProportionOfTotalJumpDistance() const {
        return m_parameters->m_variableGapProportionOfTotalJumpDistance;
    }
    int32_t MaxNumAdRevives() const { return m_parameters->m_numAdRevives; }
    float CooldownTimeBetweenNearMisses() const { return m_parameters->m_cooldownTimeBetweenNearMisses; }
    bool IsDebugInvincible() const;
    float GrapplexHangingDistance() const { return m_beamController.GrapplexHangingDistance(); }
    float GrapplexLaunchTime() const { return m_beamController.GrapplexLaunchTime(); }
    float GrapplexInitialPullTime() const { return m_beamController.GrapplexInitialPullTime(); }
    float GrapplexMaxAngle() const { return m_beamController.GrapplexMaxAngle(); }
    int32_t CalcGrapplexTrackLength() const { return m_beamController.CalcGrapplexTrackLength(); }
    float JumpTimeLength() const { return m_MainTrackMovementController.JumpTimeLength(); }
    float JumpHeight() const { return m_MainTrackMovementController.JumpHeight(); }
    float SpringJumpHeight() const { return m_MainTrackMovementController.SpringJumpHeight(); }

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnStep() override;
    void OnFrame() override;
    void OnLate() override;

private:
    enum Mode : int32_t { SmashMode = 2, MagnetMode = 4, ShieldMode = 8, ScoreDoublerMode = 16 };

    void Subscribe();
    void OnContactBegin(Collider& other);
    void SetVisible(bool visible);
    void UpdateModeTimers();
    void ExpireModes();
    void UpdateClearing();
    // Null while the movement controller is disabled.
    const Zephrun::TrackRunner* ActiveRunner() const;
    bool ShowsGrapplexTutorial() const;
    Routine WaitForEnterHighRails();
    Routine WaitForRejoinTrack();

    void Event_ResetRunning();
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_EnterTunnel();
    void Event_ExitTunnel();
    void Event_ResetToOrigin(const glm::mat4& resetTransform);
    void Event_CutsceneFinished();
    void Event_TeamSwapCharacterSelected();
    void Event_EndTeamSwap();

    bool m_isAlive = false;
    const CharacterParameters* m_parameters = nullptr;
    glm::vec3 m_previousPosition{0};
    BitFlags32 m_flags;
    float m_magnetModeTimer = 0;
    float m_shieldModeTimer = 0;
    float m_scoreDoublerModeTimer = 0;
    float m_scoreDoublerModeMaxTimeInverse = 0;

    // Breaks after a dash.
    PendingKills m_placeablesToBreak;
    float m_clearingTimeLeft = 0;

    Zephrun::TrackCollisionController m_trackCollision;
    Zephrun::Invincibility m_invincibility;
    Zephrun::GrapplexController m_beamController;

    Ref<Object> m_renderableObject;
    Ref<Object> m_headBone;
    Ref<Object> m_handBone;
    Ref<Object> m_skeletonRoot;
    Ref<Object> m_shadow; // a projected shadow, for fast devices only; the blob shadow is a CharacterShadow
    Ref<Object> m_shieldObject;
    Ref<Object> m_spriteTargetCenter;
    Ref<Object> m_spriteTargetLeft;
    Ref<Object> m_spriteTargetRight;
    Color m_grapplexWhipColour{1, 1, 1, 1};
    Ref<NearMissController> m_nearMissDetector;
    Ref<JumpDetectionController> m_jumpDetector;
};

} // namespace Zephrun
