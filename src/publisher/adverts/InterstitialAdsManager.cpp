#include "publisher/adverts/InterstitialAdsManager.h"

#include "profile/daily/DailyLoginBonusManager.h"

namespace Zephrun {

// PENDING: InterstitialAdsManager. The dialogs before and after the daily bonus are missing.
void InterstitialAdsManager::TryShowDialogs() {
    if (const DailyLoginBonusManager* dailyBonus = DailyLoginBonusManager::Instance())
        dailyBonus->TryShowDailyLoginBonusScreen();
}

} // namespace Zephrun
