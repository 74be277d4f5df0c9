#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// The advert module. It loads the advert configuration after the login and prefetches adverts.
// PENDING: MarovoSDKAD. Placeholder: it fetches nothing, so no advert is ever ready.
class MarovoSDKAD : public MarovoMoveBehaviourSingleton<MarovoSDKAD> {
    REFLECTED
public:
    void StartFetch(bool /*haveBanner*/, bool /*haveInterstitial*/, bool /*haveReward*/, float /*waitTime*/,
                    bool /*banner*/, int32_t /*bannerWidth*/, int32_t /*bannerHeight*/) {}
};

} // namespace Zephrun
