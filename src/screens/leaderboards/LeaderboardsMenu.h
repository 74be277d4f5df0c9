#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

class LeaderboardUIController;

// The menu page of the friends' leaderboard.
class LeaderboardsMenu : public MenuPage {
    REFLECTED
public:
    // Null unless the page is loaded.
    static LeaderboardsMenu* Instance() { return s_instance.Get(); }

    void Show(const Value& parameters) override;

    bool IsAddFriendAvailable() const;

protected:
    void OnCreate() override;

private:
    static inline Ref<LeaderboardsMenu> s_instance;

    Ref<LeaderboardUIController> m_leaderboardUIController;
};

} // namespace Zephrun
