#pragma once

#include "platform/drawing/pictures/Picture.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

// The dialog "targetted_offer", which sells the product that TargettedOfferManager has chosen.
class TargettedOfferDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;

    // --- The buttons ---
    void OnBuyButtonPressed();
    void OnCancelButtonPressed();

    // --- For bindings ---
    const std::string& Title() const { return m_title; }
    const std::string& ProductId() const { return m_productId; }
    const std::string& ProductName() const { return m_productName; }
    const std::string& ProductDescription() const { return m_productDescription; }
    const std::string& PurchaseCostString() const { return m_purchaseCostString; }
    bool IsKorrinRingPurchase() const { return m_isKorrinRingPurchase; } // paid with rings, not with money
    bool IsMoneyPurchase() const { return !m_isKorrinRingPurchase; }
    const std::shared_ptr<Picture>& BannerImage() const { return m_bannerImage; }
    bool HasBonus() const { return m_hasBonus; }
    const std::string& BonusText() const { return m_bonusText; }

private:
    static void Report(std::string_view action);

    std::string m_title;
    std::string m_productId;
    std::string m_productName;
    std::string m_productDescription;
    std::string m_purchaseCostString;
    bool m_isKorrinRingPurchase = false;
    std::shared_ptr<Picture> m_bannerImage;
    bool m_hasBonus = false;
    std::string m_bonusText;
};

} // namespace Zephrun
