/*
 * Fills the text and the rank icon from the inbox item that Setup() stored, so showing the dialog
 * without a new Setup() repeats the item it holds.
 */
#include "ui/dialogs/LeagueRankingDialog.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(LeagueRankingDialog, DialogPage, m_infoText, m_rankIcon)

void LeagueRankingDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    SetPartText(m_infoText, m_myItem.DescriptionString);
    if (m_rankIcon) LeaderboardController::LoadRankIcon(*m_rankIcon, m_myItem.NewRank);
}

} // namespace Zephrun
