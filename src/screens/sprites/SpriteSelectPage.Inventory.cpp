#include "screens/sprites/SpriteSelectPage.h"

#include "analytics/Telemetry.h"
#include "content/sprites/DurableSpriteInstance.h"
#include "platform/drawing/pictures/Picture.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "screens/sprites/DialogSpriteInventory.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/stacks/DialogSystem.h"

// Selling and upgrading sprites, and buying places for them.
namespace Zephrun {

// --- Sale ---

void SpriteSelectPage::OnSellSpriteButton() {
    m_spriteToSellIndex = m_selectedGridIndex;
    const SpriteInstance* sprite = SpriteAt(m_spriteToSellIndex);
    if (!sprite) return;
    const DurableSpriteInstance* durable = DurableSpriteAt(m_spriteToSellIndex);
    DialogSpriteInventory::DisplayProperties question;
    question.m_displayMode = DialogSpriteInventory::Mode::SpriteConfirmation;
    question.m_confirmationCallback = [page = Ref(this)] {
        if (page) page->OnSellSpriteConfirmed();
    };
    question.m_price = sprite->RingBreakdownValue();
    question.m_image = sprite->DisplayImage();
    question.m_level = durable ? durable->GetAbstractLevel() + 1 : 0;
    question.m_name = m_currentSpriteName;
    question.m_ability = m_currentSpriteAbility;
    question.m_salePrice = m_currentSpriteSalePrice;
    DialogSpriteInventoryHelper::OpenDialogSpriteInventory(question);
}

void SpriteSelectPage::OnSellSpriteConfirmed() {
    const std::shared_ptr<SpriteInstance> sprite = SharedSpriteAt(m_spriteToSellIndex);
    if (!sprite) return;
    PlayerStateWriter writer("OnSellSpriteConfirmed");
    Vendor::RewardContext reward(Vendor::ProductNames::GoldRingProductName, sprite->RingBreakdownValue());
    // Without its price the sprite is kept.
    if (Vendor::RewardContent(reward, writer, nullptr, "SellSprite")) {
        Telemetry::A10_SpriteUsed(*sprite, Telemetry::A10_SpriteUsedType::Currency, &reward);
        RemoveSprite(m_spriteToSellIndex, writer);
        m_onSpriteSold.Raise();
    }
    writer.Dispose();
    DialogSystem::Instance()->CloseCurrentPage();
    m_spriteToSellIndex = NoIndex;
}

void SpriteSelectPage::RemoveSprite(int32_t gridIndex, PlayerStateWriter& writer) {
    SpriteInventory::Instance()->Remove(InventoryIndexAt(gridIndex), writer);
    OnSpriteRemoved(gridIndex);
    OnTeamChanged();
    SaveTeam(writer);
    RebuildInventory();
}

// --- Upgrades ---

// The purchase may end much later, after a dialog that sold the missing rings. Until then the player may have
// selected, upgraded or sold sprites, or a download may have replaced them.
Vendor::OnPurchaseComplete SpriteSelectPage::PaymentFor(const std::shared_ptr<DurableSpriteInstance>& sprite,
                                                        PurchaseStep step) {
    return [page = Ref(this), paidFor = std::weak_ptr(sprite), level = sprite->GetLevel(),
            step](bool success, PlayerStateWriter* writer, Vendor::VendorContext* context) {
        if (!page) return false;
        if (success) {
            const std::shared_ptr<DurableSpriteInstance> upgraded = paidFor.lock();
            if (SpriteInventory::FindSprite(upgraded.get()) == NoIndex || upgraded->GetLevel() != level)
                return false;
            page->m_currentUpgradingSprite = upgraded;
        }
        return (page.Get()->*step)(success, writer, context);
    };
}

void SpriteSelectPage::OnUpgradeClicked() {
    if (!DurableSpriteAt(m_selectedGridIndex)) return;
    m_currentUpgradingSprite = SelectedDurableSprite();
    m_currentUpgradingSprite->Upgrade(
        PaymentFor(m_currentUpgradingSprite, &SpriteSelectPage::UpgradeConfirmed));
}

bool SpriteSelectPage::UpgradeConfirmed(bool success, PlayerStateWriter* writer,
                                        Vendor::VendorContext* context) {
    if (!success) return true;
    DurableSpriteInstance& sprite = *m_currentUpgradingSprite;
    sprite.CompleteUpgrade(true, writer, context);
    Telemetry::A9_SpriteUpgrade(sprite, context, {});
    if (SpriteGridItem* cell = GridItem(GridIndexOf(SpriteInventory::FindSprite(&sprite))))
        cell->SetItemLevel(sprite.GetAbstractLevel() + 1);
    OnTeamChanged();
    m_onUpgradeConfirmed.Raise();
    return true;
}

// --- More places ---

int32_t SpriteSelectPage::InventoryRows() const {
    const bool hasProfile = PlayerState::Instance();
    return hasProfile && m_gridRowSize > 0 ? SpriteInventory::NumUnlockedSlots() / m_gridRowSize : 0;
}

bool SpriteSelectPage::CanBuyRow() const {
    const VendorProduct* row = Vendor::GetProduct(Vendor::ProductNames::SpriteInventoryRowProductName);
    return row && SpriteInventory::NumUnlockedSlots() < row->GetCostIndexCount() * m_gridRowSize;
}

void SpriteSelectPage::OnAddRowButton() {
    // The locks of surplus sprites stay after the last row.
    if (!CanBuyRow())
        return DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::LABEL_SPRITES_FULL,
                                                           LanguageStringIdentifier::LABEL_SPRITES_FULL_INFO,
                                                           /*enqueue*/ false);
    DialogSpriteInventory::DisplayProperties question;
    question.m_displayMode = DialogSpriteInventory::Mode::RowConfirmation;
    question.m_row = InventoryRows();
    // A second tap must not buy another row.
    question.m_confirmationCallback = [page = Ref(this), row = question.m_row] {
        if (page && page->InventoryRows() == row) page->OnAddRowConfirmed();
    };
    DialogSpriteInventoryHelper::OpenDialogSpriteInventory(question);
}

void SpriteSelectPage::OnAddRowConfirmed() {
    if (CanBuyRow()) {
        Vendor::AttemptPurchase(
            Vendor::ProductNames::SpriteInventoryRowProductName, InventoryRows(), true,
            [page = Ref(this)](bool success, PlayerStateWriter* writer, Vendor::VendorContext* context) {
                return page && page->OnAddRowPaymentConfirmed(success, writer, context);
            });
    }
    DialogSystem::Instance()->CloseCurrentPage();
}

bool SpriteSelectPage::OnAddRowPaymentConfirmed(bool success, PlayerStateWriter* writer,
                                                Vendor::VendorContext* context) {
    if (!success) return true;
    // The row may have been bought already, through an earlier purchase that was waiting for rings.
    const auto* purchase = dynamic_cast<const Vendor::PurchaseContext*>(context);
    if (purchase && purchase->PurchaseIndex != InventoryRows()) return false;
    SpriteInventory::UnlockSlots(m_gridRowSize, *writer);
    m_newPlaces = m_gridRowSize;
    RebuildInventory();
    return true;
}

void SpriteSelectPage::OnAddSlotButton() {
    DialogSpriteInventory::DisplayProperties question;
    question.m_displayMode = DialogSpriteInventory::Mode::SlotConfirmation;
    question.m_confirmationCallback = [page = Ref(this)] {
        if (page) page->OnAddSlotConfirmed();
    };
    DialogSpriteInventoryHelper::OpenDialogSpriteInventory(question);
}

void SpriteSelectPage::OnAddSlotConfirmed() {
    Vendor::AttemptPurchase(
        Vendor::ProductNames::SpriteInventorySlotProductName, 0, true,
        [page = Ref(this)](bool success, PlayerStateWriter* writer, Vendor::VendorContext* context) {
            return page && page->OnAddSlotPaymentConfirmed(success, writer, context);
        });
    DialogSystem::Instance()->CloseCurrentPage();
}

} // namespace Zephrun
