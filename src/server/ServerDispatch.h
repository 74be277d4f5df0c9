#pragma once

#include "core/systems/MonoSingleton.h"
#include "server/friends/ServerDispatchFriends.h"
#include "server/records/FriendRecords.h"
#include "server/records/InboxRecords.h"
#include "server/records/LoginRecords.h"
#include "shell/text/CachedNumbers.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

#include <functional>
#include <limits>

namespace Zephrun {

class PQLiveStrings;
class PlayerStateDictionary;
class PQPropertyList;
struct CheckNameResponse;
struct GetPlayerStateResponse;
struct KeepAliveResponse;
struct PostPlayerStateResponse;

// The session with the game server. Between runs it logs in, keeps the session's token valid, uploads the
// profile's pending transactions and downloads the profile if another device has changed it. After an error
// it waits, and logs in again. Every change of m_synchState waits for an answer, so at most one of these
// exchanges is under way.
class ServerDispatch : public MonoSingleton<ServerDispatch> {
    REFLECTED
public:
    // After everything that a run or a purchase stores in its frame, so that one upload takes it all.
    static constexpr int LateOrder = 1000;

    enum class SynchState : int32_t {
        Idle = 0,
        Login = 1,
        LoginPendingAccountChange = 2, // the login found another account
        SyncKeepAliveInProgress = 3,
        SyncPlayerStateInProgress = 4,
        SyncFriendsInProgress = 5,
        InConflict = 6, // the player has to choose between the device's and the server's profile
        InError = 7,
        InErrorLogin = 8,
        Terminated = 9 // the player must update the game
    };
    enum class ConnectionState : int32_t {
        Connected = 0,
        NoInternet = 1,
        Connecting = 2,
        ServerBusy = 3,
        WrongVersion = 4
    };

    // The ids on the social networks that a login uses.
    struct LoginEntry {
        std::string m_fbID;
        std::string m_gcID;
        friend bool operator==(const LoginEntry&, const LoginEntry&) = default;
    };

    // --- The connection, for pages. Without a session, the server counts as connected. ---

    static ConnectionState GetConnectionState();
    // True if the last login succeeded.
    static bool IsOnline() { return NotNull() && Instance()->m_isOnline; }
    // The same, but false after an error until the next login.
    static bool IsServerOnline();
    static bool IsServerContactable();
    static bool IsServerBusy() { return NotNull() && Instance()->m_serverBusy; }
    // The title of a message about the missing connection.
    static LanguageStringIdentifier GetConnectionTitle();
    // Returns whether the game is connected. If not, it shows a dialog whose button calls `confirmation`. The
    // dialog "update_game", which stays open, has no such button.
    static bool EnsureConnectionNotifyUser(std::function<void()> confirmation = {});
    // True on the landing page and the splash, when no dialog is open.
    static bool CanShowDialog();
    // Opens the dialog "update_game" as soon as CanShowDialog() holds.
    static void AskForGameUpdate();
    static const std::string& GetDebugStatusString();

    // --- The account ---

    // -1 before the first login.
    static int64_t LocalPlayerID() { return NotNull() ? Instance()->m_localPlayerID : -1; }
    // Before the first login, the id of the last one.
    static int64_t SafeLocalPlayerID();
    static std::string FriendCode() { return NotNull() ? Instance()->m_friendCode : std::string(); }
    // The player's own name for other players to see. Empty or "-" if there is none.
    static std::string CustomName() { return NotNull() ? Instance()->m_localCustomName : std::string(); }
    static std::string CohortID() { return NotNull() ? Instance()->m_cohortData : std::string(); }
    // Never null while there is a session.
    static ServerDispatchFriends* FriendsDispatch() {
        return NotNull() ? &Instance()->m_friendsDispatch : nullptr;
    }
    // The protocol cannot delete an account, so only the game's own server does. `deletion` receives the
    // player's id and returns false if it fails.
    static void SetAccountDeletion(std::function<bool(int64_t playerId)> deletion);
    static bool KeepsDeletedAccounts();
    // Deletes the account if the server can. The game must quit afterwards, unless this has failed and
    // returns false.
    static bool DeleteAccount();
    // The platform's name in the server's records.
    static std::string_view GetPlatform() { return "android"; }
    // Whether the server knows several accounts for this player.
    static bool ShouldPromptFacebook() { return NotNull() && Instance()->m_shouldPromptFacebook; }

    // --- The session ---

    SynchState GetSynchState() const { return m_synchState; }
    // In seconds, after the latest error.
    int32_t GetErrorTimeout() const;
    bool PlayerStateFetchRequired() const { return m_playerStateFetchRequired; }
    // Logs in with the current social ids, unless that login is under way or done.
    void RequestLogin();
    void Logout();
    // Sends the next keep-alive at once, without waiting for its time.
    static void ForceKeepAlive();
    // Tells the session that the store has restored the purchases by itself.
    void TriggerRestorePurchases() { m_triggerRestorePurchases = true; }
    // Resolves the next profile conflict in favour of this device, without asking the player. Despite its
    // name, this is also part of deleting an account.
    static void DebugAutoSelectDeviceInConflict();
    // Counts one more play session since the last login.
    static void RegisterSession();

    // --- Requests. Their answers arrive as bus events. The functions that return a bool return false, and
    // send nothing, while the game is offline. ---

    // Once after each social login: sends the player's friends on the social networks to the server.
    void UpdateFriends(const std::vector<std::shared_ptr<BXSocialUser>>& friends);
    void RequestSocialFriends();
    static bool IsAddFriendAvailable();
    bool RequestAddCustomFriend(const std::string& friendCode);
    bool RequestRemoveCustomFriend(int64_t friendId);
    static bool IsChangeNameAvailable();
    static bool RequestChangeName(const std::string& name);
    void FetchFriendsLeaderboard();
    void SendPushToken();
    void RequestResendPushToken() { m_PushTokenSent = false; }
    // Sends notifications to other players' devices.
    void DoPostNotification(std::vector<PostNotificationMessage> messages, std::optional<std::string> launch);

protected:
    void OnCreate() override;
    void OnLate() override;

private:
    static constexpr int32_t TimeToKeepAlive = 40;   // minutes
    static constexpr int32_t TimeToLoginExpire = 55; // minutes
    static constexpr float ServerSyncWaitTime = 5;   // seconds between two synchronisations
    static constexpr std::array m_errorTimeouts{5, 30, 60, 120};
    static constexpr int32_t m_errorFreeReset = 120;
    static constexpr int32_t m_serverBusyTimeout = 300;
    static constexpr int32_t m_maxTransactionsToSendWIFI = 50;
    static constexpr int32_t m_maxTransactionsToSendNonWIFI = 10;

    void ShowGameUpdate();
    void SetSynchState(SynchState state);
    bool IsInError() const {
        return m_synchState == SynchState::InError || m_synchState == SynchState::InErrorLogin;
    }

    // --- ServerDispatch.Synchronisation.cpp ---
    void UpdateIdle();
    void UpdateOnline();
    bool NeedsNewToken() const;
    void DoKeepAlive();
    void OnKeepAliveAnswer(int32_t status, const KeepAliveResponse* response);
    // These return whether they have started an exchange.
    bool UpdateSyncPlayerState();
    bool DoPostPlayerState();
    void OnPostPlayerStateAnswer(int32_t sentTransactions, int32_t status,
                                 const PostPlayerStateResponse* response);
    void DoGetPlayerState();
    void OnGetPlayerStateAnswer(int32_t status, const GetPlayerStateResponse* response);
    void EnterConflict(PlayerStateDictionary serverProfile, int32_t version);
    // Ends the session, because only a newer game can read the server's profile.
    void RefuseProfile();
    void UpdateConflict();
    void HandleServerErrorState(int32_t status);
    int32_t SecondsSinceError() const;
    void UpdateError();

    // --- ServerDispatch.Login.cpp ---
    void DoLoginProcess();
    void OnLoginAnswer(int32_t status, const LoginResponse* response);
    // Returns whether the server has logged in another account than the last one.
    bool TakeAccount(const LoginResponse& response);
    void CompareProfiles(const LoginResponse& response);
    void TakeAdUnits(const LoginResponse& response);
    // The server sends no advert units to a player who has paid to remove the adverts.
    void TurnOffAdvertsWithoutUnits();
    void TakeLiveStrings(const LoginResponse& response);
    void OnVKLoggedIn(const LoginResponse* response, bool success);
    Routine ChangeAccount(bool newAccount);
    void FetchLiveStrings();
    void SetLiveStrings(std::shared_ptr<const PQLiveStrings> liveStrings);
    // A marker that tells this upload from the previous one.
    static int64_t GenerateUniqueID();

    void OnAddFriendAnswer(const std::string& friendCode, const CustomFriendResponse* response);
    void OnRemoveFriendAnswer(int32_t status, const CustomFriendResponse* response);
    void OnChangeNameAnswer(const std::string& name, const CheckNameResponse* response);
    void SendFriendsUpdate();

    void Event_InitialGameLoadComplete();
    void Event_OnSocialLoginComplete();
    void Event_OnSocialLogoutSuccess(BXSocialUser& user);
    void Event_OnSocialGetFriends(const std::vector<std::shared_ptr<BXSocialUser>>& friends);
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);

    SynchState m_synchState = SynchState::Idle;
    bool m_isOnline = false; // the last login succeeded
    bool m_serverBusy = false;
    bool m_serverConnectedThisSession = false;
    bool m_shouldPromptFacebook = false;
    float m_serverSyncTimer = 0; // seconds since the last synchronisation ended; stands still during a run
    double m_lastErrorTime = -std::numeric_limits<double>::infinity(); // in Time::Real()
    std::size_t m_errorIndex = 0;
    // The debug overlay reads its text in every frame.
    CachedStringFormat<std::string_view, int64_t, std::size_t> m_debugStatus{"{0} - pid:{1} T:{2}"};
    CachedStringFormat<std::string_view, int64_t, std::size_t, int32_t> m_debugErrorStatus{
        "{0}{3} - pid:{1} T:{2}"};

    // --- The login ---
    // The save belongs to the account with which the game started, so the session keeps that account even if
    // the publisher's login changes.
    std::string m_deviceID;
    std::optional<LoginEntry> m_pendingLoginRequest;
    std::optional<LoginEntry> m_processingLoginRequest;
    std::optional<LoginEntry> m_loggedInAs;
    int32_t m_sessionsSinceLastLogin = 1;
    TimeSpan m_lastTokenStamp{}; // in Time::Uptime()
    bool m_forceKeepAlive = false;
    bool m_triggerRestorePurchases = false; // once for each login
    bool m_PushTokenSent = false;

    // --- The account ---
    int64_t m_localPlayerID = -1;
    // The token with which this start of the game took over its account. Without one, a login compares its
    // account with the last one on this device.
    std::optional<std::string> m_cachedAuthToken;
    int64_t m_lastUsedPlayerID = -1;
    std::string m_lastUsedDeviceID;
    std::string m_lastUsedFbID;
    std::string m_lastUsedGcID;
    std::string m_friendCode;
    std::string m_localCustomName;
    std::string m_previousCustomName; // restored if the server refuses the latest change
    std::string m_cohortData;
    std::string m_phoneAdUnit;
    std::string m_tabletAdUnit;
    std::shared_ptr<const PQLiveStrings> m_liveStrings;

    // --- The profile ---
    int64_t m_lastPostPlayerStateHash = -1; // the marker of the upload that has no answer yet, or -1
    int32_t m_lastPostPlayerStateTranactionCount = 0;
    // The latest state of the server that this device has seen, and the marker of the upload that made it.
    int32_t m_serverStateVersion = -1;
    int64_t m_serverStateMarker = -1;
    bool m_playerStateFetchRequired = false; // uploads wait until the server's profile is downloaded
    bool m_primePromptForFoundAccount = false;
    bool m_promptForFoundAccount = false;
    bool m_promptForGameUpdate = false;
    bool m_debugAutoAcceptClient = false;

    // --- Friends and the name ---
    ServerDispatchFriends m_friendsDispatch;
    bool m_friendsUpdated = false;
    std::optional<UpdateFriendsRequest> m_updateFriendsRequest;
    bool m_pendingAddFriend = false;
    bool m_friendLimitReached = false;
    bool m_pendingChangeName = false;
};

} // namespace Zephrun
