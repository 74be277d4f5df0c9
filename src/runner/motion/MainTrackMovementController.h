#pragma once

#include "core/motion/StateMachine.h"
#include "runner/motion/TrackRunner.h"

namespace platform {
class Body;
}

namespace Zephrun {

class AnimationController;
class Character;
class CharacterAnimationEvents;
struct CollisionData;
struct MainTrackMovementControllerParameters;

// Moves a character along the three lanes. A TrackRunner follows the track, and a state machine moves the
// character's body relative to it. Every request only sets the pending state, which the next physics step
// enters. SetState() decides which of several requests wins.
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
    // Puts the character where `other` is, and lets it run on from there at the same speed.
    void TakeSeatOf(const MainTrackMovementController& other);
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
    // Makes the runner obey the next swipe, even during a forced lane change or after too many rolls.
    void ObeyNextSwipe();
    void ForceJump() { JumpIfPossible(); }
    void ForceSlam() { SlamIfPossible(); }
    void ForceRoll() { RollIfPossible(); }

    // --- Queries ---

    State CurrentState() const { return m_stateMachine ? m_stateMachine->getState() : State::Running; }
    float TimeInState() const { return m_stateMachine ? m_stateMachine->getTimeInState() : 0; }
    bool IsRolling() const { return m_isRolling; }
    bool IsJumping() const { return CurrentState() == State::Jumping; }
    bool IsFallingState() const { return CurrentState() == State::Falling; }
    bool IsSlamming() const { return CurrentState() == State::Slamming; }
    bool IsSpringJumping() const { return CurrentState() == State::SpringJump; }
    bool IsSpringJumpingToRails() const { return CurrentState() == State::JumpingToRails; }
    bool IsRailHopping() const { return CurrentState() == State::RailGrindingLaneChanging; }
    bool IsJumpingToGrapplex() const { return CurrentState() == State::JumpingToGrapplex; }
    bool IsResurrecting() const;
    bool IsDeadState() const { return IsDeath(CurrentState()); }
    // True from a fatal contact until the next physics step enters the death.
    bool IsDeathPending() const { return m_stateMachine && IsDeath(m_stateMachine->GetPendingState()); }
    // True from the offer of a revive until the runner is revived.
    bool IsWaitingForRevive() const {
        return m_stateMachine && m_stateMachine->GetPendingState() == State::DecideResurrection;
    }
    bool isVulnerabletoEnemies() const;
    bool isAbleToResurrect() const;
    // The state's number, or "none" before Initialise().
    std::string StateName() const;
    CauseOfDeath CauseOfDeathValue() const { return m_causeOfDeath; }

    // False while the character hibernates or rides the tether, and between runs.
    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    // Set while the player chooses in a team swap. It is only a flag: the character runs on.
    bool TrackerPaused() const { return m_trackerPaused; }
    void SetTrackerPaused(bool paused) { m_trackerPaused = paused; }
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
    using Direction = Zephrun::TrackRunner::Direction;
    using Ground = Zephrun::TrackRunner::Ground;
    static constexpr float Gravity = 9.8f;
    static constexpr float FloorContactDistance = 0.01f;
    static constexpr glm::vec3 WorldUp{0, 1, 0};
    static constexpr glm::vec3 Horizontal{1, 0, 1}; // as a factor, removes the height

    // --- Set-up and the steps that all states share ---

    static bool IsDeath(State state);
    void BuildTrackRunner(SpeedDescriptor* speedDescriptor);
    void BuildCurveRunners();
    void BuildStateMachine();
    // Returns false if the request yields to an earlier one, to a death or to a tether ride.
    bool SetState(State state, bool retriggerIfSame = false);
    platform::Body& CharacterBody() const;
    AnimationController& Animation() const;
    void SetJumpDetectorActive(bool active);
    // Whether the runner has touched the front of a raised lane.
    static bool IsWall(const CollisionData& collision);

    float GetMovementMultiplier();
    float AdvanceReviveRamp(float timeDelta);
    LightweightTransform CalculateVirtualTrackPosition() const;
    // Without the height.
    glm::vec3 OffsetFromRunner(const glm::vec3& position) const;
    // The virtual pose's position at the body's height.
    glm::vec3 FollowTrackHorizontally() const;
    float FloorHeight() const;
    FloorCheckResult CheckForFloor(const glm::vec3& position) const;
    static bool IsReached(FloorCheckResult floor) {
        return floor == FloorCheckResult::OnTrack || floor == FloorCheckResult::BelowTrack;
    }
    // Lets the body follow the floor smoothly. If the floor has risen by a step or a wall, the body hops onto
    // it, and this returns BelowTrack. If it has dropped as far as a wall is high, this returns AboveTrack.
    FloorCheckResult FollowFloor(glm::vec3& position);
    void Land();
    // A fast body falls into a gap only from the height of the road, because the far edge or an automatic
    // jump may still save it.
    void StayAboveGap(glm::vec3& position) const;
    // Both end a way through the air on a floor that has been reached. If the body first has to hop onto it,
    // StopAtFloor() returns false.
    void LandOnFloor(glm::vec3& position);
    bool StopAtFloor(glm::vec3& position);
    // Returns the direction of the lane change that it started. `replayed` counts as a swipe.
    std::optional<Direction> UpdateInputSwitchLanes(std::optional<Direction> replayed = {});
    void UpdateInvalidState();

    // --- Ground states. The state machine finds these operations by name. ---

    void Enter_Running();
    void Update_Running();
    void UpdateInput_Running();
    void OnCollisionEnter_Running(const CollisionData&) { ForceDeath(); }

    void Enter_Jumping();
    void Update_Jumping();
    void Exit_Jumping();
    void UpdateInput_Jumping();
    void OnCollisionEnter_Jumping(const CollisionData& collision);
    bool isVulnerableToEnemies_Jumping() const { return false; }

    void Enter_Slamming();
    void Update_Slamming();
    void Exit_Slamming();
    void UpdateInput_Slamming();
    void OnCollisionEnter_Slamming(const CollisionData&) { ForceDeath(); }
    bool isVulnerableToEnemies_Slamming() const { return false; }

    void Enter_Rolling();
    void Update_Rolling();
    void Exit_Rolling();
    void UpdateInput_Rolling();
    void OnCollisionEnter_Rolling(const CollisionData&) { ForceDeath(); }
    float GetMovementMultiplier_Rolling() const { return m_rollingPattern.Evaluate(); }
    bool isVulnerableToEnemies_Rolling() const { return false; }
    void CurlUp();
    void UpdateLeaveRolling();
    bool HasPassed(const Object& obstacle) const;
    float RollUnderAssistRange() const;
    Object* GetClosestObjectToRollUnder(const glm::vec3& direction, float angle) const;

    void Enter_Falling();
    void Update_Falling();
    void Exit_Falling();
    void UpdateInput_Falling() { UpdateInput_Jumping(); }
    void OnCollisionEnter_Falling(const CollisionData& collision) { OnCollisionEnter_Jumping(collision); }
    bool isVulnerableToEnemies_Falling() const { return false; }
    void EndFall(FloorCheckResult floor, glm::vec3& position);

    // --- Rails. Hard obstacles do not stop a character in these states. ---

    void Enter_RailGrinding();
    void Update_RailGrinding();
    void Exit_RailGrinding();
    void UpdateInput_RailGrinding();

    void Enter_RailGrindingLaneChanging();
    void Update_RailGrindingLaneChanging();
    void Exit_RailGrindingLaneChanging();
    void UpdateInput_RailGrindingLaneChanging();
    float HopHeight() const;

    void Enter_JumpingToRails();
    void Update_JumpingToRails();
    void Exit_JumpingToRails();
    void UpdateInput_JumpingToRails() { UpdateInputSwitchLanes(); }
    float GetMovementMultiplier_JumpingToRails() const { return 0; }

    // --- Springs, automatic jumps, dash pads and the intro ---

    void Enter_SpringJump();
    void Update_SpringJump();
    void Exit_SpringJump();
    void UpdateInput_SpringJump();
    void DescendFromSpring(glm::vec3& position);

    void UpdateAutoJump();
    const TrackPiece* FindGapToJump() const;
    void AutoJumpGap();
    void AutoJumpStep();
    void HopOntoFloor();
    void Enter_DashFixedJump();
    void Update_DashFixedJump();

    void Enter_DashPadding();
    void Update_DashPadding();
    void Exit_DashPadding() { Exit_Rolling(); }
    void UpdateInput_DashPadding() { UpdateInput_Rolling(); }
    void OnCollisionEnter_DashPadding(const CollisionData& collision);
    bool isVulnerableToEnemies_DashPadding() const { return false; }

    void Enter_PerformingIntro();
    void Update_PerformingIntro();
    void OnCollisionEnter_PerformingIntro(const CollisionData&) { ForceDeath(); }
    float GetMovementMultiplier_PerformingIntro() const;

    // --- The throw of the tether ---

    void Enter_JumpingToGrapplex();
    void Update_JumpingToGrapplex();
    void Exit_JumpingToGrapplex();

    // --- Death and resurrection. The runner stands still in all of these states. ---

    void Enter_DeathRebounding();
    void Update_DeathRebounding();
    void Enter_DeathTrip();
    void Update_DeathTrip();
    glm::vec3 AdvanceThrownBody(float verticalSpeed, float forwardSpeed);
    void Enter_DeathLayingOnTrack();
    void Update_DeathLayingOnTrack();
    void Enter_DeathFalling();
    void Update_DeathFalling();
    void Enter_RunIntoGap();
    void Update_RunIntoGap();
    void CountDeath();
    void BeginFatalFall();
    void UpdateFatalFall();
    void DecideDeath();

    void Enter_DecideResurrection();
    bool TryCharacterRevive();
    bool TrySpriteRevive();
    void Update_Resurrecting();
    void Exit_Resurrecting();
    void Enter_AnimatedResurrecting();
    void Update_AnimatedResurrecting();
    void Exit_AnimatedResurrecting() { Exit_Resurrecting(); }
    // Raises the white flash. Returns true once it is opaque, so that nobody sees what a revive changes.
    static bool HidePicture();
    void CompleteRevive();

    float GetMovementMultiplier_DeathRebounding() const { return 0; }
    float GetMovementMultiplier_DeathTrip() const { return 0; }
    float GetMovementMultiplier_DeathLayingOnTrack() const { return 0; }
    float GetMovementMultiplier_DeathFalling() const { return 0; }
    float GetMovementMultiplier_RunIntoGap() const { return 0; }
    float GetMovementMultiplier_DecideResurrection() const { return 0; }
    float GetMovementMultiplier_Resurrecting() const { return 0; }
    float GetMovementMultiplier_AnimatedResurrecting() const { return 0; }

    Ref<Character> m_character;
    Ref<CharacterAnimationEvents> m_characterAnimationEvents;
    const MainTrackMovementControllerParameters* m_parameters = nullptr;
    std::optional<Zephrun::TrackRunner> m_trackRunner;
    float m_speedMultiplier = 0;
    bool m_enabled = false;
    bool m_trackerPaused = false;
    bool m_invalidLaneReported = false;

    std::optional<StateMachine<State>> m_stateMachine;
    StateMachineBase::ExtendedMethod m_updateInput;
    StateMachineBase::ExtendedMethod m_getMovementMultiplier;
    StateMachineBase::ExtendedMethod m_onCollisionEnter;
    StateMachineBase::ExtendedMethod m_isVulnerableToEnemies;

    // The states move the body to the virtual pose. That is the runner's pose plus this offset, which shrinks
    // to 0, so that the body slides to a runner that was placed elsewhere.
    glm::vec3 m_offset{0};
    glm::vec3 m_offsetVelocity{0};

    CurveRunner m_jumpPattern;
    glm::vec3 m_jumpDirection{0, 1, 0};
    float m_jumpHeight = 0;
    float m_previousJumpHeight = 0;
    CurveRunner m_slamPattern;
    float m_fallingVelocity = 0; // negative downwards
    bool m_wasAboveTrack = false;

    CurveRunner m_rollingPattern;
    bool m_isRolling = false;
    int32_t m_rollsInCurrentRollStreak = 0;
    // The time since the last streak ended. Before the first one, it allows a roll.
    float m_rollStreakCoolDownTimer = std::numeric_limits<float>::infinity();
    float m_vulnerableToEnemysGracePeriodTimer = 0;
    Ref<Object> m_rollUnderAssistObstacle;

    std::optional<Direction> m_pendingInputDirection; // swiped during a hop, and replayed at its end
    glm::vec3 m_jumpStartPosition{0};                 // of the jump to the rails, like the next three
    float m_maxTime = 0;
    float m_apexTime = 0;
    float m_initialVeriticalSpeed = 0;

    glm::vec3 m_springJumpStartPosition{0};
    float m_springJumpVeriticalSpeed = 0;
    float m_apexHeight = 0;

    float m_dashFixedJumpLength = 0;
    float m_dashFixedJumpHeight = 0;
    float m_dashFixedJumpTime = 0; // the time left
    float m_dashFixedJumpVeriticalSpeed = 0;
    CurveRunner m_dashpaddingPattern;

    CurveRunner m_accelerationCurve;
    bool m_speedingUpToFullRun = false;
    bool m_shortIntro = false;
    bool m_hasBoardedBeam = false;

    CauseOfDeath m_causeOfDeath = CauseOfDeath::DeathNotDead;
    CurveRunner m_deathReboundPatternY;
    CurveRunner m_deathTripPatternY;
    float m_deathFallTimer = 0;
    glm::vec3 m_sourceRevivePosition{0};
    float m_reviveSpeedMultiplierCountdown = 0;
};

} // namespace Zephrun
