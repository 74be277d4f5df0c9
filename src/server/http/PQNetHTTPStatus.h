#pragma once

#include <cstdint>

namespace Zephrun {

// The outcome of a call to the game server is one number. Its range tells where the number comes from.
struct PQNetStatusRange {
    // The "status" in the server's response; see WQNet::Status.
    static constexpr int32_t ApplicationStatusMin = 0;
    static constexpr int32_t ApplicationStatusMax = 0x0FFFFFFF;
    // PQNetInterfaceStatus: the client could not complete the call.
    static constexpr int32_t InterfaceStatusMin = 0x10000000;
    static constexpr int32_t InterfaceStatusMax = 0x1FFFFFFF;
    // PQNetHTTPStatus: the response had another HTTP status than 200.
    static constexpr int32_t HTTPStatusMin = 0x20000000;
    static constexpr int32_t HTTPStatusMax = 0x2FFFFFFF;
};

struct PQNetInterfaceStatus {
    enum : int32_t {
        first = PQNetStatusRange::InterfaceStatusMin,
        OK = first,
        HTTPError,     // no connection, a broken one, or a timeout
        EmptyResponse, // the exchange ended without a response
        JSONError,     // the body cannot be decoded
        MissingStatus, // the body has no status
        NotImplemented,
        SerialiseError,   // the request cannot be encoded
        DeserialiseError, // the status is 0, but the record is incomplete
        NotAuthorised     // there is no session yet; nothing was sent
    };
};

// PQNetStatusRange::HTTPStatusMin + the HTTP status code.
struct PQNetHTTPStatus {
    enum : int32_t {
        first = PQNetStatusRange::HTTPStatusMin,
        Continue = first + 100,
        SwitchingProtocols,
        Processing,
        OK = first + 200,
        Created,
        Accepted,
        NonAuthoritativeInformation,
        NoContent,
        ResetContent,
        PartialContent,
        MultiStatus,
        MultipleChoices = first + 300,
        MovedPermanently,
        Found,
        SeeOther,
        NotModified,
        UseProxy,
        TemporaryRedirect = first + 307,
        BadRequest = first + 400,
        AuthorizationRequired,
        PaymentRequired,
        Forbidden,
        NotFound,
        MethodNotAllowed,
        NotAcceptable,
        ProxyAuthenticationRequired,
        RequestTimeout,
        Conflict,
        Gone,
        LengthRequired,
        PreconditionFailed,
        RequestEntityTooLarge,
        RequestURITooLarge,
        UnsupportedMediaType,
        RequestedRangeNotSatisfiable,
        ExpectationFailed,
        UnprocessableEntity = first + 422,
        Locked,
        FailedDependency,
        UpgradeRequired = first + 426,
        InternalServerError = first + 500,
        MethodNotImplemented,
        BadGateway,
        ServiceTemporarilyUnavailable,
        GatewayTimeout,
        HTTPVersionNotSupported,
        VariantAlsoNegotiates,
        InsufficientStorage,
        NotExtende = first + 510
    };
};

} // namespace Zephrun
