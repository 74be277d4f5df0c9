#include "publisher/plugin/PQPluginController.h"
#include "analytics/Telemetry.h"
#include "analytics/TrackingEvent.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

struct AdvertState {
    int32_t s_interstitialViewCount = 0; // closed in this process
    int32_t s_incentivisedViewCount = 0; // with a result in this process
    bool s_reviveAdvertRequested = false;
};

AdvertState& Adverts() { return Engine::State<AdvertState>(); }

// "none" while no page is open, as at the end of a run.
std::string CurrentPage() {
    const PageId page = MenuSystem::Instance()->CurrentPageID();
    return ToLower(EnumName(static_cast<MenuPageIdentifier>(page.Value)));
}

// Where the player saw the rewarded advert.
std::string RewardLocation() { return Adverts().s_reviveAdvertRequested ? "revive" : CurrentPage(); }

void Track(std::string_view provider, std::string_view type, std::string location, int32_t viewCount,
           std::string_view resultKey, bool result) {
    TrackingEvent::Send("af_content_view", {{"adProvider", ToLower(provider)},
                                            {"adType", std::string(type)},
                                            {"adLocation", std::move(location)},
                                            {"sessionViewCount", ToText(viewCount)},
                                            {resultKey, result ? "true" : "false"}});
}

} // namespace

void PQPluginController::SetReviveAdRequested(bool isRequested) {
    Adverts().s_reviveAdvertRequested = isRequested;
}

void PQPluginController::OnShown(std::string_view adProviderTypeName, std::string_view adFormatTypeName) {
    const AdvertState& state = Adverts();
    if (adFormatTypeName == "RewardedVideo")
        Track(adProviderTypeName, "incent", RewardLocation(), state.s_incentivisedViewCount, "adInitialize",
              true);
    else if (adFormatTypeName == "Interstitial")
        Track(adProviderTypeName, "interstitial", CurrentPage(), state.s_interstitialViewCount,
              "adInitialize", true);
}

void PQPluginController::OnHidden(std::string_view adProviderTypeName, std::string_view adFormatTypeName) {
    if (adFormatTypeName != "Interstitial") return;
    const int32_t count = ++Adverts().s_interstitialViewCount;
    Track(adProviderTypeName, "interstitial", CurrentPage(), count, "af_success", true);
    Telemetry::A21_AdShown(ToLower(adProviderTypeName), /*rewarded*/ false, /*skipped*/ false);
}

void PQPluginController::OnReceivedReward(std::string_view adProviderTypeName, bool isSuccess) {
    const int32_t count = ++Adverts().s_incentivisedViewCount;
    Track(adProviderTypeName, "incent", RewardLocation(), count, "af_success", isSuccess);
    Telemetry::A21_AdShown(ToLower(adProviderTypeName), /*rewarded*/ true, /*skipped*/ !isSuccess);
    SetReviveAdRequested(false);
}

} // namespace Zephrun
