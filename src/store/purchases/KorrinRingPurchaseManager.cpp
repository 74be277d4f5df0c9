#include "store/purchases/KorrinRingPurchaseManager.h"

#include "content/scoring/Dashing.h"
#include "profile/PlayerState.h"
#include "store/purchases/PurchaseHelper.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(KorrinRingPurchaseManager, MonoSingleton<KorrinRingPurchaseManager>, PurchaseItem,
         CompleteItemPurchase, CancelPurchase)
DESCRIBE(KorrinRingPurchase, Component, InitKorrinRingPurchase)

namespace {

constexpr int32_t itemCost = 4;

} // namespace

bool KorrinRingPurchaseManager::CanAffordItem(KorrinRingPurchaseItem item) const {
    const PlayerState* profile = PlayerState::Instance();
    return profile && profile->KorrinRings() >= GetItemCost(item);
}

int32_t KorrinRingPurchaseManager::GetItemCost(KorrinRingPurchaseItem) const { return itemCost; }

void KorrinRingPurchaseManager::SetItemToPurchase(KorrinRingPurchaseItem item) {
    m_itemToPurchase = item;
    PurchaseItem();
}

void KorrinRingPurchaseManager::PurchaseItem() {
    const auto complete = [self = Ref(this)](bool) {
        if (self) self->CompleteItemPurchase();
    };
    PurchaseHelper::ShowPurchaseConfirmation(purchaseType::KorrinRings, 0, complete);
}

void KorrinRingPurchaseManager::CompleteItemPurchase() {
    DialogSystem::Instance()->CloseAllPages();
    if (m_itemToPurchase == KorrinRingPurchaseItem::KorrinRingPurchaseDash && Dashing::NotNull())
        Dashing::Instance()->FillDashMeter();
    m_itemToPurchase = {};
}

void KorrinRingPurchase::InitKorrinRingPurchase() {
    if (auto* manager = KorrinRingPurchaseManager::Instance())
        manager->SetItemToPurchase(KorrinRingPurchaseManager::KorrinRingPurchaseItem::KorrinRingPurchaseDash);
}

} // namespace Zephrun
