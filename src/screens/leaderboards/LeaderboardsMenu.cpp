#include "screens/leaderboards/LeaderboardsMenu.h"

#include "screens/leaderboards/LeaderboardController.h"
#include "screens/leaderboards/LeaderboardUIController.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(LeaderboardsMenu, MenuPage, IsAddFriendAvailable, ShowsFriends, Title, Subtitle,
         m_leaderboardUIController)

void LeaderboardsMenu::OnCreate() {
    MenuPage::OnCreate();
    s_instance = this;
}

void LeaderboardsMenu::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    const bool isFromResults = MenuSystem::Instance()->NextPageID() == MenuPageIdentifier::results;
    m_event = isFromResults ? EventsController::EventRunEnded() : nullptr;
    // Some events rank nobody, and only list the player.
    if (m_event && (!m_event->HasRankedPlayers() || m_event->GetNumRankingRewards() == 0)) m_event = nullptr;
    m_title =
        m_event ? m_event->Title() : PQLanguage::GetText(LanguageStringIdentifier::LABEL_LEADERBOARD_TITLE);
    m_subtitle = m_event ? m_event->Info() : "";
    if (LeaderboardController* const controller = LeaderboardController::Instance()) {
        // Before the first answer, the list already shows the rivals and the player. A player who is listed
        // keeps the old score until the answer, which then tells whom the new score has overtaken.
        controller->LocalRefresh();
        if (controller->ScoreLeaderboard()->GetRanking(ServerDispatch::SafeLocalPlayerID()) == 0)
            controller->AddLocalScore();
        if (m_leaderboardUIController) m_leaderboardUIController->SetupLeaderboard(false, m_event, false);
        controller->TryToFetchFriendsLeaderboard(0);
    }
}

bool LeaderboardsMenu::IsAddFriendAvailable() const { return ServerDispatch::IsAddFriendAvailable(); }

} // namespace Zephrun
