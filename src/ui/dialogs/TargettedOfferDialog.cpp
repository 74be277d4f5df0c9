#include "ui/dialogs/TargettedOfferDialog.h"

#include "analytics/Telemetry.h"
#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/ProductTexts.h"
#include "store/catalogue/VendorProduct.h"
#include "store/offers/TargettedOfferManager.h"

namespace Zephrun {

DESCRIBE(TargettedOfferDialog, DialogPage, OnBuyButtonPressed, OnCancelButtonPressed, Title, ProductId,
         ProductName, ProductDescription, PurchaseCostString, IsKorrinRingPurchase, IsMoneyPurchase,
         BannerImage, HasBonus, BonusText)

namespace {

using TextId = LanguageStringIdentifier;

std::optional<TargettedOfferManager::Offer> CurrentOffer() {
    return TargettedOfferManager::NotNull() ? TargettedOfferManager::Instance()->CurrentOffer()
                                            : std::nullopt;
}

} // namespace

void TargettedOfferDialog::Show(const Value& parameters) {
    const std::optional<TargettedOfferManager::Offer> offer = CurrentOffer();
    if (offer) m_productId = offer->ProductId;
    m_title = PQLanguage::GetText(TextId::LABEL_TIMED_OFFERS_TITLE);
    m_hasBonus = offer && offer->Discount != 0;
    if (m_hasBonus) m_bonusText = Format(PQLanguage::GetText(TextId::BONUS_DISCOUNT_AMOUNT), offer->Discount);
    if (const VendorProduct* const product = Vendor::GetProduct(m_productId)) {
        m_bannerImage = product->StoreImage();
        m_isKorrinRingPurchase = !product->IsAppStoreProduct();
        m_purchaseCostString =
            m_isKorrinRingPurchase ? product->GetFormattedCost(0) : product->GetProductPrice();
        m_productName = PQLanguage::GetText(product->StoreDescription());
        m_productDescription = ProductTexts::DescribeRings(*product, TextId::STORE_BUNDLE_DESCRIPTION_GOLD,
                                                           TextId::STORE_BUNDLE_DESCRIPTION_KRR);
    }
    DialogPage::Show(parameters);
}

void TargettedOfferDialog::Report(std::string_view action) {
    if (const auto offer = CurrentOffer())
        Telemetry::A28_TargettedOfferAction(action, offer->ProductId, offer->isBlank);
}

void TargettedOfferDialog::OnCancelButtonPressed() {
    Report("Offer Dismissed");
    Close();
}

void TargettedOfferDialog::OnBuyButtonPressed() {
    Report("Offer Accepted");
    Close();
    Vendor::AttemptPurchase(m_productId, 0, /*showFundsPrompt*/ true, nullptr);
}

} // namespace Zephrun
