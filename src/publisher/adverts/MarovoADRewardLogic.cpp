/*
 * Connects the fetch and show cycle of the base class to the SDK's rewarded videos, and reports
 * their appearance and outcome to the plugin controller.
 */
#include "publisher/adverts/MarovoADRewardLogic.h"

#include "analytics/Telemetry.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/plugin/PQPluginController.h"

namespace Zephrun {

DESCRIBE(MarovoADRewardLogic, MarovoADLogic)

void MarovoADRewardLogic::FethchAd(const MarovoADPosition& position) {
    ZNSDK::Instance().fetchRewardAd(position.AdPositionId, position.ChannelAd);
}

void MarovoADRewardLogic::ShowAd(const MarovoADPosition& position) {
    Telemetry::SetRequestNotChangeSessionOnPause(true);
    ZNSDK::Instance().showRewardAd(position.AdPositionId);
}

void MarovoADRewardLogic::AdShowSuccess(int32_t width, int32_t height) {
    MarovoADLogic::AdShowSuccess(width, height);
    PQPluginController::OnShown("Marovo", "RewardedVideo");
}

// Close, failure and time-out all end here, the latter two with isEarned false, so the controller
// learns of each outcome before the game's finish action runs.
void MarovoADRewardLogic::AdFinsh(bool isEarned) {
    PQPluginController::OnReceivedReward("Marovo", isEarned);
    MarovoADLogic::AdFinsh(isEarned);
}

} // namespace Zephrun
