#pragma once

#include "server/codec/PQNetSerializableObject.h"

// Records of the server's inbox.
// PENDING: ServerDispatchMessages. The requests and responses are missing.
namespace Zephrun {

// One message to the player. Its caption and body are ready texts with the flag IsLocalised. Otherwise they
// are lists, separated by commas: the name of a text of the language table, and the arguments that fill it.
struct MessageItem : PQNetSerializableObject<MessageItem> {
    REFLECTED_RECORD
    enum Types : int32_t {
        Admin = 1,
        EventRank = 2,
        EventRewardProgress = 3,
        EventRewardFinal = 4,
        OfferReward = 5,
        PromoReward = 6,
    };
    enum Flags : int32_t { IsLocalised = 1, Bulletin = 2, Refund = 4 };

    int64_t m_messageId = 0;
    int64_t m_fromId = 0;
    int64_t m_toId = 0;
    int32_t m_messageType = 0; // one of Types + 16 * the id of the live event that the message is about
    int32_t m_messageFlags = 0;
    std::optional<std::string> m_giftProductId;
    int32_t m_giftQuantity = 0;
    std::string m_messageCaption;
    std::string m_messageBody;
    int64_t m_messageMarker = 0;
};

} // namespace Zephrun
