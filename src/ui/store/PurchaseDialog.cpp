#include "ui/store/PurchaseDialog.h"

namespace Zephrun {

DESCRIBE(PurchaseDialog, DialogPage, ConfirmPurchase, CancelPurchase)

void PurchaseDialog::Answer(bool confirmed) {
    // Close() would close whichever dialog is on top.
    if (!IsHidden()) Close();
    // Call a copy, because the callback may replace the stored one.
    if (const PurchaseDelegate callback = m_callback) callback(confirmed);
}

} // namespace Zephrun
