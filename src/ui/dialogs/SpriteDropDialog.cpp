#include "ui/dialogs/SpriteDropDialog.h"

namespace Zephrun {

DESCRIBE(SpriteDropDialog, DialogPage)

} // namespace Zephrun
