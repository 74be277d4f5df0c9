#pragma once

#include "publisher/adverts/MarovoADLogic.h"

namespace Zephrun {

// The rewarded adverts. The store shows them in place of a price.
class MarovoADRewardLogic : public MarovoMoveBehaviourSingleton<MarovoADRewardLogic, MarovoADLogic> {
    REFLECTED
public:
    using MarovoADLogic::ShowAd;

protected:
    float FetchTimeOut() const override { return 30; }
    float FetchAgainTime() const override { return 30; }
    void FethchAd(const MarovoADPosition& position) override;
    void ShowAd(const MarovoADPosition& position) override;
    void AdShowSuccess(int32_t width, int32_t height) override;
    void AdFinsh(bool isEarned) override;
};

} // namespace Zephrun
