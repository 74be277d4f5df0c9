/*
 * Gives reflection the field lists of the push token, date of birth, error, invitation and
 * promotion code records.
 */
#include "server/records/ReportRecords.h"

namespace Zephrun {

// Each list follows the order of the struct's declaration, which makes a forgotten field easy to
// spot when the two are compared.
DESCRIBE_RECORD(PostPnsTokenRequest, m_buildType, m_deviceId, m_deviceToken, m_appId, m_os, m_osVersion,
                m_language)
DESCRIBE_RECORD(PostPnsTokenResponse, m_status, m_authenticationToken)
DESCRIBE_RECORD(PostDOBCurrencyRequest, m_dateOfBirth, m_dateCurrencyStart, m_dateCurrencyEnd)
DESCRIBE_RECORD(PostDOBCurrencyResponse, m_status, m_authenticationToken)
DESCRIBE_RECORD(PostExceptionRequest, m_message, m_callStack, m_timestamp, m_deviceId, m_deviceType,
                m_deviceOS, m_buildVersion)
DESCRIBE_RECORD(PostTrackInviteRequest, m_invitedId, m_timestamp, m_marker)
DESCRIBE_RECORD(PostTrackResponse, m_status, m_trackId, m_authenticationToken)
DESCRIBE_RECORD(RedeemPromocodeResponse, m_status, m_authenticationToken)

} // namespace Zephrun
