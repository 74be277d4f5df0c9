/*
 * Lets a developer browse the enabled sprites and buy, remove, upgrade, reset, equip or unequip
 * the selected one. The selection is an index into a list taken at creation, and ownership, level
 * and slot are looked up in the profile when needed. CurrentView gathers these into one value;
 * SpriteChanged draws it and keeps it, and OnFrame draws again when a new one differs. Button
 * handlers write through a transaction and mostly redraw at once, while the others leave that to
 * OnFrame.
 */
#include "debug/menu/profile/SpriteDebugHandler.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "content/sprites/SpriteDatabase.h"
#include "platform/interface/Button.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/prizes/SpriteDropManager.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(DebugUnlockSpritesHandler, DebugButton)
DESCRIBE(SpriteDebugHandler, Component, HasSprite, SpritePicture, NumSprites, MinutesUntilDrop,
         m_selectSpriteButton, m_purchaseSpriteButton, m_removeSpriteButton, m_upgradeSpriteButton,
         m_equipSpriteButton, m_unequipSpriteButton, m_resetSpriteButton, m_clearInventoryButton,
         m_decreaseDropTimeButton, m_spriteTypeText, m_currentSpriteText, m_spriteLevelText)

void DebugUnlockSpritesHandler::Click() {
    // Sprites and slots are written as two transactions, and the first is closed before the second
    // opens.
    PlayerStateWriter sprites("DebugUnlockSpritesHandler");
    for (const SpriteDefinition& definition : SpriteDatabase::GetAllEnabledSprites())
        SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(definition), sprites);
    sprites.Dispose();
    PlayerStateWriter slots("Debug Unlock Sprite Slots");
    for (int32_t slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot)
        slots.PlayerState.SetSpriteSlotUnlocked(slot, true);
    slots.Dispose();
}

void SpriteDebugHandler::OnCreate() {
    Component::OnCreate();
    const auto listen = [this](const Ref<Button>& button, void (SpriteDebugHandler::*operation)()) {
        if (button) button->onClick.Add(this, operation);
    };
    listen(m_selectSpriteButton, &SpriteDebugHandler::OnSelectSpriteClicked);
    listen(m_purchaseSpriteButton, &SpriteDebugHandler::OnPurchaseSpriteClicked);
    listen(m_removeSpriteButton, &SpriteDebugHandler::OnRemoveSpriteClicked);
    listen(m_upgradeSpriteButton, &SpriteDebugHandler::OnUpgradeSpriteClicked);
    listen(m_equipSpriteButton, &SpriteDebugHandler::OnEquipSpriteClicked);
    listen(m_unequipSpriteButton, &SpriteDebugHandler::OnUnequipSpriteClicked);
    listen(m_resetSpriteButton, &SpriteDebugHandler::OnResetSpriteClicked);
    listen(m_clearInventoryButton, &SpriteDebugHandler::OnSpriteClearInventoryButtonClicked);
    listen(m_decreaseDropTimeButton, &SpriteDebugHandler::OnDecreaseDropTimeClicked);
    // m_spriteIndex refers to this list, so the two must change together.
    m_sprites = SpriteDatabase::GetAllEnabledSprites();
    SpriteChanged();
}

// --- The view ---

int32_t SpriteDebugHandler::NumSprites() const { return SpriteInventory::GetNumSprites(); }

int32_t SpriteDebugHandler::MinutesUntilDrop() const {
    const SpriteDropManager* drops = SpriteDropManager::Instance();
    // 0 stands for a drop that is ready, and also for a missing manager.
    if (!drops || drops->IsSpriteDropReady()) return 0;
    // Rounds up, so that 90 seconds show as 2 minutes and the last 10 seconds as 1, not as a drop
    // that is ready.
    return static_cast<int32_t>(
        std::chrono::ceil<std::chrono::minutes>(drops->GetTimeUntilNextSpriteDrop()).count());
}

SpriteDefinition SpriteDebugHandler::Selected() const {
    // An empty list gives an empty definition, so the view can be drawn without a special case.
    return m_sprites.empty() ? SpriteDefinition::CreateEmpty() : m_sprites[m_spriteIndex];
}

int32_t SpriteDebugHandler::OwnedIndex() const {
    // If the player owns several sprites of this kind, the first one found stands for all of them
    // in the view and the buttons.
    return m_sprites.empty() ? SpriteInventory::NoIndex
                             : SpriteInventory::FindFirstIndexOf(m_sprites[m_spriteIndex]);
}

DurableSpriteInstance* SpriteDebugHandler::OwnedDurable() const {
    // The index may be NoIndex or belong to a consumable sprite, so callers test the result for
    // null.
    return SpriteInventory::GetSpriteAsDurable(OwnedIndex());
}

SpriteDebugHandler::View SpriteDebugHandler::CurrentView() const {
    View view{.Selected = m_spriteIndex, .OwnedIndex = OwnedIndex()};
    // For a sprite that is not owned, level and slot keep their defaults.
    if (view.OwnedIndex == SpriteInventory::NoIndex) return view;
    if (const DurableSpriteInstance* sprite = OwnedDurable()) view.Level = sprite->GetAbstractLevel();
    view.Slot = PlayerState::Instance()->GetSlotForSpriteInventoryIndex(view.OwnedIndex);
    return view;
}

void SpriteDebugHandler::OnFrame() {
    // Notices changes that other buttons of the menu make, as well as those of the handlers here
    // that do not redraw.
    if (CurrentView() != m_shownView) SpriteChanged();
}

void SpriteDebugHandler::SpriteChanged() {
    // Stored first, because the rest of the method reads it and the next OnFrame compares with it.
    m_shownView = CurrentView();
    const SpriteDefinition definition = Selected();
    const bool isDurable = definition.Type == SpriteDefines::SpriteType::Durable;
    const bool isOwned = m_shownView.OwnedIndex != SpriteInventory::NoIndex;
    const bool isEquipped = m_shownView.Slot >= 0;
    // The picture comes from a temporary instance at the owned level, which is not added to the
    // inventory. Without a level, max turns a negative value into 0.
    const std::shared_ptr<SpriteInstance> preview =
        SpriteInventory::CreateSpriteInstance(definition, std::max(m_shownView.Level, 0));
    m_picture = preview ? preview->DisplayImage() : nullptr;

    SetPartText(m_spriteTypeText, Format("Type: {0}", EnumName(definition.Type)));
    SetPartText(m_currentSpriteText, definition.Name);
    // Levels count from 0 inside and from 1 on the page: level 0 shows as "Level1".
    SetPartText(m_spriteLevelText, isOwned ? Format("Level{0}", m_shownView.Level + 1) : std::string());
    ShowPart(m_spriteLevelText, isDurable);
    // The player may own several consumable sprites of a kind.
    ShowPart(m_purchaseSpriteButton, definition.IsValid() && !(isOwned && isDurable));
    ShowPart(m_removeSpriteButton, isOwned);
    ShowPart(m_upgradeSpriteButton, isOwned && isDurable);
    ShowPart(m_resetSpriteButton, isOwned && isDurable);
    // Equip and unequip are not shown together, and a sprite that is not owned has neither.
    ShowPart(m_equipSpriteButton, isOwned && !isEquipped);
    ShowPart(m_unequipSpriteButton, isEquipped);
}

void SpriteDebugHandler::OnSelectSpriteClicked() {
    // Moves on at least once and stops at the next sprite that is still enabled. The limit ends
    // the search after one full circle, back at the old selection if none is enabled.
    for (std::size_t tries = 0; tries < m_sprites.size(); ++tries) {
        // After the last sprite comes the first: with 5 sprites, index 4 leads to (4 + 1) % 5 = 0.
        m_spriteIndex = (m_spriteIndex + 1) % static_cast<int32_t>(m_sprites.size());
        if (SpriteDatabase::IsSpriteEnabledInGame(m_sprites[m_spriteIndex])) break;
    }
    SpriteChanged();
}

// --- The inventory ---

void SpriteDebugHandler::OnPurchaseSpriteClicked() {
    if (m_sprites.empty()) return;
    PlayerStateWriter writer("OnPurchaseSpriteClicked");
    // The new instance is created without a level, unlike the preview.
    SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(Selected()), writer);
    writer.Dispose();
    SpriteChanged();
}

void SpriteDebugHandler::OnRemoveSpriteClicked() {
    if (OwnedIndex() == SpriteInventory::NoIndex) return;
    PlayerStateWriter writer("OnRemoveSpriteClicked");
    // Removes the first owned one; if more of the kind are left, the redraw shows the next.
    SpriteInventory::Instance()->Remove(OwnedIndex(), writer);
    writer.Dispose();
    SpriteChanged();
}

void SpriteDebugHandler::OnUpgradeSpriteClicked() {
    DurableSpriteInstance* sprite = OwnedDurable();
    // The player must not pay for a level that does not exist.
    if (sprite && !sprite->IsAtMaxLevel()) sprite->Upgrade();
}

void SpriteDebugHandler::OnResetSpriteClicked() {
    // Null for a consumable sprite or one that is not owned, and then no transaction is opened.
    DurableSpriteInstance* sprite = OwnedDurable();
    if (!sprite) return;
    PlayerStateWriter writer("OnResetSpriteClicked");
    sprite->Reset(writer);
    writer.Dispose();
    SpriteChanged();
}

void SpriteDebugHandler::OnSpriteClearInventoryButtonClicked() {
    if (SpriteInventory::IsNull()) return;
    PlayerStateWriter writer("OnSpriteClearInventoryButtonClicked");
    // The selection stays as it is, and OnFrame redraws once it finds the sprite no longer owned.
    SpriteInventory::Instance()->ClearInventory(writer);
    writer.Dispose();
}

void SpriteDebugHandler::OnDecreaseDropTimeClicked() {
    if (const SpriteDropManager* drops = SpriteDropManager::Instance())
        drops->DecreaseSpriteDropTime(std::chrono::hours(1));
}

// --- The slots ---

void SpriteDebugHandler::WriteSlot(int32_t slot, int32_t inventoryIndex, const char* transaction) const {
    // Edits a copy of all the slots, because SetSpriteSlots takes the whole list; the other slots
    // keep their sprites.
    std::vector<int32_t> slots = PlayerState::Instance()->SpriteSlots;
    slots.at(slot) = inventoryIndex;
    PlayerStateWriter writer(transaction);
    SpriteInventory::Instance()->SetSpriteSlots(slots, writer);
    writer.Dispose();
}

void SpriteDebugHandler::OnEquipSpriteClicked() {
    if (OwnedIndex() == SpriteInventory::NoIndex) return;
    const PlayerState& profile = *PlayerState::Instance();
    int32_t slot = 0;
    // Looks for the first slot that is unlocked and holds no sprite; a negative index means empty.
    // If slot 0 is locked and slot 1 is open and empty, the result is 1.
    while (slot < SpriteDefines::MaxLoadedSprites &&
           (!profile.GetSpriteSlotUnlocked(slot) || profile.GetSpriteInventoryIndexInSlot(slot) >= 0))
        ++slot;
    // With no free slot the search ends at MaxLoadedSprites, and the sprite in this slot gives way
    // to the new one.
    constexpr int32_t slotToReplace = 1;
    WriteSlot(slot < SpriteDefines::MaxLoadedSprites ? slot : slotToReplace, OwnedIndex(),
              "OnEquipSpriteClicked");
    SpriteChanged();
}

void SpriteDebugHandler::OnUnequipSpriteClicked() {
    // Taken from the profile now and not from m_shownView, which may be a frame old.
    const int32_t slot = CurrentView().Slot;
    if (slot < 0) return;
    // NoIndex marks the slot as empty; the sprite itself stays in the inventory.
    WriteSlot(slot, SpriteInventory::NoIndex, "OnUnequipSpriteClicked");
    SpriteChanged();
}

} // namespace Zephrun
