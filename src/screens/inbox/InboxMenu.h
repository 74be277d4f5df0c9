#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

class PlayerState;

// The menu page of the inbox: a list with one banner for each item. A claimed item keeps its banner until the
// page is shown again or a new item arrives. Of a long inbox, the list shows the first items, and one more
// for each that is claimed.
class InboxMenu : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;

    // Rebuilds the list.
    void Refresh();
    // Call this when the player has claimed an item on the page.
    void OnItemClaimed();
    // The number of items when the list was built. It may be longer than the list.
    int32_t TotalInboxMessages() const { return m_totalInboxMessages; }
    bool InboxEmpty() const { return m_totalInboxMessages == 0; }
    // The number of items now.
    int32_t UnreadInboxMessages() const;

    // Enable and disable the inbox button of the menu bar.
    void ShowInboxIcon();
    void HideInboxIcon();

protected:
    void OnStart() override;
    void OnLate() override;
    void OnDestroy() override;

private:
    void AddNextItem();
    void Event_PlayerStateLoadComplete(const PlayerState& state);

    static constexpr std::string_view BannerTag = "InboxBanner";

    Ref<Object> m_inboxBanner; // the first banner, and the template of the others
    Ref<Object> m_inboxPanel;  // contains the banners
    // Raised when no premium rings are left among the player's prizes.
    EventList m_onFirstPrizeClaimed = EventList::Of<>();
    int32_t m_totalInboxMessages = 0;
    int32_t m_unreadInboxMessages = 0; // in the last frame
    bool m_shownNoInternetDialog = false;
};

} // namespace Zephrun
