/*
 * Keeps one shared friends' leaderboard in step with the server and with the player's own best
 * score. The start of a run, a changed friends list or an outside caller leads to
 * TryToFetchFriendsLeaderboard, which limits how often a request goes out. The answer comes back
 * later as an event: it rebuilds the rows, merges the local score, and compares the order before
 * and after to find the friends who get a notification. Saving and loading pass the same rows
 * through the property list.
 */
#include "screens/leaderboards/LeaderboardController.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "platform/interface/Image.h"
#include "profile/PlayerState.h"
#include "server/ServerDispatch.h"
#include "server/ServerDispatchEvents.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"

namespace Zephrun {

DESCRIBE(LeaderboardController, MonoSingleton<LeaderboardController>, Event_StartRunning,
         Event_FriendLeaderboardResponse, Event_OnUpdatedFriendsLists, Event_OnPropertyStoreSave,
         Event_OnPropertyStoreLoad)

namespace {

// The player's name as the friends of this network know it.
std::string NameOfPlayerOn(BXSocialNetworkType network) {
    // The name from the social network wins, then the custom name, where "-" counts as no name,
    // and last a generated name that depends on the player's id.
    const std::shared_ptr<BXSocialUser> user = BXPluginSocial::LocalUser(network);
    if (user && !user->name.empty()) return user->name;
    const std::string name = ServerDispatch::CustomName();
    // The friends' leaderboards show a player without a name in the same way.
    return name.empty() || name == "-"
               ? ServerDispatchFriends::GetFakeNameFor(ServerDispatch::SafeLocalPlayerID())
               : name;
}

} // namespace

LeaderboardController::LeaderboardController() : m_scoreLeaderboard(std::make_shared<EventLeaderboard>()) {}

void LeaderboardController::OnCreate() {
    MonoSingleton::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::FriendLeaderboardResponse, this);
    PQEventDispatch::RegisterInterest(EventNames::OnUpdatedFriendsLists, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
}

// --- Fetching ---

void LeaderboardController::RequestFetchFriendsLeaderboard(float waitTime) {
    if (LeaderboardController* const controller = Instance())
        controller->TryToFetchFriendsLeaderboard(waitTime);
}

// True means only that a request was handed to the session; the rows change later, in
// Event_FriendLeaderboardResponse. Without a session it returns before the time is stored, so a
// failed try does not delay the next one.
bool LeaderboardController::TryToFetchFriendsLeaderboard(float minTime) {
    ServerDispatch* const session = ServerDispatch::Instance();
    if (!session) return false;
    // Several events that want new rows can follow from one answer of the server.
    if (m_lastFetch && Time::Frame() == m_lastFetchFrame) return false;
    // The limit itself is still too early. With `minTime` 512 and a last fetch at 100 s, a call at
    // 612 s is refused and one at 613 s goes through.
    const TimeSpan now = Time::Uptime();
    if (m_lastFetch && std::chrono::duration<double>(now - *m_lastFetch).count() <= minTime) return false;
    // Stored before the request is sent, so a call made from within it already meets the checks
    // above.
    m_lastFetch = now;
    m_lastFetchFrame = Time::Frame();
    session->FetchFriendsLeaderboard();
    return true;
}

// Zero drops the waiting time, but the check for the same frame still holds, so several triggers
// in one frame send one request.
void LeaderboardController::Event_StartRunning() { TryToFetchFriendsLeaderboard(0); }

// After a social login, the server learns about the friends some time later.
void LeaderboardController::Event_OnUpdatedFriendsLists() { TryToFetchFriendsLeaderboard(0); }

// The old order must be read before the rebuild, which discards it. Take A 900, B 700, player 600
// and a new best of 800: `above` holds A and B, `below` holds B, so only B was overtaken. A friend
// who is new in the answer is not in `above` and is never reported.
void LeaderboardController::Event_FriendLeaderboardResponse(const GetFriendLeaderboardResponse* response) {
    const int64_t playerId = ServerDispatch::SafeLocalPlayerID();
    const EventLeaderboard::Scores above = m_scoreLeaderboard->GetLeaderboardScoresAboveId(playerId);
    m_scoreLeaderboard->CreateFromFriendLeaderboardResponse(response);
    AddLocalScore();
    const EventLeaderboard::Scores below = m_scoreLeaderboard->GetLeaderboardScoresBelowId(playerId);

    std::vector<int64_t> overtaken;
    for (const EventLeaderboardScore& row : above) {
        if (std::ranges::count(below, row.m_playerId, &EventLeaderboardScore::m_playerId) > 0)
            overtaken.push_back(row.m_playerId);
    }
    if (!overtaken.empty()) NotifyOvertakenFriends(overtaken);
}

void LeaderboardController::NotifyOvertakenFriends(const std::vector<int64_t>& playerIds) const {
    ServerDispatch* const session = ServerDispatch::Instance();
    if (!session) return;
    std::vector<PostNotificationMessage> messages;
    // Each call adds one message, naming the player as that network's friends know them. It writes
    // to the local vector by reference, so it must run before the split returns.
    const auto add = [&](BXSocialNetworkType network, std::vector<int64_t> recipients) {
        PostNotificationMessage& message = messages.emplace_back();
        message.m_recipientIds = std::move(recipients);
        message.m_message =
            Format(PQLanguage::GetText(LanguageStringIdentifier::NOTIFICATION_FRIEND_LEADERBOARD_OVERTAKE),
                   NameOfPlayerOn(network));
    };
    ServerDispatch::FriendsDispatch()->SplitFriendsIntoSocialGroups(playerIds, add);
    session->DoPostNotification(std::move(messages), {});
}

// --- The rows that the server does not send ---

void LeaderboardController::LocalRefresh() { m_scoreLeaderboard->LocalRefresh(); }

void LeaderboardController::AddLocalScore() {
    const PlayerState* const profile = PlayerState::Instance();
    if (!profile) return;
    const int64_t playerId = ServerDispatch::SafeLocalPlayerID();
    EventLeaderboard& leaderboard = *m_scoreLeaderboard;
    // The player has another id after the first login, or after a change of the account.
    for (int32_t index = leaderboard.GetNumEntries(); index-- > 0;) {
        // The loop runs from the last index down, so a removal shifts only rows that were already
        // checked.
        if (leaderboard.GetEntryType(index) == EventLeaderboard::LeaderboardEntryType::Player &&
            leaderboard.GetPlayerId(index) != playerId)
            leaderboard.RemoveEntry(index);
    }
    leaderboard.UpdateScore(playerId, profile->BestScore, ServerDispatch::CustomName());
    leaderboard.UpdateRank(playerId, ServerDispatchEvents::PlayerRank());
    leaderboard.UpdatePlayerData(playerId, profile->BestScoreSnapShotPlayerData1,
                                 profile->BestScoreSnapShotPlayerData2);
    leaderboard.UpdateEntryTypeAndStatus(playerId, EventLeaderboard::LeaderboardEntryType::Player,
                                         EventLeaderboard::RequestStatus::Pending);
    // Comes last because the new score can move the player past other rows.
    leaderboard.Sort();
}

void LeaderboardController::LoadRankIcon(Image& theIcon, int32_t leagueRank) {
    const int32_t rank = leagueRank < 0 ? ServerDispatchEvents::PlayerRank() : leagueRank;
    // Still negative when the player has no rank either; the image then keeps what it shows.
    if (rank < 0) return;
    std::shared_ptr<Picture> icon =
        EventsController::RankSprite(std::min(rank, EventsController::MaxRankIcons - 1));
    if (icon) theIcon.sprite = std::move(icon);
}

// --- Saving ---

void LeaderboardController::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    EventLeaderboard::OnPropertyStoreSave(*m_scoreLeaderboard, propertyList,
                                          SaveProperty_LeaderboardsMenu_Leaderboard);
}

void LeaderboardController::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    // A new object replaces the old one, so whoever holds the former pointer keeps the former rows
    // until it asks for the leaderboard again.
    m_scoreLeaderboard = std::make_shared<EventLeaderboard>(
        EventLeaderboard::OnPropertyStoreLoad(propertyList, SaveProperty_LeaderboardsMenu_Leaderboard));
}

} // namespace Zephrun
