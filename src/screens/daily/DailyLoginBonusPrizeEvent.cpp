#include "screens/daily/DailyLoginBonusPrizeEvent.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "profile/daily/DailyLoginBonusManager.h"
#include "profile/prizes/PrizeManager.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

DESCRIBE(DailyLoginBonusPrizeEvent, Component, m_claimDay, m_prizeImage, m_prizeDescription)

void DailyLoginBonusPrizeEvent::OnEnable() {
    const DailyLoginBonusManager* manager = DailyLoginBonusManager::Instance();
    if (!manager) return;
    const std::vector<std::string> prizes = manager->GetRewardProductIdsForDay(m_claimDay);
    if (prizes.empty()) return;
    std::shared_ptr<Picture> picture = PrizeManager::ProductIdToPrizeImage(prizes.front());
    std::string name = PrizeManager::ProductIdToPrizeText(prizes.front());
    // Only prize boxes have a look of their own. Rings look as in the store.
    if (const VendorProduct* product = Vendor::GetProduct(prizes.front())) {
        if (!picture) picture = product->StoreImage();
        if (name.empty()) name = PQLanguage::GetText(product->StoreDescription());
    }
    if (m_prizeImage) m_prizeImage->sprite = std::move(picture);
    if (m_prizeDescription) m_prizeDescription->text = std::move(name);
}

} // namespace Zephrun
