#pragma once

#include "shell/text/LanguageStringIdentifierFwd.h"
#include "ui/pages/DialogPage.h"

#include <functional>

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class VendorProduct;

// Offers a pack of rings to a player who cannot afford something. Each way out of it must report an answer,
// because the first purchase is waiting for it.
class CurrencyShortfallDialog : public DialogPage {
    REFLECTED
public:
    using OnCurrencyShortfallComplete = std::function<void(bool wasBought)>;

    // Call this before the dialog is shown.
    void SetPurchase(VendorProduct* product, OnCurrencyShortfallComplete callback);
    // Buys the pack and reports whether that succeeded.
    void ConfirmPurchase();
    void CancelPurchase();

    // --- Texts and numbers of the pack ---
    int32_t KorrinRings() const;
    int32_t Rings() const;
    std::string Price() const;
    std::string Description() const;
    std::string Contents() const;

private:
    Ref<VendorProduct> m_product;
    OnCurrencyShortfallComplete m_callback;
    LanguageStringIdentifier m_descriptionId{};
    bool m_bBuyingKorrinRings = false;
    Ref<Object> m_buyWithKorrinRings; // the button for a pack that costs premium rings
    Ref<Object> m_buyWithMoney;       // the button for a pack that costs real money
    Ref<Text> m_titleText;
    Ref<Text> m_infoText;
    Ref<Image> m_productIcon;
};

} // namespace Zephrun
