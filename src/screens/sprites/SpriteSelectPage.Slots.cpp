#include "screens/sprites/SpriteSelectPage.h"

#include "content/sprites/SpriteInstance.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "screens/sprites/SpriteSlotController.h"
#include "ui/commands/OpenPreviousMenuPage.h"

namespace Zephrun {

// --- Choosing a slot ---

void SpriteSelectPage::SlotChanged(int32_t slot) {
    if (!SpriteSlotImageSelector::IsThisSlotUnlocked(slot)) return;
    if (slot == m_selectedSlot) {
        if (!IsSlotEmpty(slot)) DoUnequip(slot);
    } else {
        DeSelectSlot(m_selectedSlot);
        m_selectedSlot = m_desiredSlot = slot;
        SelectSprite(m_spriteSlots[slot], slot);
    }
}

void SpriteSelectPage::SelectDesiredSlot() {
    // Another profile may not have the slot that was selected last.
    if (!SpriteSlotImageSelector::IsThisSlotUnlocked(m_selectedSlot)) {
        DeSelectSlot(m_selectedSlot);
        if (m_desiredSlot == m_selectedSlot) m_desiredSlot = SpriteSlotImageSelector::InitialUnlockSlot;
        m_selectedSlot = SpriteSlotImageSelector::InitialUnlockSlot;
    }
    if (m_desiredSlot == m_selectedSlot) return;
    if (SpriteSlotImageSelector::IsThisSlotUnlocked(m_desiredSlot)) {
        DeSelectSlot(m_selectedSlot);
        m_selectedSlot = m_desiredSlot;
        return;
    }
    if (SpriteSlotImageSelector* image = m_slotImages.at(m_desiredSlot).Get()) image->BuySlot();
    m_desiredSlot = m_selectedSlot;
}

void SpriteSelectPage::DeSelectSlot(int32_t slot) {
    using enum SpriteSlotController::Event;
    SpriteSlotController* controller = m_slotControllers.at(slot).Get();
    if (!controller) return;
    const SpriteInstance* sprite = SpriteAt(m_spriteSlots[slot]);
    const bool isDurable = sprite && sprite->Type() == SpriteDefines::SpriteType::Durable;
    controller->TriggerEvent(!sprite     ? OnDeselectedNoSprite
                             : isDurable ? OnDeselectedDurableSprite
                                         : OnDeselectedConsumableSprite);
}

// --- Equipping ---

void SpriteSelectPage::OnEquipButton() {
    const bool isEquipped = std::ranges::count(m_spriteSlots, m_selectedGridIndex) > 0;
    if (SpriteAt(m_selectedGridIndex) && !isEquipped && !m_evolvePanelActive)
        DoEquip(m_selectedGridIndex, m_selectedSlot);
}

void SpriteSelectPage::DoEquip(int32_t gridIndex, int32_t slot) {
    const bool isTutorial = FTUEManager::IsPhaseActive(FTUEManager::Phase::FTUE_Sprite_Equip_First_sprite);
    GridItemSetEquip(m_spriteSlots[slot], false);
    m_spriteSlots[slot] = gridIndex;
    GridItemSetEquip(gridIndex, true);
    m_onSpriteEquipped.Raise();
    SelectSprite(gridIndex, slot);
    m_dirty = true;
    if (isTutorial) SaveTeamIfDirty("FTUE force sprite roster save");
}

void SpriteSelectPage::DoUnequip(int32_t slot) {
    GridItemSetEquip(m_spriteSlots[slot], false);
    m_spriteSlots[slot] = NoIndex;
    m_onSpriteUnequipped.Raise();
    SelectSprite(NoIndex, slot);
    m_dirty = true;
}

// --- Abilities ---

// Two sprites with the same ability cannot fly along together.
void SpriteSelectPage::ToggleDuplicateBehaviourSprites(bool disable) {
    for (int32_t index = 0; index < UsableSpriteCount(); ++index) {
        if (disable && !SpriteAt(index)) continue;
        if (disable && IsAbilityInOtherSlot(index))
            GridItemSetLocked(index, true, CellEvent::OnDisabledDuplicateBehaviour);
        else
            GridItemSetLocked(index, false, CellEvent::OnEnabled);
    }
}

bool SpriteSelectPage::IsAbilityInOtherSlot(int32_t gridIndex) const {
    const SpriteBehaviour* behaviour = SpriteAt(gridIndex)->Behaviour();
    for (int32_t slot = 0; slot < std::ssize(m_spriteSlots); ++slot) {
        const SpriteInstance* equipped = SpriteAt(m_spriteSlots[slot]);
        if (!equipped || slot == m_selectedSlot || m_spriteSlots[slot] == gridIndex) continue;
        if (behaviour && equipped->HasBehaviour(behaviour->Class())) return true;
    }
    return false;
}

// --- The profile ---

void SpriteSelectPage::ReadSlots() {
    for (const int32_t equipped : m_spriteSlots) GridItemSetEquip(equipped, false);
    for (int32_t slot = 0; slot < std::ssize(m_spriteSlots); ++slot) {
        m_spriteSlots[slot] = GridIndexOf(PlayerState::Instance()->GetSpriteInventoryIndexInSlot(slot));
        GridItemSetEquip(m_spriteSlots[slot], true);
    }
    m_dirty = false;
}

void SpriteSelectPage::SaveTeam(PlayerStateWriter& writer) {
    std::array<int32_t, SlotCount> slots;
    for (int32_t slot = 0; slot < std::ssize(slots); ++slot) {
        const int32_t stored = PlayerState::Instance()->GetSpriteInventoryIndexInSlot(slot);
        // The page does not show a sprite that only a newer version of the game knows. It stays in its slot
        // until the player equips another one.
        const bool isUnknown = stored >= SpriteInventory::GetNumSprites();
        slots[slot] = IsSlotEmpty(slot) && isUnknown ? stored : InventoryIndexAt(m_spriteSlots[slot]);
    }
    SpriteInventory::Instance()->SetSpriteSlots(slots, writer);
    m_dirty = false;
}

void SpriteSelectPage::SaveTeamIfDirty(const char* description) {
    if (!m_dirty) return;
    PlayerStateWriter writer(description);
    SaveTeam(writer);
    writer.Dispose();
}

void SpriteSelectPage::DialogGeneralInformationConfirm() {
    ReadSlots();
    OnTeamChanged();
    OpenPreviousMenuPage::OpenPreviousPage();
}

} // namespace Zephrun
