/*
 * Gives reflection the field lists of the handshake, login and logout records, which a session
 * passes through in that order.
 */
#include "server/records/LoginRecords.h"

namespace Zephrun {

// In LoginRequest, m_oldPlayerId differs from the other optionals: it starts out present with the
// value 0, so the code that fills the request has to set -1 for a device without an earlier login.
// LogoutResponse has the same id fields as LogoutRequest.
DESCRIBE_RECORD(FirstResponse, m_status, m_version, m_hshake)
DESCRIBE_RECORD(LoginRequest, m_hshake, m_deviceId, m_deviceIdBackup, m_facebookId, m_gamecenterId,
                m_oldDeviceId, m_oldFacebookId, m_oldGamecenterId, m_recoveryToken, m_oldPlayerId, m_deviceOS,
                m_platform, m_locale, m_version, m_sessionsSince, m_clientVersion, m_clientBuild,
                m_clientCode)
DESCRIBE_RECORD(AdUnitSetup, m_phone, m_tablet)
DESCRIBE_RECORD(LoginResponse, m_status, m_isNewAccount, m_playerStateVersion, m_playerStateMarker,
                m_latestMessageId, m_latestMessageCount, m_accountIsExactMatch, m_accountOptionsCount,
                m_assetsVersions, m_playerRank, m_serverVersionCreated, m_playerId, m_cohortId,
                m_friendListsHash, m_dob, m_cohortData, m_eventsHash, m_liveStringsHash, m_urlBundle, m_urlAB,
                m_authenticationToken, m_serverTime, m_useClientCompression, m_friendCode, m_playerName,
                m_mopub, m_customParams)
DESCRIBE_RECORD(LogoutRequest, m_deviceId, m_facebookId, m_gamecenterId)
DESCRIBE_RECORD(LogoutResponse, m_status, m_deviceId, m_facebookId, m_gamecenterId)

} // namespace Zephrun
