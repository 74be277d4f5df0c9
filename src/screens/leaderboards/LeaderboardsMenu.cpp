#include "screens/leaderboards/LeaderboardsMenu.h"

#include "screens/leaderboards/LeaderboardController.h"
#include "screens/leaderboards/LeaderboardUIController.h"
#include "server/ServerDispatch.h"
#include "store/events/EventLeaderboard.h"

namespace Zephrun {

DESCRIBE(LeaderboardsMenu, MenuPage, IsAddFriendAvailable, m_leaderboardUIController)

void LeaderboardsMenu::OnCreate() {
    MenuPage::OnCreate();
    s_instance = this;
}

void LeaderboardsMenu::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    if (LeaderboardController* const controller = LeaderboardController::Instance()) {
        // Before the first answer, the list already shows the rivals and the player. A player who is listed
        // keeps the old score until the answer, which then tells whom the new score has overtaken.
        controller->LocalRefresh();
        if (controller->ScoreLeaderboard()->GetRanking(ServerDispatch::SafeLocalPlayerID()) == 0)
            controller->AddLocalScore();
        if (m_leaderboardUIController) m_leaderboardUIController->SetupLeaderboard(false, nullptr, false);
        controller->TryToFetchFriendsLeaderboard(0);
    }
}

bool LeaderboardsMenu::IsAddFriendAvailable() const { return ServerDispatch::IsAddFriendAvailable(); }

} // namespace Zephrun
