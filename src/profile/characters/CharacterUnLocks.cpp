/*
 * Keeps the owned characters as one bit per character id in a single mask in the profile. UnLock,
 * Lock and the reset each work out a new mask and pass it to OnCharacterUnLockChange, which stores
 * it. A purchase goes through the vendor, which reports the result to ConfirmPurchaseCharacter,
 * where the team page and the tutorial catch up.
 */
#include "profile/characters/CharacterUnLocks.h"

#include "core/events/PQEventDispatch.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "screens/team/CharacterSelectPage.h"
#include "screens/team/TeamSwapInformation.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

DESCRIBE(CharacterUnLocks, MonoSingleton<CharacterUnLocks>, Event_PlayerStateCreated)

namespace {

constexpr CharacterDefines::Type firstCharacter = CharacterDefines::Type::Velko;

// Returns 0 for None, which has no bit.
int32_t UnlockBit(CharacterDefines::Type type) {
    // Ids 0 to 30 get a bit, so id 3 gives 1 << 3 = 8. The range check keeps the shift away from
    // the sign bit and from negative counts, which would be undefined.
    const int32_t id = CharacterDefines::GetCharacterID(type);
    return id >= 0 && id < std::numeric_limits<int32_t>::digits ? 1 << id : 0;
}

} // namespace

void CharacterUnLocks::OnStart() { PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this); }

void CharacterUnLocks::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    constexpr int32_t middleSlot = 1;
    std::array<CharacterDefines::Type, CharacterDefines::MaxLoadedCharacters> team{};
    team[middleSlot] = firstCharacter;
    // The event's writer is passed on, so the mask and the team slots are changed through the same
    // writer.
    ResetCharacterUnlocks(writer);
    TeamSwapInformation::UpdateTeam(middleSlot, firstCharacter);
    writer.PlayerState.SetCharacterSlots(team);
}

// --- Ownership ---

bool CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type type) {
    // None has no bit, so the mask test alone would report it as locked.
    return type == CharacterDefines::Type::None ||
           (PlayerState::Instance()->CharacterUnlocks & UnlockBit(type));
}

void CharacterUnLocks::UnLock(CharacterDefines::Type type, PlayerStateWriter& writer) {
    if (!UnlockBit(type)) return;
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::CharactersUnlocked, 1);
    PQEventDispatch::GenerateEvent(EventNames::OnUnlockCharacter, writer);
    // The mask is read after the event, so that a character that a handler has granted is not lost.
    OnCharacterUnLockChange(PlayerState::Instance()->CharacterUnlocks | UnlockBit(type), &writer);
}

void CharacterUnLocks::Lock(CharacterDefines::Type type) {
    if (!UnlockBit(type)) return;
    // Clears one bit and keeps the others: mask 5 without bit 4 becomes 1. A character that is not
    // owned leaves the mask as it was.
    OnCharacterUnLockChange(PlayerState::Instance()->CharacterUnlocks & ~UnlockBit(type), nullptr);
}

void CharacterUnLocks::ResetCharacterUnlocks(PlayerStateWriter& writer) {
    // Replaces the mask instead of adding to it, so every other character is lost.
    OnCharacterUnLockChange(UnlockBit(firstCharacter), &writer);
}

void CharacterUnLocks::OnCharacterUnLockChange(int32_t mask, PlayerStateWriter* existingWriter) {
    // A passed writer is not disposed here, because its caller may still add changes, as
    // Event_PlayerStateCreated does with the team slots.
    if (existingWriter) return existingWriter->PlayerState.SetCharacterUnlocks(mask);
    PlayerStateWriter writer("CharacterUnlocks");
    writer.PlayerState.SetCharacterUnlocks(mask);
    writer.Dispose();
}

// --- Purchases ---

int32_t CharacterUnLocks::GetCharacterCost(CharacterDefines::Type type) {
    if (type == CharacterDefines::Type::None) return -1;
    const VendorProduct* product = Vendor::GetProduct(CharacterDefines::GetProductName(type));
    // A missing product gives -1 rather than 0, which would look like a free character.
    return product ? product->CalculateCost(0).m_cost : -1;
}

bool CharacterUnLocks::CanAffordCharacter(CharacterDefines::Type type) {
    return PlayerState::Instance()->KorrinRings() >= GetCharacterCost(type);
}

void CharacterUnLocks::PurchaseCharacter(CharacterDefines::Type type, bool /*enqueuePage*/) {
    if (GetIsUnlocked(type)) return;
    // Comes before the attempt, so that the rings are there when the vendor handles the purchase.
    if (FTUEManager::HelpsToPay(GetCharacterCost(type))) FTUEManager::TopUpRings();
    Vendor::AttemptPurchase(Vendor::PurchaseContext(CharacterDefines::GetProductName(type)),
                            ConfirmPurchaseCharacter);
}

bool CharacterUnLocks::ConfirmPurchaseCharacter(bool success, PlayerStateWriter* writer,
                                                Vendor::VendorContext* context) {
    if (!success) return true;
    // The character comes from the purchase's own metadata, so a later change of
    // m_currentPurchaseCharacter has no effect here.
    CharacterSelectPage::UpdatePurchaseState(std::get<CharacterDefines::Type>(context->Metadata));
    if (CharacterSelectPage* page = CharacterSelectPage::Instance(); page && FTUEManager::IsFTUEActive())
        page->SaveTeam(writer);
    // Uses the purchase's writer, so the tutorial's progress is recorded along with the purchase.
    if (FTUEManager::IsPhaseActive(FTUEManager::Phase::FTUE_Character_Purchase))
        FTUEManager::CompletePhaseImmediately(FTUEManager::Phase::FTUE_Character_Purchase, *writer);
    return true;
}

} // namespace Zephrun
