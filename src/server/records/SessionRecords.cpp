/*
 * Gives reflection the field lists of the keep-alive, name check and live string records.
 */
#include "server/records/SessionRecords.h"

namespace Zephrun {

// In CheckNameResponse, an m_result of 3 means both Exists and Profanity (1 + 2).
DESCRIBE_RECORD(KeepAliveRequest, m_sessionsSince, m_checkForEventRewards)
DESCRIBE_RECORD(KeepAliveResponse, m_status, m_lastMessageId, m_serverTime, m_playerRank, m_assetsVersions,
                m_authenticationToken, m_eventsHash)
DESCRIBE_RECORD(CheckNameRequest, m_name)
DESCRIBE_RECORD(CheckNameResponse, m_status, m_result)
DESCRIBE_RECORD(LiveStringEntry, m_k, m_v)
DESCRIBE_RECORD(GetLiveStringsResponse, m_status, m_hash, m_entries)

} // namespace Zephrun
