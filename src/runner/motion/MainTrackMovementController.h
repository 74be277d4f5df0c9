#pragma once

#include "core/motion/StateMachine.h"
#include "runner/motion/TrackRunner.h"

namespace Zephrun {

class Character;
class CharacterAnimationEvents;
struct CollisionData;
struct MainTrackMovementControllerParameters;

// Moves a character along the three lanes. A TrackRunner follows the track, and a state machine moves the
// character's body relative to it. Every request only sets the pending state, which the next physics step
// enters.
class MainTrackMovementController {
public:
    REFLECTED_RECORD

    enum class State {
        Running = 0,
        Jumping = 1,
        Slamming = 2,
        Rolling = 3,
        Falling = 4,
        DeathRebounding = 5,
        DeathTrip = 6,
        DeathLayingOnTrack = 7,
        DeathFalling = 8,
        RailGrinding = 9,
        RailGrindingLaneChanging = 10,
        JumpingToRails = 11,
        SpringJump = 12,
        DecideResurrection = 13,
        Resurrecting = 14,
        AnimatedResurrecting = 15,
        DashFixedJump = 16,
        JumpingToGrapplex = 17,
        PerformingIntro = 18,
        DashPadding = 19,
        RunIntoGap = 20,
    };
    enum class CauseOfDeath { DeathNotDead = 0, DeathFall = 1, DeathOnTrack = 2, DeathTallCollision = 3 };
    enum class FloorCheckResult { AboveTrack = 0, OnTrack = 1, BelowTrack = 2, FallingIntoGap = 3 };

    // --- Called by the character ---

    void Initialise(Character& character, SpeedDescriptor* speedDescriptor);
    // Starts a run from the character's current position.
    void Reset(SpeedDescriptor* speedDescriptor);
    void Step(float timeDelta);   // one physics step
    void Update(float timeDelta); // reads the frame's gestures
    void ResetToOrigin(const glm::mat4& resetTransform);
    // Moves the runner to the nearest point of the main track. The body follows it gradually.
    void RejoinTrack(const glm::vec3& closestPosition, TrackPiece::Lane lane);
    // A living character has touched a hard obstacle.
    void OnCollisionEnter(const CollisionData& collision);
    // Starts the speed ramp after a revive.
    void SetReviveCountDown();

    // --- Requests ---

    void TriggerDeathState(bool tripForward);
    void ForceDeath();
    void TriggerSpringJump();
    void TriggerJumpToRails();
    void TriggerDashpadding();
    void TriggerJumpToGrapplex();
    void TriggerRailGrinding();
    void TriggerFalling();
    void TriggerIntro(bool shortVersion);
    // Accelerates from the intro's speed to full speed.
    void TriggerLeaveIntro();
    void Resurrect();
    void ResurrectNoDialog();
    void CancelLaneSwitch();

    // These are ignored while the character dashes or the tutorial locks them.
    void JumpIfPossible();
    void SlamIfPossible();
    void RollIfPossible();
    bool IsRollPossible() const;
    void ForceJump() { JumpIfPossible(); }
    void ForceSlam() { SlamIfPossible(); }
    void ForceRoll() { RollIfPossible(); }

    // --- Queries ---

    State CurrentState() const { return m_stateMachine ? m_stateMachine->getState() : State::Running; }
    bool IsRolling() const { return m_isRolling; }
    bool IsJumping() const { return CurrentState() == State::Jumping; }
    bool IsFallingState() const { return CurrentState() == State::Falling; }
    bool IsSlamming() const { return CurrentState() == State::Slamming; }
    bool IsSpringJumping() const { return CurrentState() == State::SpringJump; }
    bool IsSpringJumpingToRails() const { return CurrentState() == State::JumpingToRails; }
    bool IsRailHopping() const { return CurrentState() == State::RailGrindingLaneChanging; }
    bool IsJumpingToGrapplex() const { return CurrentState() == State::JumpingToGrapplex; }
    bool IsResurrecting() const;
    bool IsDeadState() const;
    bool isVulnerabletoEnemies() const;
    bool isAbleToResurrect() const;
    // The state's number, or "none" before Initialise().
    std::string StateName() const;
    CauseOfDeath CauseOfDeathValue() const { return m_causeOfDeath; }

    // False while the character hibernates or rides the tether, and between runs.
    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    // The factor on the runner's speed in the last physics step.
    float SpeedMultiplier() const { return m_speedMultiplier; }

    // Null before Initialise().
    Zephrun::TrackRunner* TrackRunner() { return m_trackRunner ? &*m_trackRunner : nullptr; }
    const Zephrun::TrackRunner* TrackRunner() const { return m_trackRunner ? &*m_trackRunner : nullptr; }
    const MainTrackMovementControllerParameters& Parameters() const;
    CharacterAnimationEvents* AnimationEvents() const;

    // The track uses these to size gaps and ring arcs.
    float JumpTimeLength() const;
    float JumpHeight() const;
    float SpringJumpHeight() const;

private:
    std::optional<StateMachine<State>> m_stateMachine;
    std::optional<Zephrun::TrackRunner> m_trackRunner;
    CauseOfDeath m_causeOfDeath = CauseOfDeath::DeathNotDead;
    float m_speedMultiplier = 0;
    bool m_enabled = false;
    bool m_isRolling = false;
};

} // namespace Zephrun
