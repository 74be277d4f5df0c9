/*
 * Carries one server call from its description to its callback. Run builds the request, waits for
 * the exchange, checks the transport and then decodes the body, and the first step that fails
 * decides the status. The callback therefore receives transport errors and the server's own
 * statuses through the same number.
 */
#include "server/calls/ServerCall.h"

#include "platform/text/Format.h"
#include "server/calls/WQNet.h"
#include "server/codec/PQNetCrypto.h"
#include "server/codec/PQNetJSONSerializer.h"

namespace Zephrun {
namespace {

void Log(std::string_view operation, std::string_view event, std::string_view text) {
    WQNet::LogJSON(Format("{0} : {1}", operation, event), text);
}

std::optional<PQNetHTTPRequest> CreateRequest(const ServerCall& call) {
    const std::string url = WQNet::BaseURL() + call.Path;
    if (!call.Request) return WQNet::CreateGetRequest(url);
    const std::string json = PQNetJSONSerializer::Encode(*call.Request);
    Log(call.Operation, "request", json);
    if (!call.RecordedAs.empty()) WQNet::RecordJSON(call.RecordedAs, json);
    return WQNet::CreatePostRequest(url, json);
}

} // namespace

// The parameters are taken by value because the coroutine still uses them after the wait.
// Operation and RecordedAs are views, so their text must outlive the routine.
Routine ServerCall::Run(ServerCall call, Callback callback) {
    if (call.NeedsToken && !WQNet::IsLoggedIn()) {
        callback(PQNetInterfaceStatus::NotAuthorised, nullptr);
        co_return;
    }
    std::optional<PQNetHTTPRequest> request;
    // Stays the result if CreateRequest returns nothing, which happens when the body cannot be
    // encoded.
    int32_t status = PQNetInterfaceStatus::SerialiseError;
    try {
        if (std::optional<PQNetHTTPRequest> created = CreateRequest(call))
            request.emplace(*std::move(created));
    } catch (const InvalidArgumentError&) { // no valid address
        status = PQNetInterfaceStatus::HTTPError;
    }
    if (!request) {
        callback(status, nullptr);
        co_return;
    }
    const RoutineHandle wait = request->Wait();
    co_await wait;

    std::optional<PQNetObjectMap> response;
    status = CheckExchange(*request, call.Operation);
    if (status == 0) {
        const std::optional<std::string> json = PQNetCrypto::Decode(*request->Response());
        if (json) Log(call.Operation, "response", *json);
        status = ReadBody(json, response);
    }
    // The pointer leads to a local of this coroutine, so a callback must copy what it wants to
    // keep. A nonzero server status still comes with its body.
    callback(status, response ? &*response : nullptr);
}

int32_t ServerCall::CheckExchange(const PQNetHTTPRequest& request, std::string_view operation) {
    if (request.Exception()) {
        if (operation != "WQNetKeepAlive") Log(operation, "Exception", *request.Exception());
        return PQNetInterfaceStatus::HTTPError;
    }
    if (!request.Response()) return PQNetInterfaceStatus::EmptyResponse;
    const int32_t code = request.Response()->status;
    // The offset keeps the HTTP code recognisable: 404 is returned as HTTPStatusMin + 404.
    return code == 200 ? 0 : PQNetStatusRange::HTTPStatusMin + code;
}

int32_t ServerCall::ReadBody(const std::optional<std::string>& json,
                             std::optional<PQNetObjectMap>& response) {
    // A body that could not be decoded to text ends as JSONError, like malformed JSON.
    std::optional<PQNetObjectMap> map = json ? PQNetJSONSerializer::Decode(*json) : std::nullopt;
    if (!map) return PQNetInterfaceStatus::JSONError;
    int32_t status = 0;
    if (!map->deserialize("status", status)) return PQNetInterfaceStatus::MissingStatus;
    // Moved out after the status was read, so a body without one leaves the response empty.
    response = std::move(map);
    return status;
}

} // namespace Zephrun
