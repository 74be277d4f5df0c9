#pragma once

#include "server/codec/PQNetSerializableObject.h"

// Records that a profile transaction can carry in addition to its changes.
namespace Zephrun {

// The characters and sprites that a run started with, packed into two integers.
struct PlayerSnapshot : PQNetSerializableObject<PlayerSnapshot> {
    REFLECTED_RECORD
    int64_t m_playerData1 = 0;
    int64_t m_playerData2 = 0;
};

struct IAPTransactionInfo : PQNetSerializableObject<IAPTransactionInfo> {
    REFLECTED_RECORD
    std::string m_iapPrice;
    std::string m_iapCurrency;
    std::string m_deviceId;
    std::string m_device;
    int64_t m_purchaseTimestamp = 0;
    std::string m_platform;
    std::string m_transactionId;
    std::string m_productId;
    std::string m_receipt;
    std::string m_signature;
    std::string m_userData;
    std::string m_clientVersion;
    std::string m_locale;
    std::string m_osVersion;
};

struct EventScoreReport : PQNetSerializableObject<EventScoreReport> {
    REFLECTED_RECORD
    int32_t m_eventId = 0;
    int64_t m_score = 0;
    PlayerSnapshot m_snapshot;
};

struct HiScoreReport : PQNetSerializableObject<HiScoreReport> {
    REFLECTED_RECORD
    int64_t m_score = 0;
    PlayerSnapshot m_snapshot;
};

struct MessageClaim : PQNetSerializableObject<MessageClaim> {
    REFLECTED_RECORD
    int64_t m_messageId = 0;
};

} // namespace Zephrun
