#include "runner/character/Character.h"

#include "content/abilities/UnbreakableComboController.h"
#include "content/placeables/Enemy.h"
#include "content/rings/LightWeightRingStreak.h"
#include "content/rings/RingExplosion.h"
#include "content/scoring/Combo.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"
#include "screens/hud/SpriteBehaviourOverlay.h"
#include "shell/flow/GameFlow.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {
namespace {

void ResetDistanceWithoutDamage() {
    if (PlayerStats* stats = PlayerStats::Instance())
        stats->ResetStat(PlayerStats::Stat::DamageAvoidedDistance_Run);
}

// An equipped sprite may save a share of the rings that a hit costs.
void BankDroppedRings(int32_t heldRings) {
    SpriteInstance* sprite;
    const auto* behaviour = SpriteInventory::GetEquippedBehaviour<BankDroppedRingsBehaviour>(sprite);
    if (!behaviour) return;
    const auto amount =
        static_cast<int32_t>(static_cast<float>(heldRings) * behaviour->GetMultiplier(sprite, false));
    if (amount == 0) return;
    Scoring::Instance()->BankRingsAmount(amount);
    sprite->SetEffectActive(true);
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::sprite_ingame_feedback,
                                        [image = sprite->DisplayImage(),
                                         colour = sprite->Parent().PrimaryColour(),
                                         amount](OverlayPage& page) {
                                            if (auto* overlay = page.Get<SpriteBehaviourOverlay>())
                                                overlay->SetUpRingsBankedOverlay(image, colour, amount);
                                        });
}

} // namespace

// --- Hits ---

void Character::TakeSoftHit(bool tripForwardIfDeath) {
    ResetDistanceWithoutDamage();
    Scoring* scoring = Scoring::Instance();
    const int32_t heldRings = scoring ? scoring->CurrentHeldRings() : 0;
    // The death state breaks the combo or, if the runner can be revived, saves it for some couriers.
    if (!IsInShieldMode() && heldRings <= 0)
        return m_MainTrackMovementController.TriggerDeathState(tripForwardIfDeath);
    BreakCombo(false);
    DoStumble();
    if (IsInShieldMode()) return BreakShield();
    RingExplosion::TriggerRingLoss(heldRings);
    m_animationController.TriggerRingsLost();
    BankDroppedRings(heldRings);
    scoring->ResetCurrentHeldRings();
}

void Character::DoStumble() {
    m_invincibility.SetInvincible(true);
    m_animationController.TriggerStumble();
}

void Character::BreakCombo(bool isDead) {
    Combo* combo = Combo::Instance();
    if (!combo) return;
    if (!UnbreakableComboController::CharacterHasUnbreakableCombo(m_characterDefineType))
        return combo->BreakCombo();
    if (combo->ComboCount() < 1 || (isDead && !m_MainTrackMovementController.isAbleToResurrect())) return;
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_combo_protected);
    if (!isDead) {
        // The time that is left is shorter than the runner's recovery.
        combo->PauseTimer();
        return combo->ResumeTimer(0);
    }
    Team::RunningCharacter()->AnimationController().ProtectedCombo();
    if (m_MainTrackMovementController.IsDeadState()) combo->PauseTimer();
}

// --- Death and revival ---

void Character::GenerateOnPlayerDeathEvent() {
    ResetDistanceWithoutDamage();
    PlayerStateWriter writer("OnPlayerDeath"); // also records when a handler throws
    PQEventDispatch::GenerateEvent(EventNames::OnPlayerDeath, writer);
    writer.Dispose();
}

void Character::KillPlayer() {
    m_isAlive = false;
    ResetDistanceWithoutDamage();
    GameFlow::EndRun("End of Run", GameFlow::EndReason::Completed);
}

void Character::Revive() {
    ResetDistanceWithoutDamage();
    m_invincibility.Reset(); // a hit shortly before the death must not shorten the protection
    m_invincibility.SetInvincible(true);
    m_invincibility.JustRespawned = true;
    m_MainTrackMovementController.SetReviveCountDown();
    ExpireModes();
}

// The debug menu's switch is for every character.
bool Character::IsDebugInvincible() const {
    const auto* const defaults = CharacterDefaultParameters::Instance();
    return m_parameters->m_debugInvincible || (defaults && defaults->m_characterParameters.m_debugInvincible);
}

int32_t Character::MaxNumRevives() const {
    constexpr int32_t endMark = -1;
    const VendorProduct* product = Vendor::GetProduct(Vendor::ProductNames::ReviveProductName);
    const int32_t prices = product ? product->GetCostIndexCount() : 0;
    int32_t revives = 0;
    while (revives < prices && product->GetRawCostValue(revives) != endMark) ++revives;
    return revives;
}

int32_t Character::GetReviveCost(int32_t index) const {
    const std::vector<int32_t>& costs = m_parameters->m_reviveCosts;
    const bool isValid = index >= 0 && index < MaxNumRevives() && index < std::ssize(costs);
    return isValid ? costs[static_cast<std::size_t>(index)] : 0;
}

// --- Clearing the road ---

void Character::ClearPlaceablesAfterRevive() {
    const Track* track = CurrentTrack();
    if (!track) return;
    for (const Ref<TrackSegment>& segment : track->Segments()) {
        track->BanishPlaceablesAround(*segment, CurrentPosition(), m_parameters->m_afterReviveClearDistance,
                                      true, true);
    }
    LightWeightRingStreak::LowerNeedlessArcs(*this);
}

void Character::ClearPlaceablesAfterDash() {
    constexpr float reactionTime = 0.75f;
    constexpr float nearDistance = 5; // the runner could otherwise still touch it
    constexpr float breakingSpeed = 90;
    constexpr float timeForRingsToSink = 0.5f;
    const Track* track = CurrentTrack();
    if (!track) return;
    const float clearDistance = m_parameters->m_dashEndClearDistance;
    const float surpriseDistance = reactionTime * CurrentBaseSpeed();
    const auto clear = [&](const auto& placeables) {
        for (const auto& placeable : placeables) {
            const float ahead =
                glm::dot(placeable->Owner().Position() - CurrentPosition(), TrackRunner()->Forward());
            if (std::abs(ahead) > clearDistance) continue;
            const bool isBehind = ahead < -1; // below the picture
            // What the dash has hidden must not appear right before the runner.
            const bool wouldSurprise = !placeable->Owner().IsActive() && ahead < surpriseDistance;
            if (wouldSurprise)
                placeable->Banish();
            else if (!isBehind && placeable->IsThreat())
                m_placeablesToBreak.Add(*placeable, std::max(ahead - nearDistance, 0.0f) / breakingSpeed);
        }
    };
    for (const Ref<TrackSegment>& segment : track->Segments()) {
        clear(segment->TrackObjects());
        clear(segment->TrackObstacles());
    }
    m_clearingTimeLeft = clearDistance / breakingSpeed + timeForRingsToSink;
    UpdateClearing();
}

void Character::UpdateClearing() {
    constexpr float sinkingSpeed = 8;
    if (m_clearingTimeLeft <= 0) return;
    m_clearingTimeLeft -= Time::Delta();
    m_placeablesToBreak.Advance(Time::Delta());
    while (TrackPlaceable* placeable = m_placeablesToBreak.TakeDue()) {
        if (const Enemy* enemy = placeable->Get<Enemy>())
            m_trackCollision.TriggerKillPFXOfRightEnemy(*enemy);
        else if (placeable->Get<TrackObstacle>()) // not a mine that the boss has yet to throw
            m_animationController.TriggerObstacleSmashed();
        placeable->Break();
    }
    LightWeightRingStreak::LowerNeedlessArcs(*this, sinkingSpeed * Time::Delta());
}

} // namespace Zephrun
