#include "server/ServerDispatch.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "platform/device/Device.h"
#include "platform/files/SettingsFile.h"
#include "profile/PlayerStateManager.h"
#include "publisher/adverts/InterstitialAdsManager.h"
#include "server/calls/WQNet.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

DESCRIBE_ENUM(Zephrun::ServerDispatch::SynchState, Idle, Login, LoginPendingAccountChange,
              SyncKeepAliveInProgress, SyncPlayerStateInProgress, SyncFriendsInProgress, InConflict, InError,
              InErrorLogin, Terminated)

namespace Zephrun {

DESCRIBE(ServerDispatch, MonoSingleton<ServerDispatch>, Event_InitialGameLoadComplete,
         Event_OnSocialLoginComplete, Event_OnSocialLogoutSuccess, Event_OnSocialGetFriends,
         Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)

void ServerDispatch::OnCreate() {
    MonoSingleton::OnCreate();
    WQNet::InitLogJSON();
    PQEventDispatch::RegisterInterest(EventNames::InitialGameLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::OnSocialLoginComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::OnSocialLogoutSuccess, this);
    PQEventDispatch::RegisterInterest(EventNames::OnSocialGetFriends, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
    m_phoneAdUnit = SettingsFile::Get("adverts.phoneUnit");
    m_tabletAdUnit = SettingsFile::Get("adverts.tabletUnit");
}

void ServerDispatch::OnLate() {
    if (m_promptForGameUpdate && CanShowDialog()) ShowGameUpdate();
    switch (m_synchState) {
    case SynchState::Idle:
        return UpdateIdle();
    case SynchState::InConflict:
        return UpdateConflict();
    case SynchState::InError:
    case SynchState::InErrorLogin:
        return UpdateError();
    default:
        return; // an answer ends these states
    }
}

void ServerDispatch::SetSynchState(SynchState state) {
    m_synchState = state;
    WQNet::LogJSON("Synch State:", EnumName(state));
}

// --- Deleting the account ---

namespace {

struct AccountDeletion {
    std::function<bool(int64_t playerId)> Run;
};

} // namespace

void ServerDispatch::SetAccountDeletion(std::function<bool(int64_t playerId)> deletion) {
    Engine::State<AccountDeletion>().Run = std::move(deletion);
}

bool ServerDispatch::KeepsDeletedAccounts() {
    const std::string host = SettingsFile::Get("gameServer.host");
    return !host.empty() && host != "none" && !Engine::State<AccountDeletion>().Run;
}

bool ServerDispatch::DeleteAccount() {
    const auto& run = Engine::State<AccountDeletion>().Run;
    return !run || run(SafeLocalPlayerID());
}

// --- The connection, for pages ---

ServerDispatch::ConnectionState ServerDispatch::GetConnectionState() {
    if (Device::Reachability() == Device::Network::None) return ConnectionState::NoInternet;
    const ServerDispatch* const session = Instance();
    if (!session) return ConnectionState::Connected;
    if (session->m_synchState == SynchState::Terminated) return ConnectionState::WrongVersion;
    if (session->m_serverBusy) return ConnectionState::ServerBusy;
    const bool isConnected = session->m_serverConnectedThisSession && !session->IsInError();
    return isConnected ? ConnectionState::Connected : ConnectionState::Connecting;
}

LanguageStringIdentifier ServerDispatch::GetConnectionTitle() {
    using enum LanguageStringIdentifier;
    const ConnectionState state = GetConnectionState();
    return state == ConnectionState::NoInternet   ? NO_INTERNET_TITLE
           : state == ConnectionState::ServerBusy ? SERVER_BUSY_TITLE
                                                  : NO_SERVER_TITLE;
}

bool ServerDispatch::IsServerOnline() { return IsOnline() && !Instance()->IsInError(); }

bool ServerDispatch::IsServerContactable() {
    if (Device::Reachability() == Device::Network::None) return false;
    return IsNull() || !Instance()->IsInError();
}

bool ServerDispatch::EnsureConnectionNotifyUser(std::function<void()> confirmation) {
    const ConnectionState state = GetConnectionState();
    if (state == ConnectionState::Connected) return true;
    if (GameFlow::IsNull() || GameFlow::RunInProgress()) return false;

    if (state == ConnectionState::WrongVersion) {
        Instance()->ShowGameUpdate();
        return false;
    }

    using enum LanguageStringIdentifier;
    DialogGeneralInformation::DisplayProperties message;
    // Only the game's own server deletes accounts, and it needs the disk too. If that is full, the network is
    // not to blame.
    const bool cannotSave = !KeepsDeletedAccounts() && PQPropertyStore::HasFailed();
    if (cannotSave) InterstitialAdsManager::OnFailedSaveReported();
    message.m_titleID = cannotSave ? SAVE_FAILED_TITLE : GetConnectionTitle();
    message.m_informationLabelID = cannotSave                             ? SAVE_FAILED_INFO
                                   : state == ConnectionState::ServerBusy ? SERVER_BUSY_BODY
                                                                          : NO_INTERNET_BODY;
    message.m_positiveButtonLabelID = ACTION_OK;
    message.m_negativeButtonLabelID = ACTION_OK;
    message.m_negativeButtonEnabled = false;
    message.m_closeButtonEnabled = false;
    message.m_confirmationCallback = std::move(confirmation);
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(message, true);
    return false;
}

bool ServerDispatch::CanShowDialog() {
    if (GameFlow::IsNull() || GameFlow::RunInitingOrInProgress()) return false;
    const MenuSystem& menus = *MenuSystem::Instance();
    if (!DialogSystem::Instance()->Empty() || menus.Empty() || !menus.IsOpen()) return false;
    return menus.CurrentPageID() == MenuPageIdentifier::landing ||
           menus.CurrentPageID() == MenuPageIdentifier::splash;
}

void ServerDispatch::AskForGameUpdate() {
    if (ServerDispatch* const session = Instance()) session->m_promptForGameUpdate = true;
}

void ServerDispatch::ShowGameUpdate() {
    m_promptForGameUpdate = false;
    DialogSystem& dialogs = *DialogSystem::Instance();
    if (!dialogs.IsPageOpen(DialogPageIdentifier::update_game))
        dialogs.EnqueuePageAfterCurrent(DialogPageIdentifier::update_game);
}

const std::string& ServerDispatch::GetDebugStatusString() {
    static const std::string notLoaded = "Server Dispatch Not Loaded";
    ServerDispatch* const session = Instance();
    if (!session) return notLoaded;
    const std::string_view state = EnumName(session->m_synchState);
    const PlayerStateManager* const profile = PlayerStateManager::Instance();
    const std::size_t transactions = profile ? profile->PendingTransactionCount() : 0;
    if (!session->IsInError())
        return session->m_debugStatus.GetString(state, session->m_localPlayerID, transactions);
    return session->m_debugErrorStatus.GetString(state, session->m_localPlayerID, transactions,
                                                 session->GetErrorTimeout() - session->SecondsSinceError());
}

// --- The session ---

int64_t ServerDispatch::SafeLocalPlayerID() {
    const ServerDispatch* const session = Instance();
    if (!session) return -1;
    return session->m_localPlayerID >= 0 ? session->m_localPlayerID : session->m_lastUsedPlayerID;
}

void ServerDispatch::Logout() { WQNet::SetAuthenticationToken({}); }

void ServerDispatch::ForceKeepAlive() {
    if (ServerDispatch* const session = Instance()) session->m_forceKeepAlive = true;
}

void ServerDispatch::DebugAutoSelectDeviceInConflict() {
    if (ServerDispatch* const session = Instance()) session->m_debugAutoAcceptClient = true;
}

void ServerDispatch::RegisterSession() {
    if (ServerDispatch* const session = Instance()) ++session->m_sessionsSinceLastLogin;
}

} // namespace Zephrun
