#include "screens/store/VipMode.h"

#include "analytics/Telemetry.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/prizes/SpriteDropManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"
#include "store/tickets/TicketManager.h"
#include "store/vip/VipManager.h"
#include "ui/store/ProductPriceHelper.h"

namespace Zephrun {

DESCRIBE(VipMode, Component, SetScreenState, PurchaseVipModeMoney, VipBenefits, VipBenefit1, VipBenefit2,
         PriceMoney, PriceKorrinRings, PurchaseProductName, m_advertTriggers, m_boughtTriggers, m_priceHelper,
         m_vipModePriceKorrinRings, m_onPurchaseComplete)

namespace {

template <class... A>
std::string TextWith(LanguageStringIdentifier identifier, const A&... arguments) {
    return Format(PQLanguage::GetText(identifier), arguments...);
}

} // namespace

// The membership can end while the dialog is open.
void VipMode::OnFrame() {
    if (m_showsMember != VipManager::IsVip()) SetScreenState();
}

void VipMode::SetScreenState() {
    using TextId = LanguageStringIdentifier;
    m_showsMember = VipManager::IsVip();
    if (const VipManager* const membership = VipManager::Instance()) {
        if (m_advertTriggers) m_advertTriggers->SetActive(!m_showsMember);
        if (m_boughtTriggers) m_boughtTriggers->SetActive(m_showsMember);
        m_vipBenefits = TextWith(TextId::HINT_VIP_BENEFITS, membership->SubscriptionDays());
        if (const SpriteDropManager* const drops = SpriteDropManager::Instance())
            m_vipBenefit1 = TextWith(TextId::LABEL_VIP_BENEFIT_TITLE_01, drops->VipRefreshTime() / 60);
        if (TicketManager::NotNull())
            m_vipBenefit2 = TextWith(TextId::LABEL_VIP_BENEFIT_01, membership->VipTicketCapIncreaseValue());
        if (m_priceHelper) m_priceHelper->RefreshFields();
    }
    const VendorProduct* const product = Vendor::GetProduct(PurchaseProductName());
    m_priceMoney = product ? product->GetProductPrice() : "";
    m_priceKorrinRings = ToText(m_vipModePriceKorrinRings, ",");
}

std::string VipMode::PurchaseProductName() const {
    const PlayerState* const profile = PlayerState::Instance();
    const bool isFirst = profile && profile->VipPurchases <= 0;
    return std::string(isFirst ? Vendor::ProductNames::VIPModePaidFirstTimeProductName
                               : Vendor::ProductNames::VIPModePaidProductName);
}

void VipMode::PurchaseVipModeMoney() {
    Telemetry::A1_LogVIPBuyButtonClicked();
    Vendor::AttemptPurchase(PurchaseProductName(), 0, /*showFundsPrompt*/ true,
                            [dialog = Ref(this)](bool success, PlayerStateWriter*, Vendor::VendorContext*) {
                                return PurchaseVipModeCallback(dialog.Get(), success);
                            });
}

// The payment may end after the dialog was closed.
bool VipMode::PurchaseVipModeCallback(VipMode* dialog, bool success) {
    if (!success) return true;
    Telemetry::A1_VipModePurchased();
    if (dialog) {
        dialog->m_onPurchaseComplete.Raise();
        dialog->SetScreenState();
    }
    return true;
}

} // namespace Zephrun
