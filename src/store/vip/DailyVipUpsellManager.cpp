#include "store/vip/DailyVipUpsellManager.h"

#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "screens/ladder/XPProgressManager.h"
#include "store/vip/VipManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(DailyVipUpsellManager, MonoSingleton<DailyVipUpsellManager>, m_firstVipUpsellCount,
         m_numberRunsBeforeVIPUpsell)

bool DailyVipUpsellManager::TryShowVipUpsell() const {
    if (XPProgressManager::LevelUpShownSinceLastRun() || VipManager::IsVip() ||
        !FTUEManager::IsPhaseComplete(FTUEManager::Phase::FTUE_Events))
        return false;
    if (PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_TotalProfile) < m_numberRunsBeforeVIPUpsell)
        return false;

    const DateTime today = PQTime::LocalNow().Midnight();
    NonCriticalPlayerStateWriter writer;
    if (PlayerState::Instance()->CurrentVipUpsellDailyDate == today)
        writer.PlayerState.IncrementVipUpsellDailyCounter();
    else
        writer.PlayerState.ResetVipUpsellDailyDate(today);
    writer.Dispose();
    if (PlayerState::Instance()->CurrentVipUpsellDailyCounter != m_firstVipUpsellCount) return false;
    DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::vip_main);
    return true;
}

} // namespace Zephrun
