#pragma once

#include "server/codec/PQNetSerializableObject.h"
#include "server/records/PlayerStateRecords.h"

// Records for the handshake, login and logout.
namespace Zephrun {

// The handshake response. It contains the challenge that the login request must answer.
struct FirstResponse : PQNetSerializableObject<FirstResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    int32_t m_version = 0;
    int64_t m_hshake = 0;
};

struct LoginRequest : PQNetSerializableObject<LoginRequest> {
    REFLECTED_RECORD
    int64_t m_hshake = 0;
    std::string m_deviceId;
    std::string m_deviceIdBackup;
    std::optional<std::string> m_facebookId;
    std::optional<std::string> m_gamecenterId;
    // The ids used in the last successful login.
    std::optional<std::string> m_oldDeviceId;
    std::optional<std::string> m_oldFacebookId;
    std::optional<std::string> m_oldGamecenterId;
    std::optional<std::string> m_recoveryToken;
    std::optional<int64_t> m_oldPlayerId = 0; // -1 if no player has logged in on this device yet
    std::string m_deviceOS;
    std::string m_platform;
    std::string m_locale;
    int32_t m_version = 0;
    int32_t m_sessionsSince = 0;
    std::string m_clientVersion;
    std::string m_clientBuild;
    std::string m_clientCode;
};

// The player's ad units. The strings are empty if the player has paid to remove adverts.
struct AdUnitSetup : PQNetSerializableObject<AdUnitSetup> {
    REFLECTED_RECORD
    std::string m_phone;
    std::string m_tablet;
};

struct LoginResponse : PQNetSerializableObject<LoginResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    bool m_isNewAccount = false;
    int32_t m_playerStateVersion = 0; // 0 if the server has no profile for this account
    int64_t m_playerStateMarker = 0;  // the marker of the last applied PostPlayerStateRequest
    int64_t m_latestMessageId = 0;
    int32_t m_latestMessageCount = 0;
    bool m_accountIsExactMatch = false;
    int32_t m_accountOptionsCount = 0;
    std::string m_assetsVersions;
    int32_t m_playerRank = 0;
    int32_t m_serverVersionCreated = 0;
    int64_t m_playerId = 0;
    int64_t m_cohortId = 0;
    int64_t m_friendListsHash = 0;
    int64_t m_dob = 0;
    std::string m_cohortData;
    std::string m_eventsHash;
    std::string m_liveStringsHash;
    std::string m_urlBundle;
    std::string m_urlAB;
    std::string m_authenticationToken;
    int64_t m_serverTime = 0; // milliseconds since 1970
    bool m_useClientCompression = false;
    std::string m_friendCode;
    std::string m_playerName;
    std::optional<AdUnitSetup> m_mopub;
    std::vector<PlayerStateDataPair> m_customParams;
};

struct LogoutRequest : PQNetSerializableObject<LogoutRequest> {
    REFLECTED_RECORD
    std::string m_deviceId;
    std::optional<std::string> m_facebookId;
    std::optional<std::string> m_gamecenterId;
};

struct LogoutResponse : PQNetSerializableObject<LogoutResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::string m_deviceId;
    std::optional<std::string> m_facebookId;
    std::optional<std::string> m_gamecenterId;
};

} // namespace Zephrun
