/*
 * Defines plain data records for one-off reports to the server. A caller fills in a request, and
 * the responses pair a status with the token that the session continues with.
 */
#pragma once

#include "server/codec/PQNetSerializableObject.h"

// Records that tell the server about the device and the player: the push token, the date of birth, errors,
// invitations and promotion codes. Every response contains a new session token.
namespace Zephrun {

struct PostPnsTokenRequest : PQNetSerializableObject<PostPnsTokenRequest> {
    REFLECTED_RECORD
    enum OS : int32_t { iOS = 1, Android = 2, Kindle = 4 };

    std::optional<std::string> m_buildType;
    std::string m_deviceId;
    std::string m_deviceToken;
    std::string m_appId; // the client's version
    // One of the OS values. The initial 0 is none of them, so the sender has to set it.
    int32_t m_os = 0;
    std::string m_osVersion;
    std::string m_language;
};

struct PostPnsTokenResponse : PQNetSerializableObject<PostPnsTokenResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::string m_authenticationToken;
};

// The dates are not optional, so a date that was never set reads as 0, the same as a real 0.
struct PostDOBCurrencyRequest : PQNetSerializableObject<PostDOBCurrencyRequest> {
    REFLECTED_RECORD
    int64_t m_dateOfBirth = 0;
    int64_t m_dateCurrencyStart = 0;
    int64_t m_dateCurrencyEnd = 0;
};

struct PostDOBCurrencyResponse : PQNetSerializableObject<PostDOBCurrencyResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::string m_authenticationToken;
};

struct PostExceptionRequest : PQNetSerializableObject<PostExceptionRequest> {
    REFLECTED_RECORD
    std::string m_message;
    std::string m_callStack;
    int64_t m_timestamp = 0;
    std::string m_deviceId;
    std::string m_deviceType;
    std::string m_deviceOS;
    // Being optional, an absent version stays distinct from an empty string.
    std::optional<std::string> m_buildVersion;
};

struct PostTrackInviteRequest : PQNetSerializableObject<PostTrackInviteRequest> {
    REFLECTED_RECORD
    std::string m_invitedId;
    int64_t m_timestamp = 0;
    int64_t m_marker = 0;
};

struct PostTrackResponse : PQNetSerializableObject<PostTrackResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    int64_t m_trackId = 0;
    std::string m_authenticationToken;
};

// Holds no product or quantity, so a caller cannot read from this record what the code granted.
struct RedeemPromocodeResponse : PQNetSerializableObject<RedeemPromocodeResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::string m_authenticationToken;
};

} // namespace Zephrun
