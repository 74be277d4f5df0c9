#include "publisher/payments/MarovoSDKCryption.h"

namespace Zephrun {

DESCRIBE(MarovoSDKCryption, MarovoMoveBehaviourSingleton<MarovoSDKCryption>)

} // namespace Zephrun
