#pragma once

#include "store/Vendor.h"

namespace Zephrun {

// Knows which characters the player owns, and sells the others. A new player owns only Velko.
class CharacterUnLocks : public MonoSingleton<CharacterUnLocks> {
    REFLECTED
public:
    static constexpr std::string_view CharacterUnLocksProperty = "CharacterUnLocks";

    // None always counts as unlocked.
    static bool GetIsUnlocked(CharacterDefines::Type type);
    // Raises "OnUnlockCharacter" before the profile changes, even if the player already owns the character.
    static void UnLock(CharacterDefines::Type type, PlayerStateWriter& writer);
    // Records its own transaction.
    static void Lock(CharacterDefines::Type type);
    static void ResetCharacterUnlocks(PlayerStateWriter& writer);
    // Stores the whole bit mask. Without a writer it records its own transaction.
    static void OnCharacterUnLockChange(int32_t mask, PlayerStateWriter* existingWriter);

    // --- Purchases ---
    // Returns -1 for None and for a character that the catalogue does not have.
    static int32_t GetCharacterCost(CharacterDefines::Type type);
    static bool CanAffordCharacter(CharacterDefines::Type type);
    static void PurchaseCharacter(CharacterDefines::Type type, bool enqueuePage);
    // The vendor's completion callback.
    static bool ConfirmPurchaseCharacter(bool success, PlayerStateWriter* writer,
                                         Vendor::VendorContext* context);
    static void UnpurchasedCharacter(CharacterDefines::Type) {}
    void CancelPurchaseCharacter() { m_currentPurchaseCharacter = CharacterDefines::Type::None; }

    CharacterDefines::Type CurrentPurchaseCharacter() const { return m_currentPurchaseCharacter; }
    void SetCurrentPurchaseCharacter(CharacterDefines::Type type) { m_currentPurchaseCharacter = type; }
    int32_t CurrentCharacterCost() const { return m_currentPurchaseCost; }
    void SetCurrentCharacterCost(int32_t cost) { m_currentPurchaseCost = cost; }

protected:
    void OnStart() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter& writer);

    CharacterDefines::Type m_currentPurchaseCharacter = CharacterDefines::Type::None;
    int32_t m_currentPurchaseCost = 0;
};

} // namespace Zephrun
