#include "ui/store/CurrencyShortfallDialog.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

DESCRIBE(CurrencyShortfallDialog, DialogPage, ConfirmPurchase, CancelPurchase, KorrinRings, Rings, Price,
         Description, Contents, m_buyWithKorrinRings, m_buyWithMoney, m_titleText, m_infoText, m_productIcon)

void CurrencyShortfallDialog::SetPurchase(VendorProduct* product, OnCurrencyShortfallComplete callback) {
    m_product = product;
    m_callback = std::move(callback);
    if (!product) return;

    using Currency = VendorProduct::ProductCost::Type;
    const bool isForMoney = product->IsAppStoreProduct();
    if (m_buyWithKorrinRings) {
        m_buyWithKorrinRings->SetActive(!isForMoney &&
                                        product->CalculateCost(0).m_type == Currency::KorrinRings);
    }
    if (m_buyWithMoney) m_buyWithMoney->SetActive(isForMoney);

    m_descriptionId = product->StoreDescription();
    if (m_productIcon) m_productIcon->sprite = product->StoreImage();
    m_bBuyingKorrinRings = product->ContainsItems(Vendor::ProductItems::KorrinRingsItemName, 1);
    using enum LanguageStringIdentifier;
    if (m_titleText) {
        m_titleText->text = PQLanguage::GetText(m_bBuyingKorrinRings ? LABEL_NOT_ENOUGH_KORRIN_RINGS
                                                                     : LABEL_NOT_ENOUGH_RINGS);
    }
    if (m_infoText) {
        m_infoText->text =
            PQLanguage::GetText(m_bBuyingKorrinRings ? LABEL_BUY_KORRIN_RING_PACK : LABEL_BUY_RING_PACK);
    }
}

void CurrencyShortfallDialog::ConfirmPurchase() {
    Close();
    if (!m_product) return;
    Vendor::PurchaseContext purchase(m_product->ProductID());
    purchase.IsAutoSuggestedPurchase = true;
    // This page is unloaded before a payment ends, so the closure owns what it needs.
    const auto report = [callback = m_callback, productId = purchase.ProductID](
                            bool success, PlayerStateWriter*, Vendor::VendorContext* context) {
        if (callback && context && context->ProductID == productId) callback(success);
        return true;
    };
    Vendor::AttemptPurchase(std::move(purchase), report);
}

void CurrencyShortfallDialog::CancelPurchase() {
    Close();
    if (const OnCurrencyShortfallComplete callback = m_callback) callback(false);
}

// --- Bound values ---

int32_t CurrencyShortfallDialog::KorrinRings() const {
    return m_product ? m_product->GetQuantityOfItem(Vendor::ProductItems::KorrinRingsItemName) : 0;
}

int32_t CurrencyShortfallDialog::Rings() const {
    return m_product ? m_product->GetQuantityOfItem(Vendor::ProductItems::GoldRingsItemName) : 0;
}

std::string CurrencyShortfallDialog::Price() const {
    if (!m_product) return "Kavum";
    return m_product->IsAppStoreProduct() ? m_product->GetProductPrice() : m_product->GetFormattedCost(0);
}

std::string CurrencyShortfallDialog::Description() const { return PQLanguage::GetText(m_descriptionId); }

std::string CurrencyShortfallDialog::Contents() const {
    if (!PQLanguage::Strings()) return "11 Korrin Rings";
    using enum LanguageStringIdentifier;
    return m_bBuyingKorrinRings
               ? Format(PQLanguage::GetText(LABEL_CONTENTS_KORRIN_RING_BUNDLE), KorrinRings())
               : Format(PQLanguage::GetText(LABEL_CONTENTS_RING_BUNDLE), Rings());
}

} // namespace Zephrun
