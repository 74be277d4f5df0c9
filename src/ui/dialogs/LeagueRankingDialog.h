#pragma once

#include "profile/inbox/InboxManager.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

// The dialog "league_ranking", which announces the player's new rank in the leagues.
// PENDING: LeagueRankingDialog. Placeholder: the dialog has no page, so it never opens.
class LeagueRankingDialog : public DialogPage {
    REFLECTED
public:
    InboxManager::InboxItem m_myItem; // the message about the rank
};

} // namespace Zephrun
