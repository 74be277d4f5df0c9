/*
 * Keeps the slot table of the run, moves the cameras' dummy and carries out revives. The loader
 * fills the table through InitialiseCharacters, and a team swap exchanges its entries, so the
 * runner is whoever is in the middle slot at that moment. The dummy hangs on the runner and has to
 * be taken back before the loader destroys members. Revives are limited by comparing the run's
 * counts in PlayerStats with the limits of the runner or the VIP status.
 */
#include "runner/character/Team.h"

#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/CameraStateMachine.h"
#include "profile/PlayerStats.h"
#include "shell/flow/PauseSystem.h"
#include "store/vip/VipManager.h"

namespace Zephrun {

DESCRIBE(Team, MonoSingleton<Team>, m_cameraDummy, m_freezeFrameMinimumDuration, m_videoReviveAlwaysAppears,
         StartTeamMatesLeaving, Event_StartTeamSwap, Event_EndRunning)

void Team::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::StartTeamSwap, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
}

void Team::Event_StartTeamSwap() { StartTeamSwap(); }

void Team::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    AbandonSwap();
    if (Character* character = CurrentCharacter()) character->SetEnableInput(false);
    // The run may end while the swap has the camera switched off, and AbandonSwap has stopped the
    // routine that would switch it on again.
    CameraController::SetCameraEnabled(true);
}

// --- Slots ---

void Team::InitialiseCharacters(const std::array<Object*, Slots>& objects,
                                const std::array<CharacterDefines::Type, Slots>& types) {
    for (std::size_t slot = 0; slot < Slots; ++slot) {
        if (!objects[slot]) continue;
        objects[slot]->SetParent(&Owner());
        Character* character = objects[slot]->GetInSubtree<Character>(Object::Include::Inactive);
        // The type is stored even if the model has no Character component. HasMember then still
        // treats the slot as empty.
        m_characters[slot] = {types[slot], character};
        if (character) character->SetCharType(types[slot]);
    }
    Character* runner = CurrentCharacter();
    if (!runner) return;
    runner->SetEnableInput(true);
    AttachCameraDummy();
    CameraStateMachine::FollowRunner();
}

// Once there is a dummy, the middle slot must hold a character. InitialiseCharacters therefore
// returns before this call if it has no runner.
void Team::AttachCameraDummy() {
    if (!m_cameraDummy) return;
    // With its world pose it would keep the turn in which the last run ended.
    m_cameraDummy->SetParent(&CurrentCharacter()->Owner(), Object::Keep::LocalPose);
    m_cameraDummy->SetLocalPosition(glm::vec3(0));
}

void Team::retrieveCameraDummy() {
    if (m_cameraDummy) m_cameraDummy->SetParent(&Owner(), Object::Keep::LocalPose);
}

void Team::ResetCurrentCharacters() {
    // The references to the characters stay, so CurrentCharacter() can still return the old runner
    // until the next loading.
    for (CharacterData& slot : m_characters) slot.m_type = CharacterDefines::Type::None;
}

TrackPiece::Lane Team::getStartLane(const CharacterBase& character) const {
    for (std::size_t slot = 0; slot < Slots; ++slot) {
        if (m_characters[slot].m_character.Get() == &character) return static_cast<TrackPiece::Lane>(slot);
    }
    return TrackPiece::Lane::Any;
}

// None is matched like any other type: with None, Velko, None the result for None is lane 0, not
// Any. A repeated character gives its lowest lane.
TrackPiece::Lane Team::getStartLane(CharacterDefines::Type characterType) const {
    for (std::size_t slot = 0; slot < Slots; ++slot) {
        if (m_characters[slot].m_type == characterType) return static_cast<TrackPiece::Lane>(slot);
    }
    return TrackPiece::Lane::Any;
}

void Team::SwapCharacterSlots(TrackPiece::Lane first, TrackPiece::Lane second) {
    std::swap(m_characters[static_cast<std::size_t>(first)], m_characters[static_cast<std::size_t>(second)]);
}

// --- Revives ---

bool Team::CanRevive(bool advert) const {
    if (advert) return Vendor::CanPurchaseWithIncentivisedVideoAd() && AcceptsAdvertForRevive();
    return PlayerStats::GetStat(PlayerStats::Stat::PaidRevive_Run) < CurrentCharacter()->MaxNumRevives();
}

bool Team::AcceptsAdvertForRevive() const {
    // Normally an advert is accepted only before the first paid revive of the run. The flag lifts
    // that condition, but not the limit on advert revives.
    return CanReviveWithRV() &&
           (m_videoReviveAlwaysAppears || PlayerStats::GetStat(PlayerStats::Stat::PaidRevive_Run) <= 0);
}

bool Team::CanReviveWithRV() const {
    return PlayerStats::GetStat(PlayerStats::Stat::FreeVideoRevive_Run) <
           CurrentCharacter()->MaxNumAdRevives();
}

bool Team::CanVipRevive() const {
    return PlayerStats::GetStat(PlayerStats::Stat::FreeVIPRevive_Run) < VipManager::CurrentVipFreeRevives();
}

void Team::Revive(bool advert, std::optional<CostType> type, int32_t cost) {
    // The order decides what a revive uses up: an advert first, then a free VIP revive, and only
    // without either of them the paid one. A paid revive without a type counts as gold rings, so
    // it adds nothing to the Korrin ring spending.
    if (advert) {
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::FreeVideoRevive, 1);
        FreeRevive("Incentivised Video");
    } else if (CanVipRevive()) {
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::FreeVIPRevive, 1);
        FreeRevive("VIP Mode");
    } else {
        CompletePaidRevive(type.value_or(CostType::GoldRings), cost);
    }
}

void Team::CompletePaidRevive(CostType type, int32_t cost) {
    ResurrectCurrentCharacter();
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::PaidRevive, 1);
    if (type == CostType::KorrinRings)
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::KRRSpentReviving, cost);
    Telemetry::A24_RunRevive("Paid", "Korrin Rings", cost);
}

void Team::FreeRevive(std::string_view reason) {
    ResurrectCurrentCharacter();
    Telemetry::A24_RunRevive("Free", reason, 0);
}

// Free and paid revives both pass through here; the callers record which kind it was.
void Team::ResurrectCurrentCharacter() {
    PauseSystem::Instance()->ForceUnpauseCountdown();
    CurrentCharacter()->MainTrackMovementController().Resurrect();
    PlayerStats::Instance()->OnUsedRevive();
}

} // namespace Zephrun
