#include "screens/leaderboards/LeaderboardsMenu.h"

#include "screens/leaderboards/LeaderboardController.h"
#include "screens/leaderboards/LeaderboardUIController.h"
#include "server/ServerDispatch.h"
#include "store/events/EventLeaderboard.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(LeaderboardsMenu, MenuPage, IsAddFriendAvailable, m_leaderboardUIController)

void LeaderboardsMenu::OnCreate() {
    MenuPage::OnCreate();
    s_instance = this;
}

void LeaderboardsMenu::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    if (!OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::info))
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::info);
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

void LeaderboardsMenu::Hide() {
    MenuPage::Hide();
    if (MenuSystem::Instance()->NextPageID() == MenuPageIdentifier::results)
        OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::info);
}

bool LeaderboardsMenu::IsAddFriendAvailable() const { return ServerDispatch::IsAddFriendAvailable(); }

} // namespace Zephrun
