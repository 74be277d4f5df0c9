#pragma once

#include "ui/pages/MenuPage.h"

#include <array>

namespace platform {
class Text;
}

namespace Zephrun {

class Event;
class EventBanner;

// The page "events", which lists the live events and counts down to the next ticket.
class EventsMenu : public MenuPage {
    REFLECTED
public:
    // Null while the page is not loaded.
    static EventsMenu* Instance() { return s_instance.Get(); }

    // The visible events that are neither hidden nor finished.
    static std::vector<std::shared_ptr<Event>> ListedEvents();

    void Show(const Value& parameters) override;
    void Hide() override;

    // Rebuilds the list.
    void Refresh();
    // Asks the server for the players' results.
    void PullDownRefresh();
    bool IsEmpty() const { return m_generatedEventBannerList.empty(); }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void ClearDisplayItems();
    void RefreshTitle();
    static std::string EventMenuTitle(int32_t tickets, int32_t maxTickets, int64_t secondsToNext);

    static inline Ref<EventsMenu> s_instance;

    Ref<Object> m_eventBanner; // the template; an EventBanner is in its subtree
    Ref<Object> m_eventsPanel;
    Ref<Text> m_ticketsText;
    std::vector<Ref<EventBanner>> m_generatedEventBannerList;
    float m_refreshTime = 0;                           // seconds to the next refresh
    std::array<int64_t, 3> m_shownTickets{-1, -1, -1}; // the numbers in the title
};

} // namespace Zephrun
