/*
 * Answers where the character is and hands it over between the track and the tether. The queries
 * ask the track runner while the movement controller is enabled, then the beam controller while
 * that is enabled, and otherwise give null, empty or zero. The handover methods therefore change
 * the answers simply by enabling one controller and disabling the other. Two routines follow up
 * over later frames: one waits for the high rails to end, the other for the landing, which it
 * scores.
 */
#include "runner/character/Character.h"

#include "content/scoring/Scoring.h"
#include "presentation/tutorial/FTUEManager.h"
#include "presentation/world/LightingManager.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "track/builder/TracksManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

// --- Where the character is; the controller that moves it has the answer ---

const TrackRunner* Character::ActiveRunner() const {
    return m_MainTrackMovementController.Enabled() ? TrackRunner() : nullptr;
}

// The track runner goes first, so its answer counts while both controllers are enabled, as they
// briefly are in GrapplexFinished().
Track* Character::CurrentTrack() const {
    if (const auto* runner = ActiveRunner()) return runner->GetCurrentTrack();
    return isOnGrapplex() ? m_beamController.GetCurrentTrack() : nullptr;
}

TrackSegment* Character::CurrentSegment() const {
    if (const auto* runner = ActiveRunner()) return runner->GetCurrentSegment();
    return isOnGrapplex() ? m_beamController.GetCurrentSegment() : nullptr;
}

TrackSegment* Character::LastKnownSegment() const {
    if (!ActiveRunner() && isOnGrapplex()) return m_beamController.GetCurrentSegment();
    // Unlike CurrentSegment(), this asks the runner even when its controller is disabled. It is
    // still null if there is no runner.
    return TrackRunner() ? TrackRunner()->GetCurrentSegment() : nullptr;
}

TrackPiece* Character::CurrentPiece() const {
    if (const auto* runner = ActiveRunner()) return runner->GetCurrentPiece();
    return isOnGrapplex() ? m_beamController.GetCurrentPiece() : nullptr;
}

TrackPiece* Character::TargetPiece() const {
    if (const auto* runner = ActiveRunner()) return runner->GetTargetPiece();
    // The beam has no separate target, so its current piece stands in for one.
    return isOnGrapplex() ? m_beamController.GetCurrentPiece() : nullptr;
}

std::optional<TrackPiece::Lane> Character::CurrentLane() const {
    if (const auto* runner = ActiveRunner()) return runner->GetCurrentLane();
    return isOnGrapplex() ? std::optional(m_beamController.GetCurrentLane()) : std::nullopt;
}

TrackPiece::Lane Character::NextLane() const {
    const auto* runner = ActiveRunner();
    // `Any` also comes back when no controller knows a lane, so callers can't tell that case from
    // a lane change.
    return runner && runner->ChangingLanes() ? TrackPiece::Lane::Any
                                             : CurrentLane().value_or(TrackPiece::Lane::Any);
}

float Character::CurrentSegmentProgression() const {
    if (const auto* runner = ActiveRunner()) return runner->SplineProgress();
    // 0 can mean the start of a segment or that no controller is enabled.
    return isOnGrapplex() ? m_beamController.SplineProgress() : 0;
}

// Reads the runner without asking whether its controller is enabled, so a speed is still reported
// during a tether ride.
float Character::CurrentBaseSpeed() const { return TrackRunner() ? TrackRunner()->CurrentSpeed() : 0; }

float Character::CurrentActualSpeed() const {
    return CurrentBaseSpeed() * m_MainTrackMovementController.SpeedMultiplier();
}

bool Character::isInAir() const {
    return m_MainTrackMovementController.IsJumping() || m_MainTrackMovementController.IsFallingState();
}

bool Character::isOnRails() const {
    const TrackPiece* piece = TrackRunner() ? TrackRunner()->GetCurrentPiece() : nullptr;
    // During a tether ride the track runner stays behind, on a segment that its pool reuses.
    return piece && piece->IsRail() && !isOnGrapplex();
}

bool Character::isOnHighRails() const {
    // isOnRails() is true only with a track runner, so the second operand can use it without a
    // null check.
    return isOnRails() && TrackRunner()->TrackType() == Track::Type::Rails;
}

bool Character::isOverGap() const {
    // EnableInput() makes this false while the game is paused or the character's input is off,
    // even above a gap.
    return !IsDebugInvincible() && EnableInput() && TrackRunner() && TrackRunner()->isOverGap();
}

// --- Switching between the track, the high rails and the tether ---

void Character::MoveToBeam() {
    TracksManager& tracks = *TracksManager::Instance();
    // Without a beam the throw misses, and the character stays on its track.
    if (!m_beamController.SetUpHanger(tracks.GetTrack(Track::Type::Grapplex)))
        return m_MainTrackMovementController.TriggerFalling();
    // Only after the hanger is set up: a failed throw must leave the movement controller enabled
    // for its fall.
    m_MainTrackMovementController.SetEnabled(false);
    EnableBeamController();
    if (ShowsGrapplexTutorial()) OverlaySystem::Instance()->ShowPage(m_parameters->m_grapplexTutorialPage);
    tracks.RemovePlaceablesNearEndOfGrapplex();
}

void Character::GrapplexFinished() {
    // Enabled again before the fall and the rejoining, which both go through this controller.
    m_MainTrackMovementController.SetEnabled(true);
    DisableBeamController();
    m_MainTrackMovementController.TriggerFalling();
    // Seen from the beam, a raised lane far ahead or behind is nearer than the road right below.
    glm::vec3 below = CurrentPosition();
    // Only the height is replaced. From (3, 12, 40) the search starts at x 3 and z 40 on the level
    // of the road.
    below.y = TracksManager::TrackLevelHeight;
    m_MainTrackMovementController.RejoinTrack(below, TrackPiece::Lane::Any);
    // Asked before the tutorial is marked as completed, because the answer depends on FTUEManager
    // and the page has to be hidden first.
    if (ShowsGrapplexTutorial()) OverlaySystem::Instance()->HidePage(m_parameters->m_grapplexTutorialPage);
    FTUEManager::CompleteGrapplexTutorial();
    StartRoutine(WaitForRejoinTrack());
}

bool Character::ShowsGrapplexTutorial() const {
    // Without a page there is nothing to show. MoveToBeam() and GrapplexFinished() share this
    // test, so showing and hiding follow the same rule.
    return m_parameters->m_grapplexTutorialPage != OverlayPageIdentifier::None &&
           FTUEManager::ShowGrapplexTutorial();
}

void Character::EnableBeamController() {
    m_beamController.SetEnabled(true);
    SimpleGestureMonitor::Instance().RequestGyroEnabled();
}

// Also called where the beam may already be off, such as at the end of a run, so the gyro request
// can come without an earlier one to enable it.
void Character::DisableBeamController() {
    m_beamController.SetEnabled(false);
    SimpleGestureMonitor::Instance().RequestGyroDisabled();
}

// Leaves both controllers disabled, so the track, segment and piece queries return null until one
// is enabled again, as in DirectionalSpringTraversalFinished(). LastKnownSegment() still answers.
void Character::RemoveMainTrackMovementController(Track::Type /*destination*/) {
    m_MainTrackMovementController.SetEnabled(false);
    DisableBeamController();
}

void Character::DirectionalSpringTraversalFinished() {
    m_MainTrackMovementController.SetEnabled(true);
    DisableBeamController();
}

void Character::SplinePoolTraversalFinished() { m_MainTrackMovementController.TriggerRailGrinding(); }

void Character::EnterHighRails() { StartRoutine(WaitForEnterHighRails()); }

// Waits first to reach a rail, then to leave the rails track, and then hands over to the wait for
// the landing. If the first rail belongs to another track type, the second wait ends at once.
Routine Character::WaitForEnterHighRails() {
    while (!isOnRails()) co_await NextFrame();
    // Not isOnHighRails(): a hop can leave the end of one rail before it reaches the next.
    while (TrackRunner()->TrackType() == Track::Type::Rails) co_await NextFrame();
    StartRoutine(WaitForRejoinTrack());
}

Routine Character::WaitForRejoinTrack() {
    // The fall begins only in the next physics step.
    constexpr float timeToStartFalling = 0.1f;
    // Without this pause the loop below could find the character not yet in the air and score the
    // touchdown before the fall.
    co_await Seconds(timeToStartFalling);
    while (isInAir() || m_MainTrackMovementController.IsSlamming()) co_await NextFrame();
    Scoring::AddScore(Scoring::ScoreCriteria::Touchdown, 1);
    if (LightingManager* lighting = LightingManager::Instance()) lighting->SetCloudsActive(false);
}

} // namespace Zephrun
