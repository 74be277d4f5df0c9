#pragma once

#include "runner/motion/TrackRunner.h"

namespace Zephrun {

class Character;

// Moves a character along the track.
// PENDING: MainTrackMovementController. It only runs ahead; the state machine and parameters are missing.
// PENDING: LightingManager, MainTrackMovementController. Jumps to side tracks must show the clouds.
class MainTrackMovementController {
public:
    enum class CauseOfDeath { DeathNotDead = 0, DeathFall = 1, DeathOnTrack = 2, DeathTallCollision = 3 };

    // Called at the start of every run. Starts from the character's current position.
    void Reset(Character& character, SpeedDescriptor* speedDescriptor);
    void Update(Character& character); // one physics step
    // Called after the world has moved back to the origin.
    void ResetToOrigin(const Character& character);

    // Null until the first run.
    Zephrun::TrackRunner* TrackRunner() { return m_trackRunner ? &*m_trackRunner : nullptr; }
    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    // PENDING: MainTrackMovementController, Dashing. Ignores the state and the dash.
    float SpeedMultiplier() const { return m_enabled ? 1 : 0; }

    // PENDING: MainTrackMovementController. These state queries all return fixed values.
    bool IsRolling() const { return false; }
    bool IsJumping() const { return false; }
    bool IsFallingState() const { return false; }
    bool IsSlamming() const { return false; }
    bool IsSpringJumping() const { return false; }
    bool IsSpringJumpingToRails() const { return false; }
    bool IsRailHopping() const { return false; }
    bool IsJumpingToGrapplex() const { return false; }
    bool IsResurrecting() const { return false; }
    bool IsDeadState() const { return false; }
    CauseOfDeath CauseOfDeathValue() const { return CauseOfDeath::DeathNotDead; }

    // These requests are ignored while the character dashes or the tutorial locks them.
    // PENDING: MainTrackMovementController. These four commands do nothing.
    void JumpIfPossible() {}
    void RollIfPossible() {}
    void SlamIfPossible() {}
    void TriggerIntro(bool /*shortVersion*/) {}

    // PENDING: MainTrackMovementController. Both values must come from the parameters.
    float JumpTimeLength() const { return 0.7f; }
    float JumpHeight() const { return 2; }

private:
    std::optional<Zephrun::TrackRunner> m_trackRunner;
    bool m_enabled = false;
};

} // namespace Zephrun
