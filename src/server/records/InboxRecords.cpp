#include "server/records/InboxRecords.h"

namespace Zephrun {

DESCRIBE_RECORD(MessageItem, m_messageId, m_fromId, m_toId, m_messageType, m_messageFlags, m_giftProductId,
                m_giftQuantity, m_messageCaption, m_messageBody, m_messageMarker)

} // namespace Zephrun
