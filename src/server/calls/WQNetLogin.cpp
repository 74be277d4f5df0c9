/*
 * Logs the player in with two exchanges. A GET to First.pq returns a challenge, and a POST to
 * Login.pq carries the answer to it. The coroutine `send` drives both, while the helpers turn each
 * finished request into a status and, on success, a record. A login that succeeds stores the token
 * and player id in WQNet before the callback runs. Each way out of `send` reports to the callback
 * once.
 */
#include "platform/text/Format.h"
#include "platform/text/PercentEncoding.h"
#include "server/calls/LoginHandshake.h"
#include "server/calls/ServerCall.h"
#include "server/calls/ServerOperations.h"
#include "server/calls/WQNet.h"
#include "server/codec/PQNetCrypto.h"
#include "server/codec/PQNetJSONSerializer.h"

#include <random>

namespace Zephrun {
namespace {

constexpr std::string_view operation = "WQNetLogin";
constexpr float loginTimeout = 5; // in seconds

// Reads a response record. Returns its status, or 0 and the record.
template <class Response>
int32_t Read(const std::optional<std::string>& json, std::optional<Response>& response) {
    std::optional<PQNetObjectMap> map;
    if (const int32_t status = ServerCall::ReadBody(json, map); status != 0) return status;
    response = Response::fromObject(*map);
    return response ? 0 : PQNetInterfaceStatus::DeserialiseError;
}

// The challenge is plain JSON, and its request has none of the game's headers.
int32_t ReadChallenge(const PQNetHTTPRequest& request, std::optional<FirstResponse>& response) {
    if (const int32_t status = ServerCall::CheckExchange(request, operation); status != 0) return status;
    try {
        const std::string& json = request.Response()->Text();
        WQNet::LogJSON("WQNetLogin : response : first", json);
        // `Text` can throw, which becomes JSONError. A text without a member that FirstResponse
        // requires gives DeserialiseError instead.
        return Read<FirstResponse>(json, response);
    } catch (const PQNetHTTPException&) {
        return PQNetInterfaceStatus::JSONError;
    }
}

int32_t ReadLogin(const PQNetHTTPRequest& request, std::optional<LoginResponse>& response) {
    if (const int32_t status = ServerCall::CheckExchange(request, operation); status != 0) return status;
    // Unlike the challenge, this body is encrypted. If it cannot be decoded, `json` is empty and
    // ReadBody picks the status.
    const std::optional<std::string> json = PQNetCrypto::Decode(*request.Response());
    if (json) WQNet::LogJSON("WQNetLogin : response", *json);
    return Read<LoginResponse>(json, response);
}

std::optional<PQNetHTTPRequest> CreateLoginRequest(const LoginRequest& request) {
    const std::string url = WQNet::BaseURL() + "Login.pq";
    const std::string json = PQNetJSONSerializer::Encode(request.toObject());
    WQNet::LogJSON("WQNetLogin : request:", url + json);
    try {
        return WQNet::CreatePostRequest(url, json);
    } catch (const InvalidArgumentError&) { // the server's last token cannot be sent
        return {};
    }
}

} // namespace

// The request is taken by value because the coroutine still needs it after its waits, and changes
// its `m_hshake`.
Routine WQNetLogin::send(LoginRequest request, LoginCallback callback) {
    const std::string urlWithoutId =
        Format("{0}First.pq?version={1}&deviceId=", WQNet::BaseURL(), request.m_version);
    // The device id is masked in the log, so the address is logged before the id is appended.
    WQNet::LogJSON("WQNetLogin : request : first", urlWithoutId + "***");
    std::optional<PQNetHTTPRequest> exchange;
    try {
        exchange.emplace(
            PQNetHTTPRequest::CreateGetRequest(urlWithoutId + PercentEncode(request.m_deviceId)));
    } catch (const InvalidArgumentError&) { // there is no server
    }
    if (!exchange) {
        callback(PQNetInterfaceStatus::HTTPError, nullptr);
        co_return;
    }
    const RoutineHandle challengeWait = exchange->Wait();
    co_await challengeWait;
    std::optional<FirstResponse> challenge;
    if (const int32_t status = ReadChallenge(*exchange, challenge); status != 0) {
        callback(status, nullptr);
        co_return;
    }

    // Not from the game's random numbers, which decide the road.
    const auto random = static_cast<int32_t>(std::random_device()() % (LoginHandshake::MaxRandom + 1));
    // The remainder by `MaxRandom + 1` keeps `random` between 0 and MaxRandom inclusive. The
    // answer must be in place before CreateLoginRequest, which serialises the whole request.
    request.m_hshake = LoginHandshake::ComputeAnswer(challenge->m_hshake, random);
    std::optional<PQNetHTTPRequest> login = CreateLoginRequest(request);
    if (!login) {
        callback(PQNetInterfaceStatus::SerialiseError, nullptr);
        co_return;
    }
    // Applies to the second exchange only; the first keeps the request's default.
    login->timeout = loginTimeout;
    const RoutineHandle loginWait = login->Wait();
    co_await loginWait;
    std::optional<LoginResponse> response;
    const int32_t status = ReadLogin(*login, response);
    if (status == 0) {
        WQNet::SetAuthenticationToken(response->m_authenticationToken);
        WQNet::SetLocalPlayerId(response->m_playerId);
    }
    // `response` lives in this coroutine, so the callback must copy what it wants to keep. After
    // any failure it is empty and the callback gets null.
    callback(status, response ? &*response : nullptr);
}

} // namespace Zephrun
