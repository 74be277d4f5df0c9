#pragma once

#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/MainTrackMovementController.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// One member of the team. The character in the middle slot is the one that runs.
// PENDING: Character, CharacterBase. Hits, death, revives and the magnet and shield modes are missing.
// PENDING: TrackCollisionController, Invincibility. The character runs through everything.
// PENDING: NearMissController, JumpDetectionController. The detectors are missing.
// PENDING: AnimationController, CharacterSwapController, GrapplexController. These members are missing.
// PENDING: SimpleGestureMonitor, InputController. No gesture steers the character.
class Character : public Component {
    REFLECTED
public:
    CharacterDefines::Type GetCharacterType() const { return m_characterDefineType; }
    void SetCharType(CharacterDefines::Type type) { m_characterDefineType = type; }

    const Zephrun::MainTrackMovementController& MainTrackMovementController() const { return m_movement; }
    Zephrun::MainTrackMovementController& MainTrackMovementController() { return m_movement; }
    Zephrun::TrackRunner* TrackRunner() { return m_movement.TrackRunner(); }
    const Zephrun::TrackRunner* TrackRunner() const { return const_cast<Character*>(this)->TrackRunner(); }

    // --- Current position; track, segment, piece and lane are null or empty outside a run ---
    glm::vec3 CurrentPosition() const { return Owner().Position(); }
    const glm::vec3& PreviousPosition() const { return m_previousPosition; } // in the previous frame
    // PENDING: GrapplexController. During a tether ride, these queries must ask the tether's controller.
    Track* CurrentTrack() const { return Runner() ? Runner()->GetCurrentTrack() : nullptr; }
    TrackSegment* CurrentSegment() const { return Runner() ? Runner()->GetCurrentSegment() : nullptr; }
    TrackPiece* CurrentPiece() const { return Runner() ? Runner()->GetCurrentPiece() : nullptr; }
    std::optional<TrackPiece::Lane> CurrentLane() const;
    float CurrentSegmentProgression() const { return Runner() ? Runner()->SplineProgress() : 0; }
    float CurrentBaseSpeed() const { return Runner() ? Runner()->CurrentSpeed() : 0; }
    float CurrentActualSpeed() const { return CurrentBaseSpeed() * m_movement.SpeedMultiplier(); }

    bool isInAir() const { return m_movement.IsJumping() || m_movement.IsFallingState(); }
    bool isOnRails() const { return CurrentPiece() && CurrentPiece()->IsRail(); }
    // PENDING: GrapplexController. Always false.
    bool isOnGrapplex() const { return false; }
    // PENDING: Character. Must be false while input is disabled or the debug invincibility is on.
    bool isOverGap() const { return Runner() && Runner()->isOverGap(); }
    // PENDING: Character, PowerUp. Always false.
    bool IsInScoreDoublerMode() const { return false; }

    // Whether gestures steer the character.
    // PENDING: PauseSystem. Must be false while the game is paused.
    bool EnableInput() const { return m_characterInputEnabled; }
    void SetEnableInput(bool enable) { m_characterInputEnabled = enable; }
    // A hibernating character does not move.
    // PENDING: Character. Hibernation must also hide the model.
    bool Hibernate() const { return m_hibernate; }
    void SetHibernate(bool hibernate) { m_hibernate = hibernate; }

    // --- Gameplay parameters ---
    float DashDuration() const { return Parameters().m_dashDuration; }
    float DashingChargePerRing() const { return Parameters().m_dashingChargePerRing; }
    float VariableGapProportionOfTotalJumpDistance() const {
        return Parameters().m_variableGapProportionOfTotalJumpDistance;
    }
    static GrapplexControllerParameters GrapplexParameters();
    float JumpTimeLength() const { return m_movement.JumpTimeLength(); }
    float JumpHeight() const { return m_movement.JumpHeight(); }

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnFrame() override;

private:
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_ResetToOrigin(const glm::mat4& resetTransform);

    const Zephrun::TrackRunner* Runner() const { return m_movement.Enabled() ? TrackRunner() : nullptr; }
    static CharacterParameters Parameters();

    CharacterDefines::Type m_characterDefineType = CharacterDefines::Type::None;
    Zephrun::MainTrackMovementController m_movement;
    glm::vec3 m_previousPosition{0};
    bool m_characterInputEnabled = false;
    bool m_hibernate = false;
};

} // namespace Zephrun
