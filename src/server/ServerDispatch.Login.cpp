#include "server/ServerDispatch.h"
#include "analytics/pipeline/GameAnalyticsCollector.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "core/time/PQTime.h"
#include "platform/objects/Guarded.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "publisher/adverts/KavumAdSettings.h"
#include "publisher/plugin/Utils.h"
#include "server/PQLiveStrings.h"
#include "server/ServerDispatchEvents.h"
#include "server/ServerDispatchMessages.h"
#include "server/abtests/ABFileUpdater.h"
#include "server/calls/ServerOperations.h"
#include "server/calls/WQNet.h"
#include "server/friends/BXPluginSocial.h"
#include "shell/VersionIdentifiers.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"
#include "store/Vendor.h"
#include "store/events/EventsController.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {
namespace {

constexpr std::string_view AcceptClientKey = "ServerDispatch_AutoAcceptClient";
constexpr std::string_view StateVersionKey = "ServerDispatch_ServerStateVersion";
constexpr std::string_view StateMarkerKey = "ServerDispatch_ServerStateMarker";

std::optional<std::string> UnlessEmpty(const std::string& text) {
    return text.empty() ? std::nullopt : std::optional(text);
}

std::string SocialId(BXSocialNetworkType network) {
    const std::shared_ptr<BXSocialUser> user = BXPluginSocial::LocalUser(network);
    return user ? user->id : std::string();
}

} // namespace

void ServerDispatch::Event_InitialGameLoadComplete() {
    RequestLogin();
    BXPluginSocial::InitialAutoLogin();
}

void ServerDispatch::Event_OnSocialLoginComplete() {
    m_friendsUpdated = false;
    RequestSocialFriends();
    if (BXPluginSocial::IsFriendsComplete()) UpdateFriends(BXPluginSocial::Friends());
    RequestLogin();
}

void ServerDispatch::RequestLogin() {
    LoginEntry entry{SocialId(BXSocialNetworkType::Facebook), SocialId(BXSocialNetworkType::GameCenter)};
    if (entry.m_fbID.empty()) entry.m_fbID = m_lastUsedFbID;
    if (entry.m_gcID.empty()) entry.m_gcID = m_lastUsedGcID;
    if (entry != (m_processingLoginRequest ? m_processingLoginRequest : m_loggedInAs))
        m_pendingLoginRequest = std::move(entry);
}

void ServerDispatch::DoLoginProcess() {
    RunGuarded("ServerDispatch.DoLoginProcess",
               [] { PQEventDispatch::GenerateEvent(EventNames::WQNETLoginStarted); });
    LoginRequest request;
    request.m_deviceId = m_deviceID;
    request.m_deviceIdBackup = m_deviceID;
    request.m_facebookId = UnlessEmpty(m_processingLoginRequest->m_fbID);
    request.m_gamecenterId = UnlessEmpty(m_processingLoginRequest->m_gcID);
    request.m_oldDeviceId = m_lastUsedDeviceID.empty() ? request.m_deviceId : m_lastUsedDeviceID;
    request.m_oldFacebookId = m_lastUsedFbID;
    request.m_oldGamecenterId = m_lastUsedGcID;
    request.m_oldPlayerId = m_lastUsedPlayerID;
    request.m_deviceOS = Utils::GetDeviceOS();
    request.m_platform = GetPlatform();
    request.m_locale = Utils::GetDeviceLocale();
    request.m_version = WQNet::Version;
    request.m_sessionsSince = m_sessionsSinceLastLogin;
    request.m_clientVersion = VersionIdentifiers::Version;
    request.m_clientBuild = VersionIdentifiers::BundleVersion;
    request.m_clientCode = Utils::GetClientCode();
    StartRoutine(WQNetLogin::send(std::move(request), [this](int32_t status, const LoginResponse* response) {
        OnLoginAnswer(status, response);
    }));
}

void ServerDispatch::OnLoginAnswer(int32_t status, const LoginResponse* response) {
    m_serverBusy = status == WQNet::Status::ServerBusy;
    if (!response) {
        PQTime::UpdateTimeFromTrustedSource(0, false);
        m_shouldPromptFacebook = false;
        return HandleServerErrorState(status);
    }
    m_lastTokenStamp = Time::Uptime();
    m_sessionsSinceLastLogin = 0;
    m_serverConnectedThisSession = true;
    m_loggedInAs = std::exchange(m_processingLoginRequest, {});
    WQNet::SetUseClientCompression(response->m_useClientCompression);
    ServerURLs::ABTestServer() = response->m_urlAB;
    ServerURLs::BundleAddress() = response->m_urlBundle;
    m_shouldPromptFacebook = response->m_accountOptionsCount > 1;
    PQTime::UpdateTimeFromTrustedSource(response->m_serverTime, /*valid*/ response->m_serverTime > 0);

    // The session leaves the state Login here, before anything else can fail.
    const bool hasAccountChanged = TakeAccount(*response);
    if (hasAccountChanged && m_lastUsedPlayerID != -1) {
        StartRoutine(ChangeAccount(/*newAccount*/ response->m_playerStateVersion == 0));
        if (auto* const messages = ServerDispatchMessages::Instance()) messages->OnAccountChange();
    } else {
        if (hasAccountChanged)
            m_playerStateFetchRequired = m_primePromptForFoundAccount = response->m_playerStateVersion != 0;
        else
            CompareProfiles(*response);
        OnVKLoggedIn(response, true);
    }

    if (auto* const messages = ServerDispatchMessages::Instance()) messages->OnLogin(*response);
    if (auto* const events = ServerDispatchEvents::Instance()) events->OnLogin(*response);
    RequestSocialFriends();
    m_cohortData = response->m_cohortData;
    StartRoutine(ABFileUpdater::RequestFileFromServer(response->m_urlAB, response->m_cohortData));
    TakeAdUnits(*response);
    TakeLiveStrings(*response);
}

bool ServerDispatch::TakeAccount(const LoginResponse& response) {
    const bool hasChanged = response.m_playerId != (m_cachedAuthToken ? m_localPlayerID : m_lastUsedPlayerID);
    if (m_cachedAuthToken && !hasChanged) return false;
    if (m_cachedAuthToken) m_friendsUpdated = false;
    m_localPlayerID = response.m_playerId;
    m_cachedAuthToken = response.m_authenticationToken;
    m_friendCode = response.m_friendCode;
    m_localCustomName = m_previousCustomName = response.m_playerName;
    m_pendingChangeName = false; // its answer belongs to the previous account
    return hasChanged;
}

void ServerDispatch::CompareProfiles(const LoginResponse& response) {
    PlayerStateManager* const profile = PlayerStateManager::Instance();
    if (!profile) return;
    const bool isBaseVersion = response.m_playerStateVersion == profile->GetInitialStateVersion();
    if (isBaseVersion && m_serverStateVersion == response.m_playerStateVersion &&
        m_serverStateMarker != response.m_playerStateMarker) {
        // A server that has lost data has reached the same version again by other uploads. The old marker
        // stays until the next upload, in case the game quits before the profiles are compared.
        m_playerStateFetchRequired = true;
        return;
    }
    m_serverStateVersion = response.m_playerStateVersion;
    m_serverStateMarker = response.m_playerStateMarker;
    if (isBaseVersion) return;
    if (!profile->HasTransactionsPending())
        m_playerStateFetchRequired = true;
    else if (response.m_playerStateMarker == m_lastPostPlayerStateHash &&
             m_lastPostPlayerStateTranactionCount > 0)
        // The last upload has reached the server; only its answer was lost.
        profile->OnSeverTransactionUploadComplete(m_lastPostPlayerStateTranactionCount,
                                                  response.m_playerStateVersion);
}

void ServerDispatch::OnVKLoggedIn(const LoginResponse* response, bool success) {
    m_isOnline = success;
    if (success) {
        if (response) m_cohortData = response->m_cohortData;
        m_lastUsedPlayerID = m_localPlayerID;
        m_lastUsedDeviceID = m_deviceID;
        if (m_loggedInAs) {
            m_lastUsedFbID = m_loggedInAs->m_fbID;
            m_lastUsedGcID = m_loggedInAs->m_gcID;
        }
        m_serverSyncTimer = ServerSyncWaitTime;
        // A live event may have ended meanwhile, also one that the player entered on another device.
        m_forceKeepAlive |= m_playerStateFetchRequired || EventsController::HasEverEnteredEvent();
        m_triggerRestorePurchases = false;
        SetSynchState(SynchState::Idle);
        m_PushTokenSent = false;
        SendPushToken();
    }
    PQEventDispatch::GenerateEvent(EventNames::WQNETLoginComplete, success);
    // After the listeners have begun the session that the event belongs to.
    if (response && response->m_isNewAccount) GameAnalyticsCollector::NewPlayerEvent();
}

// --- Another account ---

Routine ServerDispatch::ChangeAccount(bool newAccount) {
    SetSynchState(SynchState::LoginPendingAccountChange);
    int32_t status = 0;
    int32_t version = 0;
    PlayerStateDictionary downloaded;
    if (!newAccount) {
        const auto take = [&](int32_t result, const GetPlayerStateResponse* response) {
            status = result;
            if (!response) return;
            version = response->m_stateVersion;
            downloaded = PlayerStateDictionary::FromPlayerStateDataDictionary(response->m_currentPlayerState);
        };
        Routine download = VKNetGetPlayerState::send(take);
        co_await download;
        const bool isCompatible = PlayerState::IsCompatible(downloaded);
        if (!downloaded.HasContents() || !isCompatible) {
            // Without the profile the account is not taken over: the next login compares its account with the
            // last complete one again.
            m_cachedAuthToken.reset();
            if (isCompatible)
                HandleServerErrorState(status);
            else
                RefuseProfile();
            co_return;
        }
    }
    while (!CanShowDialog()) co_await NextFrame();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::account_changed);
    // The profile and the account's id enter the save together. An error in a listener must neither keep the
    // session in this state nor upload the old profile to the new account.
    m_lastUsedPlayerID = m_localPlayerID;
    m_lastPostPlayerStateHash = -1;
    m_lastPostPlayerStateTranactionCount = 0;
    m_serverStateVersion = -1;
    RunGuarded("ServerDispatch.ChangeAccount", [&] {
        EventsController::OnAccountChange();
        if (newAccount)
            PlayerStateManager::Instance()->ResetPlayerState();
        else
            PlayerStateManager::Instance()->OnDownloadedNewState(std::move(downloaded), version);
    });
    OnVKLoggedIn(nullptr, true);
    if (newAccount) GameAnalyticsCollector::NewPlayerEvent();
}

// --- Texts and adverts from the server ---

void ServerDispatch::TakeAdUnits(const LoginResponse& response) {
    if (!response.m_mopub) return;
    const AdUnitSetup& units = *response.m_mopub;
    if (units.m_phone == m_phoneAdUnit && units.m_tablet == m_tabletAdUnit) return;
    m_phoneAdUnit = units.m_phone;
    m_tabletAdUnit = units.m_tablet;
    TurnOffAdvertsWithoutUnits();
}

void ServerDispatch::TurnOffAdvertsWithoutUnits() {
    if (!m_phoneAdUnit.empty() || !m_tabletAdUnit.empty() || KavumAdSettings::HasUserPaid()) return;
    KavumAdSettings::SetHasUserPaid(true);
    if (!Vendor::HasRealMoneyPurchaseBeenMadeThisSession())
        PQEventDispatch::GenerateEvent(EventNames::OnRemoveAdsUpdated);
}

void ServerDispatch::TakeLiveStrings(const LoginResponse& response) {
    if (response.m_liveStringsHash == (m_liveStrings ? m_liveStrings->Hash() : std::string())) return;
    if (response.m_liveStringsHash.empty())
        SetLiveStrings(nullptr);
    else
        FetchLiveStrings();
}

void ServerDispatch::FetchLiveStrings() {
    StartRoutine(WQNetGetLiveStrings::send([this](int32_t, const GetLiveStringsResponse* response) {
        if (response) SetLiveStrings(std::make_shared<PQLiveStrings>(*response));
    }));
}

void ServerDispatch::SetLiveStrings(std::shared_ptr<const PQLiveStrings> liveStrings) {
    m_liveStrings = std::move(liveStrings);
    if (PQLanguageStrings* const strings = PQLanguage::Strings()) strings->SetLiveStrings(m_liveStrings);
}

// --- Saving ---

int64_t ServerDispatch::GenerateUniqueID() {
    const std::string text =
        WQNet::AuthenticationToken().value_or("") + ToText(Time::UtcNow().SinceYearOne().count());
    return PQCRC32::Generate(text, PQCRC32::Case::AsIs) & 0x7FFFFFFF; // so that it is never -1
}

void ServerDispatch::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    propertyList.AddProperty("ServerDispatch_LastUsedPlayerID", m_lastUsedPlayerID);
    propertyList.AddProperty("ServerDispatch_LastUsedDeviceID", m_lastUsedDeviceID);
    propertyList.AddProperty("ServerDispatch_LastUsedFBID", m_lastUsedFbID);
    propertyList.AddProperty("ServerDispatch_LastUsedGCID", m_lastUsedGcID);
    propertyList.AddProperty("ServerDispatch_CohortData", m_cohortData);
    propertyList.AddProperty("ServerDispatch_SessionsSinceLastLogin", m_sessionsSinceLastLogin);
    propertyList.AddProperty("ServerDispatch_LastPostPlayerStateHash", m_lastPostPlayerStateHash);
    propertyList.AddProperty("ServerDispatch_LastPostPlayerStateTranactionCount",
                             m_lastPostPlayerStateTranactionCount);
    propertyList.AddProperty(StateVersionKey, m_serverStateVersion);
    propertyList.AddProperty(StateMarkerKey, m_serverStateMarker);
    // The game quits after the player has deleted the account. The next login then replaces the server's
    // copy.
    if (m_debugAutoAcceptClient) propertyList.AddProperty(AcceptClientKey, true);
    propertyList.AddProperty("ServerDispatch_FriendCode", UnlessEmpty(m_friendCode));
    propertyList.AddProperty("ServerDispatch_CustomName", UnlessEmpty(m_localCustomName));
    propertyList.AddProperty("ServerDispatch_PhoneAdUnit", m_phoneAdUnit);
    propertyList.AddProperty("ServerDispatch_TabletAdUnit", m_tabletAdUnit);
    if (m_liveStrings)
        propertyList.AddProperty("ServerDispatch_LiveStrings", m_liveStrings->SaveToSaveData());
}

void ServerDispatch::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    // The store has chosen the file of the account that is logged in now.
    if (m_deviceID.empty()) m_deviceID = Utils::GetDeviceId();
    if (m_synchState == SynchState::LoginPendingAccountChange) return;
    const auto read = [&](std::string_view name, std::string& value) {
        value = propertyList.AsString(name, value);
    };
    m_lastUsedPlayerID = propertyList.AsLong("ServerDispatch_LastUsedPlayerID", m_lastUsedPlayerID);
    read("ServerDispatch_LastUsedDeviceID", m_lastUsedDeviceID);
    read("ServerDispatch_LastUsedFBID", m_lastUsedFbID);
    read("ServerDispatch_LastUsedGCID", m_lastUsedGcID);
    read("ServerDispatch_CohortData", m_cohortData);
    // This start of the game is one more session.
    m_sessionsSinceLastLogin =
        propertyList.AsInt("ServerDispatch_SessionsSinceLastLogin", m_sessionsSinceLastLogin - 1) + 1;
    // After a reset there are none, because the upload belonged to the previous profile.
    m_lastPostPlayerStateHash = propertyList.AsLong("ServerDispatch_LastPostPlayerStateHash", -1);
    m_lastPostPlayerStateTranactionCount =
        propertyList.AsInt("ServerDispatch_LastPostPlayerStateTranactionCount");
    m_serverStateVersion = propertyList.AsInt(StateVersionKey, -1);
    m_serverStateMarker = propertyList.AsLong(StateMarkerKey, -1);
    m_debugAutoAcceptClient = propertyList.AsBool(AcceptClientKey, m_debugAutoAcceptClient);
    read("ServerDispatch_FriendCode", m_friendCode);
    read("ServerDispatch_CustomName", m_localCustomName);
    m_previousCustomName = m_localCustomName;
    read("ServerDispatch_PhoneAdUnit", m_phoneAdUnit);
    read("ServerDispatch_TabletAdUnit", m_tabletAdUnit);
    TurnOffAdvertsWithoutUnits();
    SetLiveStrings(PQLiveStrings::LoadFromSaveData(propertyList.AsString("ServerDispatch_LiveStrings")));
}

} // namespace Zephrun
