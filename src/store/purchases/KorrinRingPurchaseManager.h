#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Offers items for premium rings during a run.
class KorrinRingPurchaseManager : public MonoSingleton<KorrinRingPurchaseManager> {
    REFLECTED
public:
    enum class KorrinRingPurchaseItem : int32_t {
        KorrinRingPurchaseInvalid = 0,
        KorrinRingPurchaseShield = 1,
        KorrinRingPurchaseDash = 2
    };

    bool CanAffordItem(KorrinRingPurchaseItem item) const;
    int32_t GetItemCost(KorrinRingPurchaseItem item) const;
    // Remembers the item and asks the player to confirm.
    void SetItemToPurchase(KorrinRingPurchaseItem item);
    void PurchaseItem();
    // Closes all dialogs and hands the item over. It charges nothing.
    void CompleteItemPurchase();
    void CancelPurchase() { m_itemToPurchase = {}; }

private:
    KorrinRingPurchaseItem m_itemToPurchase{};
};

// Starts the purchase of a full dash meter, for a button or a trigger.
class KorrinRingPurchase : public Component {
    REFLECTED
public:
    void InitKorrinRingPurchase();
};

} // namespace Zephrun
