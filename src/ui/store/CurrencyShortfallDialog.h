#pragma once

#include "ui/pages/DialogPage.h"

#include <functional>

namespace Zephrun {

class VendorProduct;

// Offers a pack of rings to a player who cannot afford something.
// PENDING: CurrencyShortfallDialog. Placeholder: it has no page.
class CurrencyShortfallDialog : public DialogPage {
    REFLECTED
public:
    using OnCurrencyShortfallComplete = std::function<void(bool wasBought)>;

    void SetPurchase(VendorProduct* product, OnCurrencyShortfallComplete callback);

private:
    Ref<VendorProduct> m_product;
    OnCurrencyShortfallComplete m_callback;
};

} // namespace Zephrun
