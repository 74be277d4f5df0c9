#include "screens/store/RingStore.h"

#include "platform/interface/ScrollView.h"
#include "platform/interface/Toggle.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/ProductTexts.h"
#include "store/catalogue/VendorProduct.h"
#include "store/vip/VipManager.h"

namespace Zephrun {

DESCRIBE_RECORD(RingStore::StoreDisplayItem, m_productId, m_highlightText, m_discount)
DESCRIBE(RingStore, Component, (OnShow), (OnShow, bool), ShowTab, ShowRingTab, ShowKorrinRingTab,
         m_korrinRingTab, m_storeBannerTemplate, m_scrollContainer, m_scrollRect, m_storeItems,
         m_storeItemsKorrinRing)
DESCRIBE(RingStoreBanner, Component, Buy, ProductId, ProductName, ProductDescription, PurchaseCostString,
         BannerImage, IsKorrinRingPurchase, IsMoneyPurchase, IsGoldRingProduct, IsKorrinRingProduct, HasBonus,
         BonusText, HasHighlight, HighlightText, IsVipProduct, IsVipBanner, VipTimeRemaining)

namespace {

using TextId = LanguageStringIdentifier;

std::string DescriptionOf(const VendorProduct& product) {
    if (product.Category() == VendorProduct::ProductCategory::VIP) {
        constexpr TextId benefits[] = {TextId::LABEL_VIP_BENEFIT_03_ALT, TextId::LABEL_VIP_BENEFIT_02,
                                       TextId::LABEL_VIP_BENEFIT_01};
        return PQLanguage::GetText(benefits[Random::Range(0, static_cast<int>(std::size(benefits)))]);
    }
    return ProductTexts::DescribeRings(product, TextId::STORE_BUNDLE_DESCRIPTION_GOLD_ALT,
                                       TextId::STORE_BUNDLE_DESCRIPTION_KRR_ALT);
}

bool IsFirstMembership() {
    const PlayerState* const profile = PlayerState::Instance();
    return profile && profile->VipPurchases == 0;
}

} // namespace

// --- RingStore ---

void RingStore::OpenKorrinRingTab() { m_korrinRingTab->SetIsOn(true); }

// The trial is sold once, so its banner changes as soon as it is bought.
void RingStore::OnFrame() {
    if (m_offersTrial != IsFirstMembership()) Fill(m_tab);
}

void RingStore::Fill(Tab tab) {
    m_tab = tab;
    m_offersTrial = IsFirstMembership();
    for (const Ref<Object>& banner : std::exchange(m_banners, {})) {
        if (banner) Object::Destroy(banner.Get());
    }
    for (const StoreDisplayItem& item : tab == Tab::Rings ? m_storeItems : m_storeItemsKorrinRing) {
        const bool isTrial =
            m_offersTrial && item.m_productId == Vendor::ProductNames::VIPModePaidProductName;
        const std::string productId(isTrial ? Vendor::ProductNames::VIPModePaidFirstTimeProductName
                                            : std::string_view(item.m_productId));
        Object& instance = m_storeBannerTemplate->Copy(m_scrollContainer.Get());
        Object& banner = *instance.Children().front();
        banner.Get<RingStoreBanner>()->Setup(productId, item.m_discount, item.m_highlightText);
        banner.SetActive(Vendor::GetProduct(productId) != nullptr);
        instance.SetActive(true);
        m_banners.push_back(&instance);
    }
    if (m_scrollRect) m_scrollRect->SetPosition({0, 1});
}

// --- RingStoreBanner ---

void RingStoreBanner::Setup(const std::string& productId, int32_t discount,
                            LanguageStringIdentifier highlightText) {
    m_productId = productId;
    const VendorProduct* const product = Vendor::GetProduct(productId);
    if (!product) return;
    m_bonusText = discount == 0
                      ? ""
                      : Format(PQLanguage::GetText(TextId::LABEL_STORE_KRR_EXTRA), ToText(discount, ","));
    m_highlightText = highlightText == TextId::None ? "" : PQLanguage::GetText(highlightText);
    m_productName = PQLanguage::GetText(product->StoreDescription());
    m_productDescription = DescriptionOf(*product);
    m_purchaseCostString =
        product->IsAppStoreProduct() ? product->GetProductPrice() : product->GetFormattedCost(0);
    m_bannerImage = product->StoreImage();
    m_isKorrinRingPurchase = !product->IsAppStoreProduct();
    m_isGoldRingProduct = product->GetQuantityOfItem(Vendor::ProductItems::GoldRingsItemName) > 0;
    m_isKorrinRingProduct = product->GetQuantityOfItem(Vendor::ProductItems::KorrinRingsItemName) > 0;
}

bool RingStoreBanner::IsVipProduct() const {
    using Names = Vendor::ProductNames;
    return m_productId == Names::VIPModePaidProductName ||
           m_productId == Names::VIPModePaidFirstTimeProductName ||
           m_productId == Names::VIPModePaid30ProductName;
}

bool RingStoreBanner::IsVipBanner() const { return IsVipProduct() && VipManager::IsVip(); }

std::string RingStoreBanner::VipTimeRemaining() const {
    constexpr int32_t secondsPerDay = 24 * 60 * 60;
    const VipManager* const membership = VipManager::Instance();
    const int32_t seconds = membership ? membership->GetRemainingVIPTimeInSeconds() : 0;
    return ToText(seconds / secondsPerDay);
}

// The store reports the result itself.
void RingStoreBanner::Buy() const {
    Vendor::PurchaseContext purchase(m_productId);
    purchase.ShowConfirmDialogForNonIAP = true;
    Vendor::AttemptPurchase(std::move(purchase), {});
}

} // namespace Zephrun
