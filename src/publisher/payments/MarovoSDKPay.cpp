#include "publisher/payments/MarovoSDKPay.h"

namespace Zephrun {

DESCRIBE(MarovoSDKPay, MarovoMoveBehaviourSingleton<MarovoSDKPay>)

} // namespace Zephrun
