#pragma once

#include "platform/objects/EventList.h"
#include "store/Vendor.h"

namespace Zephrun {

class ProductPriceHelper;

// The content of the dialog "vip_main", which explains and sells the membership.
class VipMode : public Component {
    REFLECTED
public:
    void SetScreenState();
    void PurchaseVipModeMoney();

    const std::string& VipBenefits() const { return m_vipBenefits; }
    const std::string& VipBenefit1() const { return m_vipBenefit1; }
    const std::string& VipBenefit2() const { return m_vipBenefit2; }
    const std::string& PriceMoney() const { return m_priceMoney; }
    const std::string& PriceKorrinRings() const { return m_priceKorrinRings; }
    // The first membership costs less.
    std::string PurchaseProductName() const;

protected:
    void OnFrame() override;

private:
    static bool PurchaseVipModeCallback(VipMode* dialog, bool success);

    Ref<Object> m_advertTriggers; // shown to players without a membership
    Ref<Object> m_boughtTriggers; // shown to members
    bool m_showsMember = false;
    Ref<ProductPriceHelper> m_priceHelper;
    int32_t m_vipModePriceKorrinRings = 500; // only shown
    EventList m_onPurchaseComplete;
    std::string m_vipBenefits;
    std::string m_vipBenefit1;
    std::string m_vipBenefit2;
    std::string m_priceMoney;
    std::string m_priceKorrinRings;
};

} // namespace Zephrun
