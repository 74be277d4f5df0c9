/*
 * Gives reflection the field lists of the records that carry the profile and its changes to and
 * from the server.
 */
#include "server/records/PlayerStateRecords.h"

namespace Zephrun {

// PlayerStateDataTransaction is saved as well as sent, so its list serves both uses. Its
// m_conflictLocalBaseVersion starts at 0, not -1, so whoever builds an ordinary transaction has to
// set -1.
DESCRIBE_RECORD(PlayerStateDataPair, m_k, m_v)
DESCRIBE_RECORD(PlayerStateDataPairArray, m_playerStateData)
DESCRIBE_RECORD(PlayerStateDataTransaction, m_transactionName, m_additions, m_removals, m_updates, m_checksum,
                m_korrinRingsFreeDelta, m_korrinRingsPurchasedDelta, m_goldRingsDelta,
                m_conflictLocalBaseVersion, m_iapInfo, m_eventScore, m_hiScore, m_messageClaim)
DESCRIBE_RECORD(GetPlayerStateResponse, m_status, m_stateVersion, m_currentPlayerState)
DESCRIBE_RECORD(PostPlayerStateRequest, m_requestMarker, m_baseStateVersion, m_transactionList,
                m_lastFetchedMessageId)
DESCRIBE_RECORD(PostPlayerStateResponse, m_status, m_stateVersion, m_currentPlayerState, m_events,
                m_newMessage)
DESCRIBE_RECORD(ConflictInfo, m_xp, m_primaryCurrency, m_secondaryCurrency, m_deviceName, m_lastPlayed)

} // namespace Zephrun
