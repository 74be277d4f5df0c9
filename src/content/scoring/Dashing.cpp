#include "content/scoring/Dashing.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "presentation/camera/CameraStateMachine.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "runner/character/Team.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "shell/flow/PauseSystem.h"
#include "track/builder/TracksManager.h"

namespace Zephrun {
namespace {

// Returns null if there is no runner or no track below it.
const TrackPiece* FindRunnersPiece() {
    const Character* character = Team::RunningCharacter();
    return character && character->CurrentSegment() ? character->CurrentPiece() : nullptr;
}

bool IsPlainTurn(const TrackPiece& piece) {
    return piece.PieceType() == TrackPiece::Type::TurnLeft ||
           piece.PieceType() == TrackPiece::Type::TurnRight;
}

// Whether no dash starts on this piece.
bool RulesOutDash(const TrackPiece& piece) {
    return IsPlainTurn(piece) || piece.PieceType() == TrackPiece::Type::Tunnel;
}

// Whether the piece is a gap, or the next piece in its lane is higher and so forms a wall.
bool IsUnsafeForDashEnd(const TrackPiece& piece, const TrackSegment& segment, const TrackSegment& next) {
    return piece.PieceType() == TrackPiece::Type::Gap ||
           next.DiffLevelWithPrevious(segment, piece.PieceLane()) < 0;
}

// Whether a dash can end in this lane.
bool IsLaneSafe(const Character& character, TrackPiece::Lane lane, float gracePeriodTime) {
    const Track& track = *character.CurrentTrack();
    const TrackSegment* segment = character.CurrentSegment();
    const TrackSegment* next = track.GetNextSegment(segment);
    const TrackSegment* afterNext = next ? track.GetNextSegment(next) : nullptr;
    const TrackPiece* piece = segment->GetPiece(lane);
    const TrackPiece* nextPiece = afterNext ? next->GetPiece(lane) : nullptr;
    if (!piece || !nextPiece || IsUnsafeForDashEnd(*piece, *segment, *next)) return false;

    const float graceDistance = character.TrackRunner()->CurrentModifiedSpeed() * gracePeriodTime;
    const glm::vec3 toNextPiece = nextPiece->Owner().Position() - character.CurrentPosition();
    return graceDistance * graceDistance <= glm::dot(toNextPiece, toNextPiece) ||
           !IsUnsafeForDashEnd(*nextPiece, *next, *afterNext);
}

} // namespace

DESCRIBE(Dashing, MonoSingleton<Dashing>, m_gracePeriodTime, m_lowChargeRemainingWarningThreshold,
         m_progressOnTurnBeforePausingDash, m_extraChargeAwardedWhenPaused, Event_StartRunning,
         Event_EndRunning, Event_ExitTunnel, Event_StartTeamSwap, Event_TeamSwapCharacterSelected,
         Event_OnRevive)

void Dashing::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::ExitTunnel, this);
    PQEventDispatch::RegisterInterest(EventNames::StartTeamSwap, this);
    PQEventDispatch::RegisterInterest(EventNames::TeamSwapCharacterSelected, this);
    PQEventDispatch::RegisterInterest(EventNames::OnRevive, this);
}

// --- The meter ---

float Dashing::IncreaseCharge(float amount) {
    amount *= SpriteInventory::GetEquippedFactor(&DashBarFillBehaviour::GetFillMultiplier, 1.0f);
    if (FTUEManager::GameplayTutorialInProgress()) amount *= FTUEManager::GetDashMultiplier();
    if (m_state != State::Filling) return m_dashCharge;
    return m_dashCharge = std::min(m_dashCharge + amount, ChargeLimit);
}

void Dashing::FillDashMeter() {
    if (m_state == State::Dashing) EndDash();
    m_state = State::Filling;
    m_dashCharge = ChargeLimit;
}

void Dashing::DepleteDashMeter() {
    m_dashCharge = 0;
    if (m_state == State::Charged) m_state = State::Filling;
}

void Dashing::CancelDash() {
    if (m_state != State::Dashing) return;
    StopDash();
    ResetState();
}

void Dashing::ResetState() {
    m_state = State::Filling;
    m_dashCharge = m_dashPausedAt = 0;
    m_dashRequested = m_doHeadStart = m_instantDashRequested = m_doFinalDash = false;
    SpriteInventory::SetEffectActive<DashDurationBehaviour>(false);
}

void Dashing::OnFrame() {
    if (IsPaused() && !IsForcedStopNeeded()) Resume();
    if (std::exchange(m_instantDashRequested, false)) {
        m_state = State::Charged;
        m_dashCharge = ChargeLimit;
        m_dashRequested = true;
        m_dashPausedAt = 0;
    }
    switch (m_state) {
    case State::Filling:
        if (m_dashCharge != ChargeLimit) break;
        PQEventDispatch::GenerateEvent(EventNames::OnDashFilled);
        m_state = State::Charged;
        break;
    case State::Charged:
        UpdateCharged();
        break;
    case State::Dashing:
        Drain();
        if (m_dashCharge == 0 && IsSafeToStopDashing()) EndDash();
        break;
    }
}

// --- Starting ---

void Dashing::UpdateCharged() {
    if (m_dashRequested) {
        if (CanStartDashingAndClearRequestIfNeeded()) StartDash();
    } else if (SimpleGestureMonitor::Instance().DoubleTapDetected() && CanDash()) {
        m_dashRequested = true;
    }
}

bool Dashing::CanDash() const {
    const Character* character = Team::RunningCharacter();
    if (!character || PauseSystem::IsGamePaused()) return false;
    const MainTrackMovementController& movement = character->MainTrackMovementController();
    return !movement.IsDeadState() && !movement.IsFallingState() && !movement.IsJumpingToGrapplex() &&
           !movement.IsSlamming();
}

bool Dashing::IsReadyToDash() const {
    const TrackPiece* piece = FindRunnersPiece();
    return m_state == State::Charged && CanDash() && !(piece && RulesOutDash(*piece));
}

bool Dashing::CanStartDashingAndClearRequestIfNeeded() {
    const TrackPiece* piece = FindRunnersPiece();
    if (!piece) return false;
    if (RulesOutDash(*piece)) return m_dashRequested = false;

    const Character& character = *Team::RunningCharacter();
    const MainTrackMovementController& movement = character.MainTrackMovementController();
    // The dash starts as soon as these are over.
    if (character.isOnGrapplex() || movement.IsJumpingToGrapplex() || movement.IsResurrecting()) return false;
    if (movement.IsDeadState() || movement.IsDeathPending()) m_dashRequested = false;
    return m_dashRequested;
}

void Dashing::StartDash() {
    TracksManager::Instance()->GetTrack(Track::Type::Main)->HideObjectsWhenDashing(false);
    PQEventDispatch::GenerateEvent(EventNames::OnDashActivated);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::UsedDash, 1);
    m_dashRequested = false;
    m_state = State::Dashing;
    Team::RunningCharacter()->AnimationController().TriggerEnterDashing();
    CameraStateMachine::FollowRunner();
    if (UsesSprite()) SpriteInventory::SetEffectActive<DashDurationBehaviour>(true);
}

// --- Dashing ---

void Dashing::Drain() {
    Character* character = Team::RunningCharacter();
    if (m_dashCharge <= 0 || IsPaused() || !character) return;
    const MainTrackMovementController& movement = character->MainTrackMovementController();
    if (movement.IsFallingState()) return;

    if (movement.IsDeadState()) m_dashCharge = 0;
    float duration = character->DashDuration();
    if (UsesSprite())
        duration += SpriteInventory::GetEquippedFactor(&DashDurationBehaviour::GetExtraDuration, 0.0f);
    m_dashCharge -= ChargeLimit / duration * Time::Delta();
    if (m_dashCharge <= m_lowChargeRemainingWarningThreshold)
        character->AnimationController().EndingDashing();
    if (IsForcedStopNeeded()) {
        m_dashPausedAt = m_dashCharge = std::min(m_dashCharge + m_extraChargeAwardedWhenPaused, ChargeLimit);
        CameraStateMachine::FollowRunner();
    }
    m_dashCharge = std::max(m_dashCharge, 0.0f);
}

bool Dashing::IsForcedStopNeeded() const {
    const TrackPiece* piece = FindRunnersPiece();
    if (!piece) return false;
    return piece->PieceType() == TrackPiece::Type::Tunnel ||
           (IsPlainTurn(*piece) &&
            Team::RunningCharacter()->CurrentSegmentProgression() >= m_progressOnTurnBeforePausingDash);
}

void Dashing::Resume() {
    m_dashPausedAt = 0;
    CameraStateMachine::FollowRunner();
}

// --- Ending ---

bool Dashing::IsSafeToStopDashing() const {
    const Character* character = Team::RunningCharacter();
    if (!character || !character->TrackRunner() || !character->CurrentSegment()) return false;
    using enum TrackPiece::Lane;
    const TrackPiece::Lane nextLane = character->NextLane();
    return std::ranges::all_of(std::array{Left, Middle, Right}, [&](TrackPiece::Lane lane) {
        return (nextLane != lane && nextLane != Any) || IsLaneSafe(*character, lane, m_gracePeriodTime);
    });
}

void Dashing::EndDash() {
    Team::RunningCharacter()->ClearPlaceablesAfterDash();
    StopDash();
}

void Dashing::StopDash() {
    TracksManager::Instance()->GetTrack(Track::Type::Main)->HideObjectsWhenDashing(true);
    PQEventDispatch::GenerateEvent(EventNames::OnDashEnded);
    Team::RunningCharacter()->AnimationController().TriggerExitDashing();
    CameraStateMachine::FollowRunner();
    m_state = State::Filling;
    m_dashPausedAt = 0; // a paused dash ends if its meter is depleted, and must not resume afterwards
    SpriteInventory::SetEffectActive<DashDurationBehaviour>(false);
    m_doHeadStart = m_instantDashRequested = m_doFinalDash = false;
}

// --- Tunnels, swaps and revives ---

void Dashing::Event_ExitTunnel() {
    if (IsPaused()) Resume();
}

void Dashing::Event_StartTeamSwap() {
    if (m_state == State::Dashing) Team::RunningCharacter()->AnimationController().TriggerExitDashing();
}

void Dashing::Event_TeamSwapCharacterSelected() {
    if (IsPaused()) Team::RunningCharacter()->AnimationController().TriggerEnterDashing();
}

void Dashing::Event_OnRevive() {
    if (!m_doFinalDash) return;
    ResetState();
    m_instantDashRequested = m_doFinalDash = true;
}

} // namespace Zephrun
