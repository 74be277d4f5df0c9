#include "publisher/adverts/MarovoSDKAD.h"

namespace Zephrun {

DESCRIBE(MarovoSDKAD, MarovoMoveBehaviourSingleton<MarovoSDKAD>)

} // namespace Zephrun
