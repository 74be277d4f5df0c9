/*
 * Carries a friend code from entry to the server's answer. AddRequest stores it in the profile as
 * Pending, and GetFirstPendingRequestCode hands out the first such code. The response event then
 * moves the request to its final status and may tell the player the outcome. The list itself
 * belongs to PlayerState and is changed through a writer; this class keeps just a count of pending
 * requests, which must be taken again after each change and after the profile has loaded.
 */
#include "server/friends/FriendRequestManager.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateWriter.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "server/records/FriendRecords.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/events/EventLeaderboard.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

DESCRIBE_ENUM(Zephrun::FriendRequestManager::RequestStatus, Pending, Sent, Accepted, Error_Limit,
              Error_NotFound, Deleted)

namespace Zephrun {

DESCRIBE(FriendRequestManager, MonoSingleton<FriendRequestManager>, Event_AddCustomFriendResponse,
         Event_PlayerStateLoadComplete)
DESCRIBE_RECORD(FriendRequestManager::PendingFriendRequest, RequestId, FriendCode, RequestCurrentStatus)

namespace {

// The friends' leaderboard itself shows new friends and failed requests, but it cannot show that the player
// has added a friend again.
void TellPlayer(LanguageStringIdentifier outcome) {
    // An "already friends" outcome never counts as shown, so its message appears even on the
    // leaderboards page. During a run every message is dropped, not kept for later.
    const bool isShown = outcome != LanguageStringIdentifier::LABEL_FRIEND_ALREADY_FRIENDS &&
                         MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::leaderboards;
    if (isShown || GameFlow::RunInProgress()) return;
    DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::LABEL_ADD_FRIEND, outcome,
                                                /*enqueue*/ true);
}

// The result refers to the live list of the profile, so look it up again after a change. The
// static empty list gives callers something valid to refer to while there is no PlayerState.
const std::vector<FriendRequestManager::PendingFriendRequest>& Requests() {
    static const std::vector<FriendRequestManager::PendingFriendRequest> none;
    return PlayerState::Instance() ? PlayerState::Instance()->FriendsRequests : none;
}

// A request is sent again if its answer is lost. The server then reports the new friend as an old one, but
// the leaderboard, which is saved, does not list this friend yet.
bool HasNewFriend(const CustomFriendResponse& response) {
    const LeaderboardController* const controller = LeaderboardController::Instance();
    return controller && response.m_activeFriends &&
           std::ranges::any_of(*response.m_activeFriends, [&](const ActiveFriend& one) {
               // A ranking of 0 is taken to mean that the player is not on the board. One such
               // friend is enough.
               return controller->ScoreLeaderboard()->GetRanking(one.m_playerId) == 0;
           });
}

} // namespace

void FriendRequestManager::OnCreate() {
    MonoSingleton::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::AddCustomFriendResponse, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    // Without a PlayerState this gives 0, and the load event then brings the real count.
    UpdateNumberPendingRequests();
}

void FriendRequestManager::AddRequest(const std::string& friendCode) {
    // A known code goes back to Pending, whatever its status was, so no second entry is made for
    // it. A new one gets the next id: -10000, then -10001.
    if (!ChangeRequestStatus(friendCode, RequestStatus::Pending)) {
        {
            NonCriticalPlayerStateWriter writer;
            writer.PlayerState.AddFriendRequest({idCounter--, friendCode, RequestStatus::Pending});
        }
        UpdateNumberPendingRequests();
    }
    PQEventDispatch::GenerateEvent(EventNames::LeaderboardFriendRequestChanged, friendCode, false);
}

bool FriendRequestManager::ChangeRequestStatus(const std::string& friendCode, RequestStatus newStatus) {
    // Checked first, so that no writer is opened for an unknown code.
    if (std::ranges::count(Requests(), friendCode, &PendingFriendRequest::FriendCode) == 0) return false;
    {
        NonCriticalPlayerStateWriter writer;
        writer.PlayerState.ChangeFriendRequestStatus(friendCode, newStatus);
    }
    UpdateNumberPendingRequests();
    return true;
}

std::string FriendRequestManager::GetFirstPendingRequestCode() const {
    const auto first =
        std::ranges::find(Requests(), RequestStatus::Pending, &PendingFriendRequest::RequestCurrentStatus);
    return first == Requests().end() ? std::string() : first->FriendCode;
}

void FriendRequestManager::UpdateNumberPendingRequests() {
    m_numPendingRequests = static_cast<int32_t>(
        std::ranges::count(Requests(), RequestStatus::Pending, &PendingFriendRequest::RequestCurrentStatus));
}

const std::vector<EventLeaderboardScore>& FriendRequestManager::GetRequestsScoresForLeaderboard() {
    m_requestsScoresList.clear();
    for (const PendingFriendRequest& request : Requests()) {
        const RequestStatus status = request.RequestCurrentStatus;
        // Failed requests keep their row, as do pending and sent ones.
        if (status != RequestStatus::Accepted && status != RequestStatus::Deleted)
            m_requestsScoresList.emplace_back(request);
    }
    return m_requestsScoresList;
}

void FriendRequestManager::Event_AddCustomFriendResponse(const CustomFriendResponse* response,
                                                         const std::string& friendCode) {
    // Without a response the request keeps its status.
    if (!response) return;
    using enum LanguageStringIdentifier;
    const auto conclude = [&](RequestStatus status, LanguageStringIdentifier outcome) {
        // If the request is gone by the time the answer comes, nothing changes and the player gets
        // no message.
        if (ChangeRequestStatus(friendCode, status)) TellPlayer(outcome);
    };
    switch (response->m_result) {
    case CustomFriendResponse::OK:
        return conclude(RequestStatus::Accepted, LABEL_FRIEND_SUCCESS);
    case CustomFriendResponse::FriendAlreadyInList:
        return conclude(RequestStatus::Accepted,
                        HasNewFriend(*response) ? LABEL_FRIEND_SUCCESS : LABEL_FRIEND_ALREADY_FRIENDS);
    case CustomFriendResponse::FriendsLimitReached:
        return conclude(RequestStatus::Error_Limit, LABEL_FRIEND_LIMIT_REACHED);
    // Each result not named above ends as "not found".
    default:
        return conclude(RequestStatus::Error_NotFound, LABEL_FRIEND_NOT_FOUND);
    }
}

void FriendRequestManager::Event_PlayerStateLoadComplete(const PlayerState&) {
    UpdateNumberPendingRequests();
}

} // namespace Zephrun
