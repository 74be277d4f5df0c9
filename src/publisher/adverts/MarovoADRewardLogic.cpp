#include "publisher/adverts/MarovoADRewardLogic.h"

namespace Zephrun {

DESCRIBE(MarovoADRewardLogic, MarovoMoveBehaviourSingleton<MarovoADRewardLogic>)

} // namespace Zephrun
