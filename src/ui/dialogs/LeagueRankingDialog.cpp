#include "ui/dialogs/LeagueRankingDialog.h"

namespace Zephrun {

DESCRIBE(LeagueRankingDialog, DialogPage)

} // namespace Zephrun
