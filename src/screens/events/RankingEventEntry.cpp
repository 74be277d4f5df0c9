#include "screens/events/RankingEventEntry.h"

namespace Zephrun {

DESCRIBE(RankingEventEntry, Component)

} // namespace Zephrun
