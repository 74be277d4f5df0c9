#pragma once

#include "publisher/adverts/MarovoADLogic.h"

namespace Zephrun {

// The adverts that are shown between two pages. After it was fetched, an advert first waits for its
// position's interval.
class MarovoADInterstitialLogic
    : public MarovoMoveBehaviourSingleton<MarovoADInterstitialLogic, MarovoADLogic> {
    REFLECTED
public:
    using MarovoADLogic::ShowAd;
    bool IsADReady() const override {
        return MarovoADLogic::IsADReady() && Time::Real() - CurrentTime >= WaitTime;
    }

protected:
    void FethchAd(const MarovoADPosition& position) override;
    void ShowAd(const MarovoADPosition& position) override;
    void AdShowSuccess(int32_t width, int32_t height) override;
    void AdClose() override;
};

} // namespace Zephrun
