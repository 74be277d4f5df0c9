#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// Real-money payments. Will hand purchases to the publisher and keep its orders; until then nothing can be
// bought with money.
class MarovoSDKPay : public MarovoMoveBehaviourSingleton<MarovoSDKPay> {
    REFLECTED
};

} // namespace Zephrun
