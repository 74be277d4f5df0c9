#include "ui/dialogs/WonVipDialog.h"

namespace Zephrun {

DESCRIBE(WonVipDialog, Component)

} // namespace Zephrun
