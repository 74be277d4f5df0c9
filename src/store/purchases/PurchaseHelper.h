#pragma once

#include "ui/store/PurchaseDialog.h"

namespace Zephrun {

// Opens the dialog that asks the player to confirm a purchase.
class PurchaseHelper {
public:
    using PurchaseDelegate = PurchaseDialog::PurchaseDelegate;

    static void ShowConfirmation(PurchaseDelegate func) { ShowPurchaseConfirmation(std::move(func)); }
    static void ShowPurchaseConfirmation(PurchaseDelegate func);
    // Gold rings need no confirmation, so they are confirmed at once. The dialog reports to the callback that
    // it already has, not to `func`. Nothing happens if the dialog is not loaded. With `enqueue` it opens
    // when the current dialog closes.
    static void ShowPurchaseConfirmation(purchaseType currency, int32_t value, const PurchaseDelegate& func,
                                         bool enqueue = false);
};

} // namespace Zephrun
