#pragma once

#include "server/codec/PQNetSerializableObject.h"
#include "server/records/TransactionAttachments.h"

// Records for uploading and downloading the profile.
namespace Zephrun {

// One value of the profile: its path (`m_k`) and its string form (`m_v`).
struct PlayerStateDataPair : PQNetSerializableObject<PlayerStateDataPair> {
    REFLECTED_RECORD
    std::string m_k;
    std::string m_v;
};

struct PlayerStateDataPairArray : PQNetSerializableObject<PlayerStateDataPairArray> {
    REFLECTED_RECORD
    std::optional<std::vector<PlayerStateDataPair>> m_playerStateData;
};

// One set of changes to the profile. Pending transactions are also saved in this form.
struct PlayerStateDataTransaction : PQNetSerializableObject<PlayerStateDataTransaction> {
    REFLECTED_RECORD
    std::string m_transactionName;
    PlayerStateDataPairArray m_additions;
    PlayerStateDataPairArray m_removals;
    PlayerStateDataPairArray m_updates;
    int64_t m_checksum = 0; // always 0
    int32_t m_korrinRingsFreeDelta = 0;
    int32_t m_korrinRingsPurchasedDelta = 0;
    int32_t m_goldRingsDelta = 0;
    // In a transaction that resolves a conflict, the device's base version before the conflict. Otherwise -1.
    int32_t m_conflictLocalBaseVersion = 0;
    std::optional<IAPTransactionInfo> m_iapInfo;
    std::optional<EventScoreReport> m_eventScore;
    std::optional<HiScoreReport> m_hiScore;
    std::optional<MessageClaim> m_messageClaim;
};

struct GetPlayerStateResponse : PQNetSerializableObject<GetPlayerStateResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    int32_t m_stateVersion = 0;
    PlayerStateDataPairArray m_currentPlayerState;
};

struct PostPlayerStateRequest : PQNetSerializableObject<PostPlayerStateRequest> {
    REFLECTED_RECORD
    int64_t m_requestMarker = 0; // echoed at the next login, in case the response was lost
    int32_t m_baseStateVersion = 0;
    std::vector<PlayerStateDataTransaction> m_transactionList;
    int64_t m_lastFetchedMessageId = 0;
};

struct PostPlayerStateResponse : PQNetSerializableObject<PostPlayerStateResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    int32_t m_stateVersion = 0;
    std::optional<PlayerStateDataPairArray> m_currentPlayerState; // present only in a conflict
    std::optional<std::vector<int32_t>> m_events;                 // live events whose data has changed
    bool m_newMessage = false;
};

struct ConflictInfo : PQNetSerializableObject<ConflictInfo> {
    REFLECTED_RECORD
    int32_t m_xp = 0;
    int64_t m_primaryCurrency = 0;
    int64_t m_secondaryCurrency = 0;
    std::string m_deviceName;
    int64_t m_lastPlayed = 0;
};

} // namespace Zephrun
