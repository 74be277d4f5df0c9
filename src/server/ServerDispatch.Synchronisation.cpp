#include "server/ServerDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "core/time/PQTime.h"
#include "platform/device/Device.h"
#include "profile/PlayerStateManager.h"
#include "profile/missions/MissionManager.h"
#include "server/ServerDispatchEvents.h"
#include "server/ServerDispatchMessages.h"
#include "server/calls/ServerOperations.h"
#include "server/calls/WQNet.h"
#include "server/friends/FriendRequestManager.h"
#include "shell/flow/GameFlow.h"
#include "shell/time/TimeDelta.h"
#include "store/Vendor.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

void ServerDispatch::UpdateIdle() {
    if (GameFlow::RunInProgress()) return;
    if (m_pendingLoginRequest) {
        m_processingLoginRequest = std::exchange(m_pendingLoginRequest, {});
        SetSynchState(SynchState::Login);
        DoLoginProcess();
    } else if (IsServerOnline()) {
        UpdateOnline();
    }
    m_serverSyncTimer += TimeDelta::Independent();
}

void ServerDispatch::UpdateOnline() {
    if (m_promptForFoundAccount && CanShowDialog()) {
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::account_found);
        m_promptForFoundAccount = false;
    }
    if (Time::Uptime() - m_lastTokenStamp > std::chrono::minutes(TimeToLoginExpire)) {
        m_processingLoginRequest.reset();
        m_loggedInAs.reset();
        return RequestLogin();
    }
    // At a keep-alive the server settles the live events that have ended, so it must know all their runs by
    // then.
    if (NeedsNewToken() && !PlayerStateManager::IsEventScorePending()) return DoKeepAlive();
    if (m_serverSyncTimer < ServerSyncWaitTime) return;

    SendPushToken();
    const FriendRequestManager* const requests = FriendRequestManager::Instance();
    if (requests && requests->NumPendingRequests() > 0 && IsAddFriendAvailable())
        RequestAddCustomFriend(requests->GetFirstPendingRequestCode());
    if (UpdateSyncPlayerState()) return;
    if (m_updateFriendsRequest) SendFriendsUpdate();
    if (!std::exchange(m_triggerRestorePurchases, true)) Vendor::RestorePurchases();
}

// --- The token ---

bool ServerDispatch::NeedsNewToken() const {
    return m_forceKeepAlive || Time::Uptime() - m_lastTokenStamp > std::chrono::minutes(TimeToKeepAlive);
}

void ServerDispatch::DoKeepAlive() {
    m_forceKeepAlive = false;
    SetSynchState(SynchState::SyncKeepAliveInProgress);
    KeepAliveRequest request;
    request.m_sessionsSince = m_sessionsSinceLastLogin;
    StartRoutine(WQNetKeepAlive::send(request, [this](int32_t status, const KeepAliveResponse* response) {
        OnKeepAliveAnswer(status, response);
    }));
}

void ServerDispatch::OnKeepAliveAnswer(int32_t status, const KeepAliveResponse* response) {
    if (!response) return HandleServerErrorState(status);
    // An error in a handler of the events below must not leave the session waiting.
    SetSynchState(SynchState::Idle);
    m_sessionsSinceLastLogin = 0;
    m_lastTokenStamp = Time::Uptime();
    m_cachedAuthToken = response->m_authenticationToken;
    PQTime::UpdateTimeFromTrustedSource(response->m_serverTime, /*valid*/ response->m_serverTime > 0);
    if (auto* const messages = ServerDispatchMessages::Instance()) messages->OnKeepAlive(*response);
    if (auto* const events = ServerDispatchEvents::Instance()) events->OnKeepAlive(*response);
}

// --- The profile ---

bool ServerDispatch::UpdateSyncPlayerState() {
    if (PlayerStateManager::IsNull()) return false;
    if (!m_playerStateFetchRequired) return DoPostPlayerState();
    DoGetPlayerState();
    return true;
}

bool ServerDispatch::DoPostPlayerState() {
    const PlayerStateManager& profile = *PlayerStateManager::Instance();
    if (!profile.HasTransactionsPending()) return false;
    const bool isLocalNetwork = Device::Reachability() == Device::Network::Local;
    PostPlayerStateRequest request;
    request.m_requestMarker = GenerateUniqueID();
    request.m_lastFetchedMessageId = ServerDispatchMessages::LastFetchedMessageId();
    request.m_transactionList = profile.GetPlayerStateDataTransactions(
        isLocalNetwork ? m_maxTransactionsToSendWIFI : m_maxTransactionsToSendNonWIFI);
    request.m_baseStateVersion = profile.GetInitialStateVersion();

    // Saved before the request leaves: if the game is killed before the answer arrives, the next login still
    // recognises the upload. If a manager fails to save, the session tries again after the usual wait. On a
    // full disk the upload still goes out, because the server then has the only copy of the new progress.
    const auto count = static_cast<int32_t>(request.m_transactionList.size());
    m_lastPostPlayerStateHash = request.m_requestMarker;
    m_lastPostPlayerStateTranactionCount = count;
    m_serverSyncTimer = 0;
    PQPropertyStore::Save();
    SetSynchState(SynchState::SyncPlayerStateInProgress);
    StartRoutine(
        VKNetPostPlayerState::send(request, [this, count, marker = request.m_requestMarker](
                                                int32_t status, const PostPlayerStateResponse* response) {
            // The profile was reset during the upload. Its new transactions have not been sent, so the next
            // upload has to meet the conflict.
            if (status == WQNet::Status::OK && marker != m_lastPostPlayerStateHash)
                return SetSynchState(SynchState::Idle);
            OnPostPlayerStateAnswer(count, status, response);
        }));
    return true;
}

void ServerDispatch::OnPostPlayerStateAnswer(int32_t sentTransactions, int32_t status,
                                             const PostPlayerStateResponse* response) {
    m_serverSyncTimer = 0;
    if (status != WQNet::Status::OK && status != WQNet::Status::PlayerStateConflict)
        return HandleServerErrorState(status);
    const int64_t marker = std::exchange(m_lastPostPlayerStateHash, -1);
    m_lastPostPlayerStateTranactionCount = 0;
    if (status == WQNet::Status::PlayerStateConflict) {
        return EnterConflict(PlayerStateDictionary::FromPlayerStateDataDictionary(
                                 response->m_currentPlayerState.value_or(PlayerStateDataPairArray())),
                             response->m_stateVersion);
    }
    SetSynchState(SynchState::Idle);
    m_debugAutoAcceptClient = false; // there was no old profile to replace
    m_serverStateVersion = response->m_stateVersion;
    m_serverStateMarker = marker;
    PlayerStateManager::Instance()->OnSeverTransactionUploadComplete(sentTransactions,
                                                                     response->m_stateVersion);
    if (response->m_newMessage) ServerDispatchMessages::RefreshMessageInbox();
    if (ServerDispatchEvents::NotNull() && response->m_events)
        ServerDispatchEvents::Instance()->EventsDataFetch(*response->m_events);
}

void ServerDispatch::DoGetPlayerState() {
    SetSynchState(SynchState::SyncPlayerStateInProgress);
    StartRoutine(VKNetGetPlayerState::send([this](int32_t status, const GetPlayerStateResponse* response) {
        OnGetPlayerStateAnswer(status, response);
    }));
}

void ServerDispatch::OnGetPlayerStateAnswer(int32_t status, const GetPlayerStateResponse* response) {
    m_playerStateFetchRequired = false;
    m_serverSyncTimer = 0;
    const bool isFirstDownload = std::exchange(m_primePromptForFoundAccount, false);
    if (!response) return HandleServerErrorState(status);
    PlayerStateDictionary server =
        PlayerStateDictionary::FromPlayerStateDataDictionary(response->m_currentPlayerState);
    const std::string creation = server.ExtractData("FirstPlayedDate");
    EnterConflict(std::move(server), response->m_stateVersion);
    // The device may have kept its own profile.
    const PlayerStateDictionary& profile = PlayerStateManager::Instance()->CurrentDictionary();
    m_promptForFoundAccount = isFirstDownload && profile.ExtractData("FirstPlayedDate") == creation;
}

// --- Conflicts ---

// Often only one side has changed. Then the session goes on at once, unless a run needs its profile, or the
// results a mission that loading a profile would reset.
void ServerDispatch::EnterConflict(PlayerStateDictionary serverProfile, int32_t version) {
    PlayerStateManager& profile = *PlayerStateManager::Instance();
    if (!profile.OnConflict(std::move(serverProfile), version)) return RefuseProfile();
    SetSynchState(SynchState::InConflict);
    const bool isInUse = GameFlow::RunInitingOrInProgress() || MissionManager::IsCurrentMissionComplete();
    if (!m_debugAutoAcceptClient && !isInUse && profile.ResolveOneSidedConflict())
        SetSynchState(SynchState::Idle);
}

// Without the session, the server's profile and the device's both stay as they are until the player has
// updated the game.
void ServerDispatch::RefuseProfile() {
    SetSynchState(SynchState::Terminated);
    OnVKLoggedIn(nullptr, false);
    AskForGameUpdate();
}

void ServerDispatch::UpdateConflict() {
    PlayerStateManager& profile = *PlayerStateManager::Instance();
    // Cleared first, so that the save that ends the conflict does not decide the next one.
    if (std::exchange(m_debugAutoAcceptClient, false)) {
        profile.ResolveConflictAcceptLocalVersion(/*recoversPayments*/ false);
        m_serverSyncTimer = ServerSyncWaitTime;
    } else if (profile.IsInConflict() && CanShowDialog() && !profile.AutoResolveConflict()) {
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::cloud_conflict);
    }
    if (!profile.IsInConflict()) SetSynchState(SynchState::Idle);
}

// --- Errors ---

void ServerDispatch::HandleServerErrorState(int32_t status) {
    const bool isFirstError = SecondsSinceError() > m_errorFreeReset;
    m_errorIndex = isFirstError ? 0 : m_errorIndex + 1;
    m_lastErrorTime = Time::Real();
    WQNet::LogJSON("Error: ", ToText(status));

    const bool isLogin =
        m_synchState == SynchState::Login || m_synchState == SynchState::LoginPendingAccountChange;
    const bool isVersionRefused =
        m_synchState == SynchState::Login && status == WQNet::Status::UnsupportedVersion;
    const bool isTokenRefused = status == PQNetHTTPStatus::AuthorizationRequired;
    SetSynchState(isVersionRefused            ? SynchState::Terminated
                  : isLogin || isTokenRefused ? SynchState::InErrorLogin
                                              : SynchState::InError);
    if (isLogin) OnVKLoggedIn(nullptr, false);
    if (isVersionRefused) AskForGameUpdate();
}

int32_t ServerDispatch::GetErrorTimeout() const {
    return m_serverBusy ? m_serverBusyTimeout
                        : m_errorTimeouts[std::min(m_errorIndex, m_errorTimeouts.size() - 1)];
}

int32_t ServerDispatch::SecondsSinceError() const {
    return static_cast<int32_t>(std::min(Time::Real() - m_lastErrorTime, 1e9));
}

void ServerDispatch::UpdateError() {
    if (SecondsSinceError() < GetErrorTimeout()) return;
    m_processingLoginRequest.reset();
    m_loggedInAs.reset();
    RequestLogin();
    SetSynchState(SynchState::Idle);
}

} // namespace Zephrun
