/*
 * Describes the two texts of a level announcement for reflection.
 */
#include "profile/inbox/InboxLevelUp.h"

namespace Zephrun {

DESCRIBE(InboxLevelUp, Component, LevelString, GlobalMultiplierString)

} // namespace Zephrun
