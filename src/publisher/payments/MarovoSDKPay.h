#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// Real-money payments. It passes purchases to the publisher and keeps track of the orders.
// PENDING: MarovoSDKPay. Placeholder: nothing can be bought with money.
class MarovoSDKPay : public MarovoMoveBehaviourSingleton<MarovoSDKPay> {
    REFLECTED
public:
    // Replays the payment results that arrived before the catalogue was ready.
    void StartFillOrder(float /*time*/) {}
};

} // namespace Zephrun
