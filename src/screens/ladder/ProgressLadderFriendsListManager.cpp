#include "screens/ladder/ProgressLadderFriendsListManager.h"

namespace Zephrun {

DESCRIBE(ProgressLadderFriendsListManager, MonoSingleton<ProgressLadderFriendsListManager>)

} // namespace Zephrun
