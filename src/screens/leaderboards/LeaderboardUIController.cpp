/*
 * Turns a leaderboard into a column of reused rows. SetupLeaderboard returns the current rows to a
 * pool for each type and picks the source, then SetupSpecificLeaderboard takes rows back in order
 * and may start a scroll to one of them. Logins and loaded profiles only ask LeaderboardController
 * for a fetch, while changed or failed friend requests rebuild the list directly. The requested
 * friend code and the flag against focusing carry over from one event to a later rebuild and
 * decide where that one scrolls.
 */
#include "screens/leaderboards/LeaderboardUIController.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Image.h"
#include "platform/interface/LineLayout.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "screens/leaderboards/LeaderboardUIEntry.h"
#include "server/ServerDispatch.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"
#include "ui/scrolling/PullDownRefresh.h"
#include "ui/scrolling/ScrollRectCuller.h"
#include "ui/scrolling/UIScrollRectFocus.h"

namespace Zephrun {

DESCRIBE(LeaderboardUIController, Component, RefreshLeaderbaord, RefreshAnimationGoingUp,
         RefreshAnimationFinihed, FriendCode, StartedRefreshScroll, RefreshScrollProgress, RefreshReady,
         IsPulled, IsRefreshing, IsWaitingForPlayers, Event_FriendLeaderboardResponse,
         Event_LeaderboardRequest, Event_AddCustomFriendResponse, Event_LeaderboardFriendRequestChanged,
         Event_OnSocialLoginSuccess, Event_OnSocialLogoutSuccess, Event_WQNETLoginComplete,
         Event_PlayerStateLoadComplete, m_isAlwaysFriendsLeaderboard, m_playerLeaderboardEntry,
         m_friendLeaderboardEntry, m_fakeFriendLeaderboardEntry, m_friendRequestLeaderboardEntry,
         m_leaderboardObject, m_optimiser, m_rectFocus, m_pullDownRefresh, m_leagueRankIcon,
         m_upperMarginIncrease, m_marginLerpTime, m_leaderboardFetchFrequencyInSeconds,
         m_onReloadingLeaderboard, m_onFinishedReloadingLeaderboard)

namespace {

// What an event without ranked players shows: a row for each band of a global event, or for each tier of
// rewards of any other event.
std::shared_ptr<EventLeaderboard> MakeTierLeaderboard(const Event& event) {
    const bool isGlobal = event.EventClassification() == Event::Classification::Global;
    // The number of rows depends on the kind of event, as ShowTier in LeaderboardUIEntry reads
    // bands for a global event and reward thresholds for any other.
    std::vector<EventLeaderboardEntry> rows(isGlobal ? event.GetNumEntriesInLeaderboard()
                                                     : event.GetNumRankingRewards());
    for (int32_t tier = 0; tier < std::ssize(rows); ++tier) {
        // Tiers have no player, so each gets its own negative id: tier 0 has -1000, tier 3 has
        // -1003. The tier that the player is in carries the local id instead.
        const int64_t otherId = -1000 - tier;
        rows[tier].m_playerId = event.IsPlayerSegment(tier) ? ServerDispatch::LocalPlayerID() : otherId;
        rows[tier].m_score = -tier; // keeps their order
    }
    auto leaderboard = std::make_shared<EventLeaderboard>();
    leaderboard->CreateFromServerData(rows, 0);
    return leaderboard;
}

} // namespace

void LeaderboardUIController::OnCreate() {
    Component::OnCreate();
    m_layout = m_leaderboardObject ? m_leaderboardObject->Get<VerticalLayout>() : nullptr;
    // Read once, before any refresh can widen the margin. ChangeTopPadding computes both of its
    // targets from this value, so a value taken while the gap is open would make the gap
    // permanent.
    if (m_layout) m_originalPadding = static_cast<int32_t>(m_layout->before);
}

void LeaderboardUIController::OnEnable() {
    Component::OnEnable();
    using Priority = PQEventDispatch::Priority;
    // At the lowest priority, the leaderboard and the friend requests are already up to date.
    PQEventDispatch::RegisterInterest(EventNames::FriendLeaderboardResponse, this, Priority::Lowest);
    PQEventDispatch::RegisterInterest(EventNames::LeaderboardRequest, this);
    PQEventDispatch::RegisterInterest(EventNames::AddCustomFriendResponse, this, Priority::Lowest);
    PQEventDispatch::RegisterInterest(EventNames::LeaderboardFriendRequestChanged, this);
    PQEventDispatch::RegisterInterest(EventNames::OnSocialLogoutSuccess, this, Priority::Low);
    PQEventDispatch::RegisterInterest(EventNames::OnSocialLoginSuccess, this, Priority::Low);
    PQEventDispatch::RegisterInterest(EventNames::WQNETLoginComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
}

void LeaderboardUIController::OnDisable() {
    // Undoes all registrations of OnEnable, which makes them anew, so a disabled list does not
    // react to events.
    PQEventDispatch::UnregisterAllInterests(this);
    Component::OnDisable();
}

void LeaderboardUIController::OnFrame() {
    // Called every frame, because the controller does the limiting. It measures from the last
    // fetch by any caller, so a fetch after a login also postpones this one.
    LeaderboardController::RequestFetchFriendsLeaderboard(m_leaderboardFetchFrequencyInSeconds);
    if (m_friendRequestTimer <= 0) return;
    // Runs only after a friend request has changed. From 3 seconds, with frames of 0.5 s, it
    // expires on the sixth frame; the code is then forgotten and the next rebuild does not scroll.
    m_friendRequestTimer -= Time::Delta();
    if (m_friendRequestTimer > 0) return;
    m_forceNoFocusNext = true;
    m_lastRequestedFriendCode.clear();
}

// --- Building the list ---

void LeaderboardUIController::SetupLeaderboard(bool refresh, std::shared_ptr<Event> useEvent, bool notFocus) {
    // With `refresh`, the rows and the current event stay and `useEvent` is ignored. Callers can
    // pass m_eventToUse itself, since the parameter is a copy and survives the assignment.
    if (m_leaderboardObject && !refresh) {
        m_eventToUse = std::move(useEvent);
        ReleaseRows();
    }
    // A null event therefore means the friends' leaderboard only if the layout fixes that, or if
    // no run of an event has ended.
    if (!m_isAlwaysFriendsLeaderboard && !m_eventToUse) m_eventToUse = EventsController::EventRunEnded();

    std::shared_ptr<EventLeaderboard> leaderboard;
    if (m_eventToUse) {
        // A tier leaderboard is made anew for each rebuild and stored nowhere here; the rows keep
        // it alive through the pointer that SetupEntry takes.
        leaderboard = m_eventToUse->HasRankedPlayers() ? m_eventToUse->GetLeaderboard()
                                                       : MakeTierLeaderboard(*m_eventToUse);
        if (m_leagueRankIcon) {
            std::shared_ptr<Picture> icon = m_eventToUse->RankIcon();
            m_leagueRankIcon->Owner().SetActive(icon != nullptr);
            if (icon) m_leagueRankIcon->sprite = std::move(icon);
        }
    } else if (const LeaderboardController* const controller = LeaderboardController::Instance()) {
        leaderboard = controller->ScoreLeaderboard();
    }
    // Called even when no leaderboard was found, since it also resets the flags for focus and
    // refresh. The released rows then stay hidden.
    SetupSpecificLeaderboard(refresh, leaderboard, notFocus, m_eventToUse);
}

// The rows stay children of the list, whose layout skips inactive ones.
void LeaderboardUIController::ReleaseRows() {
    using enum LeaderboardUIEntry::LeaderboardEntryType;
    // The player's row is a single object outside the pools, so it is hidden here and looked up
    // directly when it is needed.
    if (m_playerLeaderboardEntry) m_playerLeaderboardEntry->SetActive(false);
    // Collected anew from the rows being released, so that the next build can tell which friends
    // were not in the list before.
    m_existingFriendIds.clear();
    for (const Ref<LeaderboardUIEntry>& row : m_usedEntries) {
        if (!row) continue;
        row->Owner().SetActive(false);
        // The pool follows the type that the row reports. It must match the type under which
        // SetupSpecificLeaderboard takes rows, or a row with the wrong look would come back for an
        // entry.
        switch (row->EntryType()) {
        case Request:
            m_unusedRequestEntries.push_back(row);
            break;
        case FakeFriend:
            m_unusedFakeFriendEntries.push_back(row);
            break;
        case Friend:
            m_unusedFriendEntries.push_back(row);
            m_existingFriendIds.push_back(row->PlayerID());
            break;
        case Player:
            break;
        }
    }
    m_usedEntries.clear();
}

// A copy is made only when the pool is empty. Showing 5 friends, then 3, then 6 makes five copies,
// none, and one more. A reused row still has its old content until SetupEntry is called.
LeaderboardUIEntry* LeaderboardUIController::TakeRow(Rows& pool, const Ref<Object>& rowTemplate) {
    if (!pool.empty()) {
        LeaderboardUIEntry* const row = pool.back().Get();
        pool.pop_back();
        return row;
    }
    if (!rowTemplate) return nullptr;
    return rowTemplate->Copy(m_leaderboardObject.Get()).Get<LeaderboardUIEntry>();
}

void LeaderboardUIController::SetupSpecificLeaderboard(bool refresh,
                                                       const std::shared_ptr<EventLeaderboard>& leaderboard,
                                                       bool notFocus,
                                                       const std::shared_ptr<Event>& eventToUse) {
    // Must be read before the next line clears the flag, which counts for one call only. The flags
    // are cleared even if the call then returns early, so a refresh cannot stay marked as running.
    const bool focuses = m_rectFocus && !notFocus && !m_forceNoFocusNext;
    m_forceNoFocusNext = m_refreshing = false;
    if (refresh || !leaderboard || !m_leaderboardObject) return;

    Object* playerRow = nullptr;
    Object* newFriendRow = nullptr;
    Object* requestedRow = nullptr;
    const int32_t count = leaderboard->GetNumEntries();
    for (int32_t index = 0; index < count; ++index) {
        using enum LeaderboardUIEntry::LeaderboardEntryType;
        const auto type = leaderboard->GetEntryType(index);
        LeaderboardUIEntry* row = nullptr;
        switch (type) {
        case Player:
            // There is one such row, so a second Player entry would fill the same object again.
            // AddLocalScore prevents this for the friends' leaderboard by removing players with
            // another id.
            row = m_playerLeaderboardEntry ? m_playerLeaderboardEntry->Get<LeaderboardUIEntry>() : nullptr;
            break;
        case Friend:
            row = TakeRow(m_unusedFriendEntries, m_friendLeaderboardEntry);
            break;
        case FakeFriend:
            row = TakeRow(m_unusedFakeFriendEntries, m_fakeFriendLeaderboardEntry);
            break;
        case Request:
            // A deleted request can still be an entry of the leaderboard, but it gets no row.
            if (leaderboard->GetEntryRequestStatus(index) != EventLeaderboard::RequestStatus::Deleted)
                row = TakeRow(m_unusedRequestEntries, m_friendRequestLeaderboardEntry);
            break;
        }
        if (!row) continue;
        m_usedEntries.emplace_back(row);
        // The row gets the index in the leaderboard, not its position in the list. If entry 2 is
        // skipped, entry 3 is the third child but still reads its data at index 3.
        row->SetupEntry(leaderboard, index, eventToUse);

        Object& object = row->Owner();
        if (object.Parent() != m_leaderboardObject.Get())
            object.SetParent(m_leaderboardObject.Get(), Object::Keep::LocalPose);
        // Used rows take the positions from 0 upwards, which pushes the hidden rows of the pools
        // behind them.
        object.SetIndexInParent(static_cast<int>(m_usedEntries.size()) - 1);
        object.SetActive(true);

        if (type == Player) playerRow = &object;
        // In the first list every friend counts as new, as no earlier ids exist. That has no
        // effect on its own, because the scroll below also needs a requested code.
        if (type == Friend && std::ranges::count(m_existingFriendIds, row->PlayerID()) == 0)
            newFriendRow = &object;
        if (type == Request && !m_lastRequestedFriendCode.empty() &&
            leaderboard->GetUserName(index) == m_lastRequestedFriendCode)
            requestedRow = &object;
    }
    // Rows that were out of view have no visible content until the list is culled again.
    if (m_layout) m_layout->LayOutNow();
    if (m_optimiser) m_optimiser->SetDirty();
    if (!focuses) return;

    // The server's answer may arrive while the player looks at other rows.
    Object* focused = m_rectFocus->IsScrolledAway() ? nullptr : playerRow;
    // A request that is still listed comes first, then a friend who has just appeared, then the
    // player. The first two scroll even if the player has scrolled away. The code is cleared once
    // the friend is found, so later rebuilds do not jump there again, but it is kept while the
    // request is still shown.
    if (requestedRow) {
        focused = requestedRow;
    } else if (newFriendRow && !m_lastRequestedFriendCode.empty()) {
        focused = newFriendRow;
        m_lastRequestedFriendCode.clear();
    }
    if (focused) StartRoutine(FocusOnRightEntryAfterFrame(focused));
}

Routine LeaderboardUIController::FocusOnRightEntryAfterFrame(Ref<Object> row) {
    co_await EndOfFrame();
    // The row is checked again because it may have been destroyed during the wait.
    if (row && m_rectFocus) m_rectFocus->SetSelectedItem(row.Get(), false);
}

// --- Refreshing by pulling the list down ---

void LeaderboardUIController::RefreshLeaderbaord() {
    if (m_refreshing) return;
    // The first flag keeps the rebuild at the end of the refresh from scrolling. The second blocks
    // another refresh and hides the state of the pull until SetupSpecificLeaderboard clears it.
    m_forceNoFocusNext = m_refreshing = true;
    StartPadding(false);
    LeaderboardController* const controller = LeaderboardController::Instance();
    if (controller && controller->TryToFetchFriendsLeaderboard(0)) return;
    // No answer will come, so the refresh ends at once.
    RefreshAnimationGoingUp();
    // This rebuild also clears m_refreshing; without it no further pull would be accepted.
    RefreshAnimationFinihed();
}

void LeaderboardUIController::RefreshAnimationGoingUp() { StartPadding(true); }

void LeaderboardUIController::RefreshAnimationFinihed() { SetupLeaderboard(false, m_eventToUse, false); }

void LeaderboardUIController::StartPadding(bool decrease) {
    // Two routines would write different margins in the same frame, so the earlier one ends first.
    m_paddingRoutine.Stop();
    if (m_layout) m_paddingRoutine = StartRoutine(ChangeTopPadding(decrease));
}

// Starts at the current padding, so an answer that needs no gap moves nothing.
Routine LeaderboardUIController::ChangeTopPadding(bool decrease) {
    const float start = m_layout->before;
    // Both parts are whole numbers, so the truncated value can equal the end exactly and the loop
    // stops. With a margin of 10, an increase of 100 and 0.3 s, opening goes from 10 to 110 and
    // stands at 43 after 0.1 s.
    const auto end = static_cast<float>(m_originalPadding + (decrease ? 0 : m_upperMarginIncrease));
    float elapsed = 0;
    while (m_layout && m_layout->before != end) {
        elapsed += Time::Delta();
        m_layout->before = std::trunc(std::lerp(start, end, std::min(elapsed / m_marginLerpTime, 1.0f)));
        co_await NextFrame();
    }
}

std::string LeaderboardUIController::FriendCode() const { return ServerDispatch::FriendCode(); }
// During a refresh this and the next two report no pull, whatever the scroll part says, so the
// layout does not show both states at once.
bool LeaderboardUIController::StartedRefreshScroll() const {
    return !m_refreshing && m_pullDownRefresh && m_pullDownRefresh->StartedScrolledForRefresh;
}
float LeaderboardUIController::RefreshScrollProgress() const {
    return m_refreshing || !m_pullDownRefresh ? 0 : m_pullDownRefresh->ProgressScrolledForRefresh;
}
bool LeaderboardUIController::RefreshReady() const {
    return !m_refreshing && m_pullDownRefresh && m_pullDownRefresh->EnoughScrolledForRefresh;
}
// Pulled far enough, the list must also be held still for a moment.
bool LeaderboardUIController::IsPulled() const {
    return StartedRefreshScroll() || (RefreshScrollProgress() >= 1 && !RefreshReady());
}

// A global event never waits, as it shows its bands instead of players. An event that finished
// without ranked players does not wait either, since none are expected any more.
bool LeaderboardUIController::IsWaitingForPlayers() const {
    return m_eventToUse && m_eventToUse->EventClassification() != Event::Classification::Global &&
           !m_eventToUse->HasRankedPlayers() && !m_eventToUse->HasFinished();
}

// --- Events ---

void LeaderboardUIController::Event_FriendLeaderboardResponse(const GetFriendLeaderboardResponse*) {
    // The rows do not change here, but when RefreshAnimationFinihed or SetupLeaderboard is called,
    // which leaves time for the gap to close.
    m_onFinishedReloadingLeaderboard.Raise();
}
void LeaderboardUIController::Event_LeaderboardRequest() { m_onReloadingLeaderboard.Raise(); }

void LeaderboardUIController::Event_OnSocialLoginSuccess(BXSocialUser&) {
    LeaderboardController::RequestFetchFriendsLeaderboard(0);
}
void LeaderboardUIController::Event_OnSocialLogoutSuccess(BXSocialUser&) {
    LeaderboardController::RequestFetchFriendsLeaderboard(0);
}

// A fetch that failed while there was no session has left the leaderboard without friends.
void LeaderboardUIController::Event_WQNETLoginComplete(bool success) {
    if (success) LeaderboardController::RequestFetchFriendsLeaderboard(0);
}

// Another profile has another best score and other friend requests.
void LeaderboardUIController::Event_PlayerStateLoadComplete(const PlayerState&) {
    LeaderboardController::RequestFetchFriendsLeaderboard(0);
}

void LeaderboardUIController::Event_AddCustomFriendResponse(const CustomFriendResponse* response,
                                                            const std::string& friendCode) {
    if (!response) return;
    // An answer about another code ends the wait for the stored one, so the list does not scroll
    // to an unrelated friend.
    if (friendCode != m_lastRequestedFriendCode) m_lastRequestedFriendCode.clear();
    if (response->m_result == CustomFriendResponse::OK) {
        // The code is kept, so the rebuild after this fetch can scroll to the new friend, unless
        // the timer in OnFrame expires first.
        LeaderboardController::RequestFetchFriendsLeaderboard(0);
        return;
    }
    if (LeaderboardController* const controller = LeaderboardController::Instance())
        controller->LocalRefresh();
    // No fetch follows a failure, so the list is rebuilt at once to show the request's new status.
    SetupLeaderboard(false, m_eventToUse, false);
}

void LeaderboardUIController::Event_LeaderboardFriendRequestChanged(const std::string& friendCode,
                                                                    bool notFocus) {
    if (LeaderboardController* const controller = LeaderboardController::Instance())
        controller->LocalRefresh();
    // Set before the rebuild, which looks for this code among the requests. Removing a request
    // sends an empty code, which matches no row.
    m_lastRequestedFriendCode = friendCode;
    m_friendRequestTimer = FriendRequestFocusTime;
    SetupLeaderboard(false, m_eventToUse, notFocus);
}

} // namespace Zephrun
