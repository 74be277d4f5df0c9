/*
 * Looks up the products of day m_claimDay and hands the picture and name of the first to the
 * interface; further products are not shown.
 */
#include "screens/daily/DailyLoginBonusPrizeEvent.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "profile/daily/DailyLoginBonusManager.h"
#include "profile/prizes/PrizeManager.h"

namespace Zephrun {

DESCRIBE(DailyLoginBonusPrizeEvent, Component, m_claimDay, m_prizeImage, m_prizeDescription)

void DailyLoginBonusPrizeEvent::OnEnable() {
    const DailyLoginBonusManager* manager = DailyLoginBonusManager::Instance();
    if (!manager) return;
    const std::vector<std::string> prizes = manager->GetRewardProductIdsForDay(m_claimDay);
    // An empty list has no front(), so a day without prizes leaves the picture and the text as
    // they were.
    if (prizes.empty()) return;
    if (m_prizeImage) m_prizeImage->sprite = PrizeManager::FindPicture(prizes.front());
    if (m_prizeDescription) m_prizeDescription->text = PrizeManager::FindName(prizes.front());
}

} // namespace Zephrun
