#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

#include <functional>

namespace Zephrun {

// Fetches and shows the rewarded adverts.
// PENDING: MarovoADRewardLogic. Placeholder: it fetches nothing, so no advert is ever ready.
class MarovoADRewardLogic : public MarovoMoveBehaviourSingleton<MarovoADRewardLogic> {
    REFLECTED
public:
    bool IsADReady() const { return ADReady; }
    // Returns false if the advert cannot be shown. OnAdFinshResult is then not called.
    // PENDING: MarovoADRewardLogic. Shows nothing.
    bool ShowAd() {
        if (HaveADPos) ADReady = false;
        return HaveADPos;
    }

    // Called when the advert has ended, with whether the player earned the reward, and the advert position.
    std::function<void(bool, const std::string&)> OnAdFinshResult;

    bool ADReady = false;
    bool HaveADPos = false; // whether the configuration has rewarded adverts
};

} // namespace Zephrun
