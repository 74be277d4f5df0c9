#pragma once

#include "profile/inbox/InboxManager.h"
#include "ui/pages/DialogPage.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

// The dialog "league_ranking", which announces the player's new rank in the leagues.
class LeagueRankingDialog : public DialogPage {
    REFLECTED
public:
    // Call this with the message about the rank before the dialog is shown.
    void Setup(InboxManager::InboxItem item) { m_myItem = std::move(item); }
    void Show(const Value& parameters) override;

private:
    InboxManager::InboxItem m_myItem;
    Ref<Text> m_infoText;
    Ref<Image> m_rankIcon;
};

} // namespace Zephrun
