/*
 * Gives reflection the field lists of the optional extras of a profile transaction.
 */
#include "server/records/TransactionAttachments.h"

namespace Zephrun {

// Both score reports embed PlayerSnapshot, as do leaderboard rows, so changing its list affects
// all of them.
DESCRIBE_RECORD(PlayerSnapshot, m_playerData1, m_playerData2)
DESCRIBE_RECORD(IAPTransactionInfo, m_iapPrice, m_iapCurrency, m_deviceId, m_device, m_purchaseTimestamp,
                m_platform, m_transactionId, m_productId, m_receipt, m_signature, m_userData, m_clientVersion,
                m_locale, m_osVersion)
DESCRIBE_RECORD(EventScoreReport, m_eventId, m_score, m_snapshot)
DESCRIBE_RECORD(HiScoreReport, m_score, m_snapshot)
DESCRIBE_RECORD(MessageClaim, m_messageId)

} // namespace Zephrun
