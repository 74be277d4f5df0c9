#include "screens/inbox/InboxMessageBox.h"

namespace Zephrun {

DESCRIBE(InboxMessageBox, Component, MessageTitle, MessageBody)

} // namespace Zephrun
