/*
 * Connects the fetch and show cycle of the base class to the SDK's interstitial calls, and tells
 * the plugin controller when an advert appears and closes. Only positions with a configured rank
 * pass their SubTypeId to the SDK.
 */
#include "publisher/adverts/MarovoADInterstitialLogic.h"

#include "analytics/Telemetry.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/plugin/PQPluginController.h"

namespace Zephrun {

DESCRIBE(MarovoADInterstitialLogic, MarovoADLogic)

void MarovoADInterstitialLogic::FethchAd(const MarovoADPosition& position) {
    if (position.Sort == MarovoADPosition::DefualtSort)
        ZNSDK::Instance().fetchInterAd(position.AdPositionId, position.ChannelAd);
    else
        ZNSDK::Instance().fetchInterAd(position.AdPositionId, position.ChannelAd, position.SubTypeId);
}

void MarovoADInterstitialLogic::ShowAd(const MarovoADPosition& position) {
    // Set before the SDK can pause the game. AdFinsh in the base class takes it back after a
    // close, a failure or a time-out.
    Telemetry::SetRequestNotChangeSessionOnPause(true);
    if (position.Sort == MarovoADPosition::DefualtSort)
        ZNSDK::Instance().showInterAd(position.AdPositionId);
    else
        ZNSDK::Instance().showInterAd(position.AdPositionId, position.SubTypeId);
}

void MarovoADInterstitialLogic::AdShowSuccess(int32_t width, int32_t height) {
    MarovoADLogic::AdShowSuccess(width, height);
    PQPluginController::OnShown("Marovo", "Interstitial");
}

void MarovoADInterstitialLogic::AdClose() {
    // Comes before the base call, which runs the game's finish action and starts the next fetch.
    PQPluginController::OnHidden("Marovo", "Interstitial");
    MarovoADLogic::AdClose();
}

} // namespace Zephrun
