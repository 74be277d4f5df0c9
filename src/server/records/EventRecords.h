#pragma once

#include "server/codec/PQNetSerializableObject.h"
#include "server/records/TransactionAttachments.h"

// Records of the live events and of the leaderboards.
namespace Zephrun {

struct RewardDef : PQNetSerializableObject<RewardDef> {
    REFLECTED_RECORD
    std::string m_productId;
    int32_t m_quantity = 0;
};

struct EventRewardDef : PQNetSerializableObject<EventRewardDef> {
    REFLECTED_RECORD
    int32_t m_threshold = 0; // the score of a progress reward, or the rank that a ranking reward goes down to
    std::vector<RewardDef> m_rewardList;
};

struct EventParamPair : PQNetSerializableObject<EventParamPair> {
    REFLECTED_RECORD
    std::string m_key;
    std::string m_value;
};

struct EventDef : PQNetSerializableObject<EventDef> {
    REFLECTED_RECORD
    enum EventState : int32_t { Inactive = 0, Open = 1, Closed = 2 };
    enum EventType : int32_t { Progress = 0, Ranking = 1, Daily = 2, Global = 3 };

    int32_t m_eventId = 0;
    int32_t m_displaySlot = 0; // the position in the list of events, from 0 to 31
    // The name of a text of the language table, or the text itself. Empty for the default text.
    std::string m_title;
    std::string m_info;
    std::string m_bannerImage;
    int32_t m_state = 0; // an EventState
    int32_t m_cost = 0;  // tickets for each run
    int32_t m_requiredXP = 0;
    std::string m_requiredCharacter;
    std::string m_specialLineUp; // up to three character names, separated by commas
    std::vector<EventParamPair> m_params;
    int64_t m_startTimeUTC = 0; // in milliseconds since 1970, like the end
    int64_t m_endTimeUTC = 0;
    int64_t m_globalProgressTarget = 0;
    int32_t m_rankUpThreshold = 0;
    int32_t m_type = 0;        // an EventType
    std::string m_scoringStat; // the name of a mission criterion
    std::vector<EventRewardDef> m_rewards;
    std::vector<EventRewardDef> m_progressRewards;
};

struct EventsFetchResponse : PQNetSerializableObject<EventsFetchResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::string m_eventsHash;
    std::vector<EventDef> m_events;
};

// One row of a leaderboard.
struct EventLeaderboardEntry : PQNetSerializableObject<EventLeaderboardEntry> {
    REFLECTED_RECORD
    int64_t m_score = 0;
    int64_t m_playerId = 0;
    std::string m_name;
    int32_t m_playerRating = 0; // the league rank
    PlayerSnapshot m_snapshot;
};

// A band of all players of a global event.
struct EventSegmentEntry : PQNetSerializableObject<EventSegmentEntry> {
    REFLECTED_RECORD
    int64_t m_score = 0; // the lowest score in the band
    int64_t m_percent = 0;
    std::string m_name;
};

// The state of an event for this player.
struct EventData : PQNetSerializableObject<EventData> {
    REFLECTED_RECORD
    int32_t m_eventId = 0;
    int32_t m_eventState = 0; // an EventDef::EventState
    int32_t m_rankUpThreshold = 0;
    int64_t m_eventProgress = 0;
    int64_t m_eventGlobalProgress = 0;
    int64_t m_eventGlobalProgressVelocity = 0; // per hour
    std::optional<std::vector<EventLeaderboardEntry>> m_entries;
    std::optional<std::vector<EventSegmentEntry>> m_segments; // of a global event
};

struct EventDataRequest : PQNetSerializableObject<EventDataRequest> {
    REFLECTED_RECORD
    std::vector<int32_t> m_events;
};

struct EventDataResponse : PQNetSerializableObject<EventDataResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::vector<EventData> m_eventDatas;
};

struct EventEnterRequest : PQNetSerializableObject<EventEnterRequest> {
    REFLECTED_RECORD
    int32_t m_eventId = 0;
};

struct EventEnterResponse : PQNetSerializableObject<EventEnterResponse> {
    REFLECTED_RECORD
    enum EnterType : int32_t { Entered = 0, EventNotOpen = 1, EventNotFound = 2, OtherError = 3 };

    int32_t m_status = 0;
    int32_t m_enterStatus = 0; // an EnterType
    std::optional<EventData> m_eventData;
};

struct GetFriendLeaderboardResponse : PQNetSerializableObject<GetFriendLeaderboardResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::vector<EventLeaderboardEntry> m_entries;
};

} // namespace Zephrun
