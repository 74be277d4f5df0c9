#include "ui/store/CurrencyShortfallDialog.h"

#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

DESCRIBE(CurrencyShortfallDialog, DialogPage)

void CurrencyShortfallDialog::SetPurchase(VendorProduct* product, OnCurrencyShortfallComplete callback) {
    m_product = product;
    m_callback = std::move(callback);
}

} // namespace Zephrun
