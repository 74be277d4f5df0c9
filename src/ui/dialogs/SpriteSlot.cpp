#include "ui/dialogs/SpriteSlot.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Scene.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "screens/sprites/SpriteSlotController.h"
#include "ui/store/ProductPriceHelper.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(SpriteSlot, DialogPage, CostIndex, SetCostIndex, PurchaseButtonClicked, m_slot2Title, m_slot2Desc,
         m_slot3Title, m_slot3Desc, m_priceHelper, m_productID)

void SpriteSlot::PrepareDialog(int32_t slotNum, Object* slotObj) {
    m_slot = slotNum;
    m_SlotObject = slotObj;
    m_costIndex = -1;
    for (int32_t slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot)
        m_costIndex += SpriteSlotImageSelector::IsThisSlotUnlocked(slot);
}

void SpriteSlot::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    if (m_priceHelper) m_priceHelper->RefreshFields();
    ShowPart(m_slot2Title, m_costIndex == 0);
    ShowPart(m_slot2Desc, m_costIndex == 0);
    ShowPart(m_slot3Title, m_costIndex == 1);
    ShowPart(m_slot3Desc, m_costIndex == 1);
}

void SpriteSlot::PurchaseButtonClicked() {
    Close(); // if rings are missing, their offer opens after this dialog
    Vendor::AttemptPurchase(m_productID, m_costIndex, true, PurchaseCallback(m_slot, m_SlotObject));
}

Vendor::OnPurchaseComplete SpriteSlot::PurchaseCallback(int32_t slot, Ref<Object> slotObject) {
    return [slot, slotObject](bool success, PlayerStateWriter* writer, Vendor::VendorContext*) {
        if (!success) return true;
        if (SpriteSlotImageSelector::IsThisSlotUnlocked(slot)) return false; // the player already has it
        writer->PlayerState.SetSpriteSlotUnlocked(slot, true);
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::SpritesUnlocked, 1);
        PQEventDispatch::GenerateEvent(EventNames::OnUnlockSprite);
        if (!slotObject) return true;
        if (auto* image = slotObject->Get<SpriteSlotImageSelector>()) image->Refresh();
        if (auto* lock = Scenes::FindFirst<SpriteSlotLock>()) lock->ReassessSlotButtons();
        return true;
    };
}

} // namespace Zephrun
