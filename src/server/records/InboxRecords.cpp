/*
 * Gives reflection the field lists of the inbox and notification records.
 */
#include "server/records/InboxRecords.h"

namespace Zephrun {

// MessageItem packs two values into m_messageType: 82 is EventRank (2) for event 5, because 2 + 16
// * 5 = 82. The flags add up, so 5 means IsLocalised and Refund.
DESCRIBE_RECORD(MessageItem, m_messageId, m_fromId, m_toId, m_messageType, m_messageFlags, m_giftProductId,
                m_giftQuantity, m_messageCaption, m_messageBody, m_messageMarker)
DESCRIBE_RECORD(GetMessagesResponse, m_status, m_messages, m_authenticationToken)
DESCRIBE_RECORD(PostMessageRequest, m_buildType, m_playerFullName, m_marker, m_message)
DESCRIBE_RECORD(PostMessageResponse, m_status, m_authenticationToken)
DESCRIBE_RECORD(PostNotificationMessage, m_recipientIds, m_message)
DESCRIBE_RECORD(PostNotificationRequest, m_buildType, m_messages, m_launch)
DESCRIBE_RECORD(PostNotificationResponse, m_status, m_authenticationToken)

} // namespace Zephrun
