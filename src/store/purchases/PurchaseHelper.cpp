#include "store/purchases/PurchaseHelper.h"

#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

void PurchaseHelper::ShowPurchaseConfirmation(PurchaseDelegate func) {
    DialogSystem::Instance()->ShowPage(
        DialogPageIdentifier::purchaseconfirmation, {},
        [func = std::move(func)](GuiPage& page) { static_cast<PurchaseDialog&>(page).SetPurchase(func); });
}

void PurchaseHelper::ShowPurchaseConfirmation(purchaseType currency, int32_t /*value*/,
                                              const PurchaseDelegate& /*func*/, bool enqueue) {
    auto* dialog = Scenes::FindFirst<PurchaseDialog>();
    if (!dialog) return;
    if (currency == purchaseType::Rings)
        dialog->ConfirmPurchase();
    else if (enqueue)
        DialogSystem::Instance()->EnqueuePageAfterCurrent(DialogPageIdentifier::purchaseconfirmation);
    else
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::purchaseconfirmation);
}

} // namespace Zephrun
