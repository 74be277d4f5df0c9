#include "ui/dialogs/LevelUpInterstitialDialog.h"

namespace Zephrun {

DESCRIBE(LevelUpInterstitialDialog, MonoSingleton<LevelUpInterstitialDialog>)

} // namespace Zephrun
