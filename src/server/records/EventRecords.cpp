/*
 * Gives reflection the field lists of the live event and leaderboard records, from the reward
 * definitions up to the responses that nest them.
 */
#include "server/records/EventRecords.h"

namespace Zephrun {

// A field added to a struct must also be added to its list here, or reflection does not know it.
// EventData wraps its entries in an optional, so an absent leaderboard differs from an empty one;
// GetFriendLeaderboardResponse holds a plain list and cannot tell the two apart.
DESCRIBE_RECORD(RewardDef, m_productId, m_quantity)
DESCRIBE_RECORD(EventRewardDef, m_threshold, m_rewardList)
DESCRIBE_RECORD(EventParamPair, m_key, m_value)
DESCRIBE_RECORD(EventDef, m_eventId, m_displaySlot, m_title, m_info, m_bannerImage, m_state, m_cost,
                m_requiredXP, m_requiredCharacter, m_specialLineUp, m_params, m_startTimeUTC, m_endTimeUTC,
                m_globalProgressTarget, m_rankUpThreshold, m_type, m_scoringStat, m_rewards,
                m_progressRewards)
DESCRIBE_RECORD(EventsFetchResponse, m_status, m_eventsHash, m_events)
DESCRIBE_RECORD(EventLeaderboardEntry, m_score, m_playerId, m_name, m_playerRating, m_snapshot)
DESCRIBE_RECORD(EventSegmentEntry, m_score, m_percent, m_name)
DESCRIBE_RECORD(EventData, m_eventId, m_eventState, m_rankUpThreshold, m_eventProgress, m_eventGlobalProgress,
                m_eventGlobalProgressVelocity, m_entries, m_segments)
DESCRIBE_RECORD(EventDataRequest, m_events)
DESCRIBE_RECORD(EventDataResponse, m_status, m_eventDatas)
DESCRIBE_RECORD(EventEnterRequest, m_eventId)
DESCRIBE_RECORD(EventEnterResponse, m_status, m_enterStatus, m_eventData)
DESCRIBE_RECORD(GetFriendLeaderboardResponse, m_status, m_entries)

} // namespace Zephrun
