#pragma once

#include "server/codec/PQNetSerializableObject.h"

// Records of the server's inbox, and of notifications to other players.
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

struct GetMessagesResponse : PQNetSerializableObject<GetMessagesResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::vector<MessageItem> m_messages;
    std::string m_authenticationToken; // not used
};

struct PostMessageRequest : PQNetSerializableObject<PostMessageRequest> {
    REFLECTED_RECORD
    std::optional<std::string> m_buildType; // "dev", "qa" or none
    std::string m_playerFullName;
    int64_t m_marker = 0;
    MessageItem m_message;
};

struct PostMessageResponse : PQNetSerializableObject<PostMessageResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::string m_authenticationToken;
};

struct PostNotificationMessage : PQNetSerializableObject<PostNotificationMessage> {
    REFLECTED_RECORD
    std::vector<int64_t> m_recipientIds;
    std::string m_message;
};

struct PostNotificationRequest : PQNetSerializableObject<PostNotificationRequest> {
    REFLECTED_RECORD
    std::optional<std::string> m_buildType;
    std::vector<PostNotificationMessage> m_messages;
    std::optional<std::string> m_launch;
};

struct PostNotificationResponse : PQNetSerializableObject<PostNotificationResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::string m_authenticationToken;
};

} // namespace Zephrun
