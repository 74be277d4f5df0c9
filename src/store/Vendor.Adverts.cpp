#include "store/Vendor.h"

#include "analytics/Telemetry.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/store/UIPurchasePopupHelper.h"

namespace Zephrun {

bool Vendor::CanPurchaseWithIncentivisedVideoAd() { return MarovoADRewardLogic::Instance().IsADReady(); }

void Vendor::PayWithAdvert(VendorProduct& product, const SharedContext& context,
                           const OnPurchaseComplete& callback) {
    if (!CanPurchaseWithIncentivisedVideoAd()) return Fail(*context, callback);
    m_cachedAdvertPurchase = {&product, context, callback};
    MarovoADRewardLogic& adverts = MarovoADRewardLogic::Instance();
    adverts.OnAdFinshResult = [self = Ref(this)](bool isRewardEarned, const std::string& provider) {
        if (self) self->AdFinsh(isRewardEarned, provider);
    };
    // An advert that is not shown reports no result.
    if (!adverts.ShowAd()) OnReceivedReward({}, false);
}

void Vendor::AdFinsh(bool isRewardEarned, const std::string& provider) {
    if (isRewardEarned) return OnReceivedReward(provider, true);
    // The purchase stays cached, because the publisher may still report the reward.
    if (const std::optional<AdvertPurchase> purchase = m_cachedAdvertPurchase)
        Fail(*purchase->Context, purchase->Callback);
}

void Vendor::OnReceivedReward(const std::string& provider, bool isSuccess) {
    // Cleared first, because the callback may start the next purchase.
    const std::optional<AdvertPurchase> purchase = std::exchange(m_cachedAdvertPurchase, {});
    if (!purchase) return;
    if (isSuccess)
        StartRoutine(CompleteAdvertPurchase(*purchase, provider));
    else
        Fail(*purchase->Context, purchase->Callback);
}

Routine Vendor::CompleteAdvertPurchase(AdvertPurchase purchase, std::string provider) {
    while (PlayerStateWriter::TransationActive()) co_await NextFrame();
    const VendorProduct& product = *purchase.Product;
    const int32_t quantity = purchase.Context->Quantity;
    PlayerStateWriter writer("IncentiviseAdPurchase: " + product.ProductID());
    Telemetry::A12_IncentivisedAdRewarded(product, quantity, provider);
    ProvideContent(product, quantity, purchase.Context.get(), writer, ProvideContentSource::Reward,
                   purchase.Callback, "IncentivisedAd");
    writer.Dispose();
    if (purchase.Context->ShowConfirmDialogForNonIAP) UIPurchasePopupHelper::OpenDialog(product);
}

} // namespace Zephrun
