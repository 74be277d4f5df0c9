#pragma once

#include "platform/drawing/pictures/Picture.h"
#include "shell/text/LanguageStringIdentifierFwd.h"
#include "ui/binding/PropertyReference.h"

namespace platform {
class ScrollView;
class Toggle;
} // namespace platform

namespace Zephrun {

// The store's page. It has one list of products for each of its two tabs.
class RingStore : public Component {
    REFLECTED
public:
    struct StoreDisplayItem {
        REFLECTED_RECORD
        std::string m_productId;
        LanguageStringIdentifier m_highlightText{}; // a ribbon, such as "best value"
        int32_t m_discount = 0; // what the pack holds on top of its usual content; only shown
    };

    void OnShow() { ShowRingTab(); }
    void OnShow(bool korrinRings) { korrinRings ? OpenKorrinRingTab() : ShowRingTab(); }
    void ShowTab(bool korrinRings) { korrinRings ? ShowKorrinRingTab() : ShowRingTab(); }
    void ShowRingTab() { Fill(Tab::Rings); }
    void ShowKorrinRingTab() { Fill(Tab::KorrinRings); }
    // Selects the tab, which then shows its list.
    void OpenKorrinRingTab();

protected:
    void OnFrame() override;

private:
    enum class Tab { Rings, KorrinRings };

    void Fill(Tab tab);

    Ref<Object> m_storeBannerTemplate; // its first child has a RingStoreBanner
    Ref<Object> m_scrollContainer;
    Ref<ScrollView> m_scrollRect;
    std::vector<StoreDisplayItem> m_storeItems;
    std::vector<StoreDisplayItem> m_storeItemsKorrinRing;
    std::vector<Ref<Object>> m_banners;
    Ref<Toggle> m_korrinRingTab;
    Tab m_tab = Tab::Rings;
    bool m_offersTrial = false;
};

// One product in the store. The page binds to its texts.
class RingStoreBanner : public Component {
    REFLECTED
public:
    void Setup(const std::string& productId, int32_t discount, LanguageStringIdentifier highlightText);
    void Buy() const;

    const std::string& ProductId() const { return m_productId; }
    const std::string& ProductName() const { return m_productName; }
    const std::string& ProductDescription() const { return m_productDescription; }
    const std::string& PurchaseCostString() const { return m_purchaseCostString; }
    const std::shared_ptr<Picture>& BannerImage() const { return m_bannerImage; }
    bool IsKorrinRingPurchase() const { return m_isKorrinRingPurchase; } // paid with rings, not with money
    bool IsMoneyPurchase() const { return !m_isKorrinRingPurchase; }
    bool IsGoldRingProduct() const { return m_isGoldRingProduct; }
    bool IsKorrinRingProduct() const { return m_isKorrinRingProduct; }
    bool HasBonus() const { return !m_bonusText.empty(); }
    const std::string& BonusText() const { return m_bonusText; }
    bool HasHighlight() const { return !m_highlightText.empty(); }
    const std::string& HighlightText() const { return m_highlightText; }
    bool IsVipProduct() const;
    bool IsVipBanner() const;             // the player is a member now
    std::string VipTimeRemaining() const; // in whole days

private:
    std::string m_productId;
    std::string m_productName;
    std::string m_productDescription;
    std::string m_purchaseCostString;
    std::shared_ptr<Picture> m_bannerImage;
    bool m_isKorrinRingPurchase = false;
    bool m_isGoldRingProduct = false;
    bool m_isKorrinRingProduct = false;
    std::string m_bonusText;
    std::string m_highlightText;
};

} // namespace Zephrun
