// The deaths, the decision whether the run goes on, and the revives.

#include "runner/motion/MainTrackMovementController.h"

#include "analytics/Telemetry.h"
#include "content/scoring/Combo.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "runner/character/BonusReviveController.h"
#include "runner/character/Team.h"
#include "runner/motion/MainTrackMovementControllerParameters.h"
#include "screens/hud/SpriteBehaviourOverlay.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/OverlaySystem.h"
#include "ui/transitions/MenuBloomTransition.h"

namespace Zephrun {
namespace {

constexpr float reviveFlashHalfDuration = 0.13f;

// Ignores the height: a raised lane beside a body in the air can be nearer than the ground below it. A
// missing rail is the last choice, because that lane only goes on in another segment.
TrackPiece::Lane LaneBelow(const TrackRunner& runner, const glm::vec3& position) {
    using enum TrackPiece::Lane;
    return std::ranges::min({Left, Middle, Right}, {}, [&](TrackPiece::Lane lane) {
        const glm::vec3 toLane = runner.getLaneTransform(lane).m_location - position;
        return std::pair(!runner.IsLaneValid(lane), std::abs(glm::dot(toLane, runner.Right())));
    });
}

} // namespace

// --- Crashes ---

void MainTrackMovementController::Enter_DeathRebounding() {
    Animation().TriggerReboundDeath();
    Animation().SetFall(0);
    m_deathReboundPatternY.Reset();
    m_character->BreakCombo(true);
}

void MainTrackMovementController::Update_DeathRebounding() {
    m_deathReboundPatternY.Update();
    const float verticalSpeed = m_deathReboundPatternY.Evaluate();
    glm::vec3 position = AdvanceThrownBody(verticalSpeed, m_parameters->m_deathReboundZVelocity);
    if (verticalSpeed < 0) {
        const FloorCheckResult floor = CheckForFloor(position);
        if (IsReached(floor)) {
            SetState(State::DeathLayingOnTrack);
            position.y = m_trackRunner->Position().y;
        } else if (floor == FloorCheckResult::FallingIntoGap) {
            SetState(State::DeathFalling);
        }
    }
    CharacterBody().MovePosition(position);
}

void MainTrackMovementController::Enter_DeathTrip() {
    Animation().TriggerTripDeath();
    Animation().SetFall(0);
    m_deathTripPatternY.Reset();
    m_character->BreakCombo(true);
}

void MainTrackMovementController::Update_DeathTrip() {
    m_deathTripPatternY.Update();
    const float verticalSpeed = m_deathTripPatternY.Evaluate();
    glm::vec3 position = AdvanceThrownBody(
        verticalSpeed, m_trackRunner->CurrentSpeed() * m_parameters->m_deathTripZVelocitySpeedMultiplier);
    const float trackHeight = m_trackRunner->Position().y;
    if (verticalSpeed < 0 && position.y - trackHeight <= FloorContactDistance) {
        // Over a gap, the body slides on to the far edge, which would stop it like a wall if it sank.
        position.y = trackHeight;
        if (!m_character->isOverGap()) SetState(State::DeathLayingOnTrack);
    }
    CharacterBody().MovePosition(position);
}

// Returns the body's next position, and moves the runner below it to find the floor.
glm::vec3 MainTrackMovementController::AdvanceThrownBody(float verticalSpeed, float forwardSpeed) {
    // Follows the road, because a character who has just left the high rails still faces and tilts like them.
    const glm::vec3 velocity = m_trackRunner->Forward() * forwardSpeed + WorldUp * verticalSpeed;
    const auto placeRunnerNear = [&](const glm::vec3& place) {
        m_trackRunner->RecalculatePosition(*m_trackRunner->GetCurrentTrack(), place,
                                           LaneBelow(*m_trackRunner, place));
    };
    // The body drifts to the middle of its lane, because there can be a wall beside it.
    const glm::vec3 start = FollowTrackHorizontally();
    glm::vec3 position = start + velocity * Time::Delta();
    placeRunnerNear(position);
    // The top of a wall can be nearer than the ground before it, so this looks for the ground further down.
    const float wallHeight = m_trackRunner->Position().y - start.y;
    constexpr float halfOfHighestWall = 2;
    if (m_trackRunner->GroundAt(wallHeight) != Ground::Level)
        placeRunnerNear(position - WorldUp * (wallHeight + halfOfHighestWall));
    // The nearest point of a lane lies at a right angle to the body, unless the lane has ended.
    constexpr float overhang = 0.1f;
    const float distanceAhead = glm::dot(position - m_trackRunner->Position(), m_trackRunner->Forward());
    // A wall or an edge stops the body.
    if ((forwardSpeed < 0 ? -distanceAhead : distanceAhead) > overhang)
        position = start + WorldUp * verticalSpeed * Time::Delta();
    m_offset = OffsetFromRunner(position);
    return position;
}

void MainTrackMovementController::Enter_DeathLayingOnTrack() {
    Animation().TriggerDeathFinish();
    CountDeath();
}

void MainTrackMovementController::Update_DeathLayingOnTrack() {
    CharacterBody().MovePosition(FollowTrackHorizontally());
    BonusReviveController* bonusRevives = BonusReviveController::Instance();
    if (bonusRevives && bonusRevives->CanUseCharacterBonusRevive(m_character->GetCharacterType())) {
        SetState(State::DecideResurrection);
    } else if (m_stateMachine->getTimeInState() > m_parameters->m_deathLyingOnTrackDelay) {
        if (m_causeOfDeath != CauseOfDeath::DeathTallCollision) m_causeOfDeath = CauseOfDeath::DeathOnTrack;
        DecideDeath();
    }
}

// --- Gaps ---

void MainTrackMovementController::Enter_DeathFalling() {
    m_fallingVelocity = 0;
    BeginFatalFall();
}

void MainTrackMovementController::Update_DeathFalling() {
    m_fallingVelocity -= m_parameters->m_fallingAcceleration * Time::Delta();
    CharacterBody().MovePosition(FollowTrackHorizontally() + WorldUp * m_fallingVelocity * Time::Delta());
    UpdateFatalFall();
}

void MainTrackMovementController::Enter_RunIntoGap() {
    Animation().TriggerFallIntoGap();
    BeginFatalFall();
}

// The body stays at the edge of the gap; the animation shows the fall.
void MainTrackMovementController::Update_RunIntoGap() {
    CharacterBody().MovePosition(CalculateVirtualTrackPosition().m_location);
    UpdateFatalFall();
}

void MainTrackMovementController::BeginFatalFall() {
    m_deathFallTimer = 0;
    m_trackRunner->StayInNearerLane(); // the one with the gap
    CountDeath();
    m_character->BreakCombo(true);
}

void MainTrackMovementController::UpdateFatalFall() {
    m_deathFallTimer += Time::Delta();
    if (m_deathFallTimer <= m_parameters->m_deathFallTime || !m_character->IsAlive()) return;
    m_causeOfDeath = CauseOfDeath::DeathFall;
    DecideDeath();
}

// --- The decision ---

void MainTrackMovementController::CountDeath() {
    Animation().SetFall(0);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::Deaths, 1);
    FTUEManager::FirstRunTelemetry();
}

void MainTrackMovementController::DecideDeath() {
    if (isAbleToResurrect()) {
        SetState(State::DecideResurrection);
        return;
    }
    m_character->GenerateOnPlayerDeathEvent();
    m_character->KillPlayer();
}

void MainTrackMovementController::Enter_DecideResurrection() {
    m_trackRunner->SetIncreaseSpeed(false);
    m_character->GenerateOnPlayerDeathEvent();
    if (TryCharacterRevive() || TrySpriteRevive()) return;
    if (!Team::Instance()->m_offersRevives) return m_character->KillPlayer();
    m_character->SetEnableInput(false);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::revive);
}

bool MainTrackMovementController::TryCharacterRevive() {
    BonusReviveController* bonusRevives = BonusReviveController::Instance();
    if (!bonusRevives || !bonusRevives->UseCharacterBonusRevive(m_character->GetCharacterType()))
        return false;
    SetState(State::AnimatedResurrecting);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::FreeCharacterAbilityRevive, 1);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::UsedRevive, 1);
    Telemetry::A24_RunRevive("Free", "CharacterAbility", 0);
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_freerevive);
    return true;
}

bool MainTrackMovementController::TrySpriteRevive() {
    SpriteInstance* sprite = nullptr;
    FreeReviveBehaviour* revives = SpriteInventory::GetEquippedBehaviour<FreeReviveBehaviour>(sprite);
    if (!revives || !revives->HasFreeRevive()) return false;
    revives->UseFreeRevive();
    sprite->SetEffectActive(revives->HasFreeRevive());
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::FreeSpriteRevive, 1);
    Team::Instance()->FreeRevive("Sprite Ability");

    const int32_t total = revives->InitialNumRevives();
    const int32_t used = total - revives->RevivesRemaining();
    const auto setUp = [image = sprite->DisplayImage(), colour = sprite->Parent().PrimaryColour(), used,
                        total](OverlayPage& page) {
        if (auto* overlay = page.Owner().Get<SpriteBehaviourOverlay>())
            overlay->SetUpFreeReviveOverlay(image, colour, used, total);
    };
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::sprite_ingame_feedback,
                                        OverlaySystem::OnLoaded(setUp));
    return true;
}

// --- Revives ---

void MainTrackMovementController::Update_Resurrecting() {
    if (!HidePicture()) return;
    m_trackRunner->AdvanceCurrentLaneToNearestNonGap(m_character->CurrentPosition());
    CompleteRevive();
    Animation().Reset();
    Animation().Revive();
}

void MainTrackMovementController::Exit_Resurrecting() { m_character->SetEnableInput(true); }

void MainTrackMovementController::Enter_AnimatedResurrecting() {
    m_character->SetEnableInput(false);
    Animation().SetFenloReviveTrigger();
    m_sourceRevivePosition = CalculateVirtualTrackPosition().m_location;
    m_trackRunner->AdvanceCurrentLaneToNearestNonGap(m_character->CurrentPosition());
    m_character->Teleport(m_sourceRevivePosition);
    Animation().TriggerForceFenloRevive();
}

void MainTrackMovementController::Update_AnimatedResurrecting() {
    const float duration = m_causeOfDeath == CauseOfDeath::DeathFall
                               ? Animation().ReviveFromGapAnimDuration()
                               : Animation().ReviveFromGroundAnimDuration();
    const float time = m_stateMachine->getTimeInState();
    if (time > duration - reviveFlashHalfDuration && HidePicture()) return CompleteRevive();
    const float blend = m_parameters->m_animatedReviveHorizontalMovement.At(time / duration);
    CharacterBody().MovePosition(glm::mix(m_sourceRevivePosition, m_trackRunner->Position(), blend));
}

bool MainTrackMovementController::HidePicture() {
    MenuBloomTransition* flash = MenuBloomTransition::Instance();
    if (!flash) return true;
    flash->StartTransition(reviveFlashHalfDuration, /*stopAtWhite*/ true, /*peak*/ 1); // unless it runs
    if (!flash->IsAtPeak()) return false;
    flash->FinishTransition();
    return true;
}

void MainTrackMovementController::CompleteRevive() {
    // The track is cleared around the character, and after a fall that is far below it.
    m_character->Teleport(m_trackRunner->Position());
    m_character->ClearPlaceablesAfterRevive();
    PQEventDispatch::GenerateEvent(EventNames::OnRevive);
    m_character->Revive();
    SetState(State::Running);
}

void MainTrackMovementController::SetReviveCountDown() {
    m_reviveSpeedMultiplierCountdown = m_parameters->m_speedMultiplierOnRevive.m_Duration;
    if (Combo* combo = Combo::Instance()) combo->ResumeTimer(m_reviveSpeedMultiplierCountdown);
}

} // namespace Zephrun
