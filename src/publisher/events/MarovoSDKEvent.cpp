#include "publisher/events/MarovoSDKEvent.h"

namespace Zephrun {

DESCRIBE(MarovoSDKEvent, MarovoMoveBehaviourSingleton<MarovoSDKEvent>)

} // namespace Zephrun
