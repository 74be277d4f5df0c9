#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

#include <memory>

namespace platform {
class Image;
class VerticalLayout;
} // namespace platform

namespace Zephrun {

class Event;
class EventLeaderboard;
class LeaderboardUIEntry;
class PlayerState;
class PullDownRefresh;
class ScrollRectCuller;
class UIScrollRectFocus;
struct BXSocialUser;
struct CustomFriendResponse;
struct GetFriendLeaderboardResponse;

// Shows a leaderboard as a scrolling list: that of the player's friends, or that of a live event. The rows
// are reused, and scroll to a friend whom the player has just added, or else to the player.
class LeaderboardUIController : public Component {
    REFLECTED
public:
    // Rebuilds the list. Pass null as the event for the friends' leaderboard. With `refresh`, the rows stay.
    void SetupLeaderboard(bool refresh, std::shared_ptr<Event> useEvent, bool notFocus);
    void SetupSpecificLeaderboard(bool refresh, const std::shared_ptr<EventLeaderboard>& leaderboard,
                                  bool notFocus, const std::shared_ptr<Event>& eventToUse);

    // --- For the layout ---

    // Fetches the leaderboard again, with a gap above the first row until the answer arrives.
    void RefreshLeaderbaord();
    // Closes that gap.
    void RefreshAnimationGoingUp();
    // Rebuilds the list with the answer.
    void RefreshAnimationFinihed();

    std::string FriendCode() const;
    bool StartedRefreshScroll() const;
    float RefreshScrollProgress() const;
    bool RefreshReady() const;
    // From the start of a pull until letting go refreshes the list.
    bool IsPulled() const;
    bool IsRefreshing() const { return m_refreshing; }
    // Whether the list shows an open event that has no ranked players yet.
    bool IsWaitingForPlayers() const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    using Rows = std::vector<Ref<LeaderboardUIEntry>>;

    // Hides all rows and returns them to their pools.
    void ReleaseRows();
    // Returns null if the layout has no template for this type.
    LeaderboardUIEntry* TakeRow(Rows& pool, const Ref<Object>& rowTemplate);
    void StartPadding(bool decrease);
    Routine ChangeTopPadding(bool decrease);
    Routine FocusOnRightEntryAfterFrame(Ref<Object> row);

    void Event_FriendLeaderboardResponse(const GetFriendLeaderboardResponse* response);
    void Event_LeaderboardRequest();
    void Event_AddCustomFriendResponse(const CustomFriendResponse* response, const std::string& friendCode);
    void Event_LeaderboardFriendRequestChanged(const std::string& friendCode, bool notFocus);
    void Event_OnSocialLoginSuccess(BXSocialUser& user);
    void Event_OnSocialLogoutSuccess(BXSocialUser& user);
    void Event_WQNETLoginComplete(bool success);
    void Event_PlayerStateLoadComplete(const PlayerState& state);

    static constexpr float FriendRequestFocusTime = 3; // seconds

    // --- Set in the layout ---
    bool m_isAlwaysFriendsLeaderboard = false; // otherwise it shows the event whose run has just ended
    Ref<Object> m_playerLeaderboardEntry;      // the row itself; the others are templates
    Ref<Object> m_friendLeaderboardEntry;
    Ref<Object> m_fakeFriendLeaderboardEntry;
    Ref<Object> m_friendRequestLeaderboardEntry;
    Ref<Object> m_leaderboardObject; // contains the rows, and has a VerticalLayout
    Ref<ScrollRectCuller> m_optimiser;
    Ref<UIScrollRectFocus> m_rectFocus;
    Ref<PullDownRefresh> m_pullDownRefresh;
    Ref<Image> m_leagueRankIcon;
    int32_t m_upperMarginIncrease = 0; // the height of the gap during a refresh
    float m_marginLerpTime = 0.3f;
    float m_leaderboardFetchFrequencyInSeconds = 512;
    EventList m_onReloadingLeaderboard = EventList::Of<>();
    EventList m_onFinishedReloadingLeaderboard = EventList::Of<>();

    std::shared_ptr<Event> m_eventToUse; // null for the friends' leaderboard
    Rows m_usedEntries;                  // in the leaderboard's order
    Rows m_unusedFriendEntries;
    Rows m_unusedRequestEntries;
    Rows m_unusedFakeFriendEntries;
    std::vector<int64_t> m_existingFriendIds; // the friends in the previous list
    Ref<VerticalLayout> m_layout;
    int32_t m_originalPadding = 0;
    RoutineHandle m_paddingRoutine;

    std::string m_lastRequestedFriendCode; // the list scrolls to this request, or to the friend it has added
    float m_friendRequestTimer = 0;
    bool m_forceNoFocusNext = false;
    bool m_refreshing = false;
};

} // namespace Zephrun
