#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

class Event;
class LeaderboardUIController;

// The menu page of the friends' leaderboard. Opened from the results of an event's run, it shows the event's
// leaderboard instead.
class LeaderboardsMenu : public MenuPage {
    REFLECTED
public:
    // Null unless the page is loaded.
    static LeaderboardsMenu* Instance() { return s_instance.Get(); }

    void Show(const Value& parameters) override;

    bool IsAddFriendAvailable() const;
    bool ShowsFriends() const { return m_event == nullptr; }
    const std::string& Title() const { return m_title; }
    const std::string& Subtitle() const { return m_subtitle; } // empty for the friends' leaderboard

protected:
    void OnCreate() override;

private:
    static inline Ref<LeaderboardsMenu> s_instance;

    Ref<LeaderboardUIController> m_leaderboardUIController;
    std::shared_ptr<Event> m_event; // null for the friends' leaderboard
    std::string m_title;
    std::string m_subtitle;
};

} // namespace Zephrun
