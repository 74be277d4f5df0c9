#pragma once

#include "server/codec/PQNetSerializableObject.h"

// Records used during a session: keep-alives, display name checks and live strings.
namespace Zephrun {

struct KeepAliveRequest : PQNetSerializableObject<KeepAliveRequest> {
    REFLECTED_RECORD
    int32_t m_sessionsSince = 0; // play sessions since the last login or keep-alive
    bool m_checkForEventRewards = false;
};

struct KeepAliveResponse : PQNetSerializableObject<KeepAliveResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    int64_t m_lastMessageId = 0;
    int64_t m_serverTime = 0; // milliseconds since 1970
    int32_t m_playerRank = 0;
    std::string m_assetsVersions;
    std::string m_authenticationToken;
    std::string m_eventsHash;
};

struct CheckNameRequest : PQNetSerializableObject<CheckNameRequest> {
    REFLECTED_RECORD
    std::string m_name;
};

struct CheckNameResponse : PQNetSerializableObject<CheckNameResponse> {
    REFLECTED_RECORD
    enum class CheckFlags { Exists = 1, Profanity = 2 };

    int32_t m_status = 0;
    int32_t m_result = 0; // 0 if the name is accepted, otherwise a combination of CheckFlags
};

// Overrides the language table's entry `m_k` with the text `m_v`.
struct LiveStringEntry : PQNetSerializableObject<LiveStringEntry> {
    REFLECTED_RECORD
    std::string m_k;
    std::string m_v;
};

struct GetLiveStringsResponse : PQNetSerializableObject<GetLiveStringsResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::string m_hash;
    std::vector<LiveStringEntry> m_entries;
};

} // namespace Zephrun
