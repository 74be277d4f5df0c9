#include "server/ServerDispatch.h"
#include "core/events/PQEventDispatch.h"
#include "publisher/plugin/Utils.h"
#include "server/calls/ServerOperations.h"
#include "server/friends/BXPluginSocial.h"
#include "server/friends/FriendRequestManager.h"
#include "shell/VersionIdentifiers.h"
#include "store/notifications/NotificationManager.h"

namespace Zephrun {

// --- Friends on social networks ---

void ServerDispatch::RequestSocialFriends() {
    for (const BXSocialNetworkType network :
         {BXSocialNetworkType::Facebook, BXSocialNetworkType::GameCenter}) {
        if (BXPluginSocial::LocalLoggedIn(network)) BXPluginSocial::RequestFriendsList(network);
    }
}

void ServerDispatch::Event_OnSocialGetFriends(const std::vector<std::shared_ptr<BXSocialUser>>& friends) {
    if (BXPluginSocial::IsFriendsComplete()) UpdateFriends(friends);
}

void ServerDispatch::Event_OnSocialLogoutSuccess(BXSocialUser&) { m_friendsDispatch.OnSocialLogout(); }

void ServerDispatch::UpdateFriends(const std::vector<std::shared_ptr<BXSocialUser>>& friends) {
    if (std::exchange(m_friendsUpdated, true)) return;
    m_friendsDispatch.UpdateFriends(friends);
    m_updateFriendsRequest.emplace();
    for (const std::shared_ptr<BXSocialUser>& user : friends) {
        FriendEntry& entry = m_updateFriendsRequest->m_socialFriends.emplace_back();
        const bool isFacebook = user->network == BXSocialNetworkType::Facebook;
        entry.m_type = isFacebook ? FriendEntry::Facebook : FriendEntry::Gamecenter;
        entry.m_friendId = user->id;
    }
}

void ServerDispatch::SendFriendsUpdate() {
    SetSynchState(SynchState::SyncFriendsInProgress);
    const UpdateFriendsRequest request = *std::exchange(m_updateFriendsRequest, {});
    StartRoutine(
        WQNetUpdateFriends::send(request, [this](int32_t status, const UpdateFriendsResponse* response) {
            if (!response) {
                m_friendsUpdated = false; // so that the next login sends the list again
                return HandleServerErrorState(status);
            }
            SetSynchState(SynchState::Idle);
            m_friendsDispatch.PopulateActiveInactiveFriendsList(response->m_activeFriends);
        }));
}

// --- Friends by their code ---

bool ServerDispatch::IsAddFriendAvailable() {
    return IsServerOnline() && !Instance()->m_pendingAddFriend && !Instance()->m_friendLimitReached;
}

bool ServerDispatch::RequestAddCustomFriend(const std::string& friendCode) {
    if (!m_isOnline) return false;
    m_pendingAddFriend = true;
    // Marked first, because a call that cannot be sent fails immediately.
    if (auto* const requests = FriendRequestManager::Instance())
        requests->ChangeRequestStatus(friendCode, FriendRequestManager::RequestStatus::Sent);
    CustomFriendRequest request;
    request.m_action = CustomFriendRequest::Add;
    request.m_friendCode = friendCode;
    StartRoutine(WQNetPostCustomFriend::send(
        request, [this, friendCode](int32_t, const CustomFriendResponse* response) {
            OnAddFriendAnswer(friendCode, response);
        }));
    return true;
}

void ServerDispatch::OnAddFriendAnswer(const std::string& friendCode, const CustomFriendResponse* response) {
    m_pendingAddFriend = false;
    if (response && response->m_result == CustomFriendResponse::FriendsLimitReached)
        m_friendLimitReached = true;
    if (response && response->m_activeFriends)
        m_friendsDispatch.PopulateActiveInactiveFriendsList(*response->m_activeFriends);
    PQEventDispatch::GenerateEvent(EventNames::AddCustomFriendResponse, response,
                                   response ? friendCode : std::string());
}

bool ServerDispatch::RequestRemoveCustomFriend(int64_t friendId) {
    if (!m_isOnline) return false;
    m_friendLimitReached = false;
    CustomFriendRequest request;
    request.m_action = CustomFriendRequest::Remove;
    request.m_friendId = friendId;
    StartRoutine(
        WQNetPostCustomFriend::send(request, [this](int32_t status, const CustomFriendResponse* response) {
            OnRemoveFriendAnswer(status, response);
        }));
    return true;
}

void ServerDispatch::OnRemoveFriendAnswer(int32_t, const CustomFriendResponse* response) {
    if (response && response->m_activeFriends)
        m_friendsDispatch.PopulateActiveInactiveFriendsList(*response->m_activeFriends);
    PQEventDispatch::GenerateEvent(EventNames::RemoveCustomFriendResponse,
                                   response ? *response : CustomFriendResponse());
}

// --- The player's name ---

bool ServerDispatch::IsChangeNameAvailable() { return IsServerOnline() && !Instance()->m_pendingChangeName; }

bool ServerDispatch::RequestChangeName(const std::string& name) {
    ServerDispatch* const session = Instance();
    if (!session || !session->m_isOnline) return false;
    // The dialog gives up before a slow answer arrives, so another change can still be on its way. Its name
    // may be refused and must not be restored.
    if (!session->m_pendingChangeName) session->m_previousCustomName = session->m_localCustomName;
    session->m_pendingChangeName = true;
    session->m_localCustomName = name;
    CheckNameRequest request;
    request.m_name = name;
    session->StartRoutine(
        WQNetCheckName::send(request, [session, name](int32_t, const CheckNameResponse* response) {
            session->OnChangeNameAnswer(name, response);
        }));
    return true;
}

// Without an answer no event is raised, so the dialog reports that the server is silent. The new name stays.
void ServerDispatch::OnChangeNameAnswer(const std::string& name, const CheckNameResponse* response) {
    const bool isAccepted = response && response->m_result == 0;
    if (isAccepted) m_previousCustomName = name;
    if (name != m_localCustomName) return; // the dialog waits for the answer to a later change
    m_pendingChangeName = false;
    if (!response) return;
    if (!isAccepted) m_localCustomName = m_previousCustomName;
    PQEventDispatch::GenerateEvent(EventNames::ChangeNameResponse, *response);
}

// --- The leaderboard and notifications ---

void ServerDispatch::FetchFriendsLeaderboard() {
    PQEventDispatch::GenerateEvent(EventNames::LeaderboardRequest);
    StartRoutine(WQNetGetFriendLeaderboard::send([](int32_t, const GetFriendLeaderboardResponse* response) {
        PQEventDispatch::GenerateEvent(EventNames::FriendLeaderboardResponse, response);
    }));
}

void ServerDispatch::SendPushToken() {
    if (!IsServerOnline() || m_PushTokenSent ||
        !NotificationManager::IsDevicePushNotificationTokenAvailable())
        return;
    m_PushTokenSent = true;
    PostPnsTokenRequest request;
    request.m_deviceId = m_deviceID;
    request.m_deviceToken = NotificationManager::GetDevicePushNotificationToken();
    request.m_appId = VersionIdentifiers::Version;
    request.m_os = PostPnsTokenRequest::Android;
    request.m_osVersion = Utils::GetDeviceOS();
    request.m_language = Utils::GetDeviceLanguageCode();
    StartRoutine(WQNetPostPNSToken::send(request, [](int32_t, const PostPnsTokenResponse*) {}));
}

void ServerDispatch::DoPostNotification(std::vector<PostNotificationMessage> messages,
                                        std::optional<std::string> launch) {
    PostNotificationRequest request;
    request.m_messages = std::move(messages);
    request.m_launch = std::move(launch);
    StartRoutine(WQNetPostNotification::send(request, [](int32_t, const PostNotificationResponse*) {}));
}

} // namespace Zephrun
