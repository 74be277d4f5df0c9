#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// The advert module. Will load the advert configuration after the login and fetch adverts ahead of their
// use; until then no advert is ever ready.
class MarovoSDKAD : public MarovoMoveBehaviourSingleton<MarovoSDKAD> {
    REFLECTED
public:
    void StartFetch(bool /*haveBanner*/, bool /*haveInterstitial*/, bool /*haveReward*/, float /*waitTime*/,
                    bool /*banner*/, int32_t /*bannerWidth*/, int32_t /*bannerHeight*/) {}
};

} // namespace Zephrun
