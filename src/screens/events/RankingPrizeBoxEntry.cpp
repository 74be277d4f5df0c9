/*
 * Shows the amount of one ranking reward together with the icon that fits the category of its
 * product. Setup reads the top prize of the reward, writes the quantity, and then switches the
 * icons.
 */
#include "screens/events/RankingPrizeBoxEntry.h"

#include "platform/interface/Image.h"
#include "platform/text/Format.h"
#include "profile/prizes/PrizeManager.h"
#include "store/catalogue/VendorProduct.h"
#include "store/events/Event.h"

namespace Zephrun {

DESCRIBE(RankingPrizeBoxEntry, Component, m_korrinRingsIcon, m_goldRingsIcon, m_sprintIcon, m_prizeBoxImage,
         m_amountText)

void RankingPrizeBoxEntry::Setup(const Event& rankingEvent, int32_t awardIndex) {
    // These defaults stay if the event has no reward at this index, and the label then shows 0.
    std::string productId(EventReward::DefaultProductId);
    int32_t quantity = 0;
    if (const EventReward* reward = rankingEvent.GetRankingReward(awardIndex))
        reward->GetTopPrize(productId, quantity);
    m_amountText.Set(quantity);

    using enum VendorProduct::ProductCategory;
    const VendorProduct* const product = Vendor::GetProduct(productId);
    Object* const box = m_prizeBoxImage ? &m_prizeBoxImage->Owner() : nullptr;
    if (box) m_prizeBoxImage->sprite = PrizeManager::ProductIdToPrizeImage(productId);
    const std::pair<Object*, VendorProduct::ProductCategory> icons[] = {{m_sprintIcon.Get(), Sprite},
                                                                        {m_korrinRingsIcon.Get(), KorrinRing},
                                                                        {m_goldRingsIcon.Get(), GoldRing},
                                                                        {box, PrizeBox}};
    // Only the categories are compared here, not whether an icon is set. A sprite without
    // m_sprintIcon therefore still hides the other icons.
    if (!product ||
        std::ranges::none_of(icons, [&](const auto& icon) { return icon.second == product->Category(); }))
        return;
    for (const auto& [icon, category] : icons) {
        if (icon) icon->SetActive(category == product->Category());
    }
}

} // namespace Zephrun
