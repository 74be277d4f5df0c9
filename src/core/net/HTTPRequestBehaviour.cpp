/*
 * Sends GET and POST requests and hands each response to its callback in the format that the
 * callback's signature asks for. Both entry points build a request and pass it to SendRequest,
 * which starts it and leaves a coroutine to poll for completion. Await then records the URI and
 * lets std::visit pick the HandleResponse overload, which turns the status code and body into the
 * callback's arguments.
 */
#include "core/net/HTTPRequestBehaviour.h"

#include "core/log/PQOutput.h"
#include "core/routines/PQCoroutine.h"
#include "platform/Errors.h"
#include "platform/net/HttpRequest.h"
#include "platform/text/PercentEncoding.h"

namespace Zephrun {

namespace {

using Status = HTTPRequestBehaviour::Status;

// One string serves all requests, so with two in flight it names whichever finished last.
std::string s_lastUri;

// A request that received no response has the code 0, which is Timeout.
Status DecodeStatus(int code) {
    // Only the listed codes pass through: 404 stays NotFound, while 503 becomes UnknownError.
    switch (const auto status = static_cast<Status>(code)) {
    case Status::Success:
    case Status::Timeout:
    case Status::Unauthorized:
    case Status::Forbidden:
    case Status::NotFound:
    case Status::LoginTimeOut:
    case Status::ServerError:
        return status;
    default:
        return Status::UnknownError;
    }
}

// Returns null if the text is not valid JSON. Logs the reason but not the body, which may contain secrets.
JSONPtr<IJsonObject> ReadTree(const std::string& text) {
    JSONPtr<IJsonObject> tree;
    std::string problem;
    try {
        tree = JSONSerializer::Decode(text, problem);
    } catch (const DuplicateKeyError& error) {
        // Decode can report a problem through the string or by throwing; both lead to the same log
        // line.
        problem = error.what();
    }
    if (!problem.empty()) PQOutput::LogError("The server's response is not valid JSON: " + problem);
    return tree;
}

void HandleResponse(const HttpRequest& answer, const HTTPRequestBehaviour::BinaryResponseCallback& callback) {
    const Status status = DecodeStatus(answer.StatusCode());
    // A 200 without a body becomes MalformedResponse; an empty body with another code keeps that
    // code's status.
    const bool isEmpty = status == Status::Success && answer.Body().empty();
    callback(isEmpty ? Status::MalformedResponse : status, std::as_bytes(std::span(answer.Body())));
}

void HandleResponse(const HttpRequest& answer, const HTTPRequestBehaviour::StringResponseCallback& callback) {
    const Status status = DecodeStatus(answer.StatusCode());
    callback(status, status == Status::Success ? &answer.Body() : nullptr);
}

// A string callback fits this template too, with Node as std::string, but the non-template
// overload above is preferred.
template <class Node>
void HandleResponse(const HttpRequest& answer, const std::function<void(Status, const Node*)>& callback) {
    const Status status = DecodeStatus(answer.StatusCode());
    if (status != Status::Success) return callback(status, nullptr);
    const JSONPtr<IJsonObject> tree = ReadTree(answer.Body());
    // The cast gives null for a missing tree and for the wrong kind of node, such as an array
    // where an object is expected; both become MalformedResponse.
    const auto* node = dynamic_cast<const Node*>(tree.get());
    callback(node ? status : Status::MalformedResponse, node);
}

// Accept headers, indexed by the alternative of ResponseCallback. A GET sends the header only for JSON.
constexpr std::string_view json = "application/json";
// The entries must keep the order of the variant's alternatives.
constexpr std::string_view acceptedTypes[] = {"application/octet-stream, */*", "text/*, */*", json, json};

// The parameters are taken by value so that the coroutine's frame owns them while it waits;
// references could outlive the caller's objects.
Routine Await(std::string uri, HttpRequest request, HTTPRequestBehaviour::ResponseCallback callback) {
    while (!request.IsFinished()) co_await NextFrame();
    s_lastUri = std::move(uri);
    std::visit([&](const auto& form) { HandleResponse(request, form); }, callback);
}

void SendRequest(std::string uri, HttpRequest request, const std::string& accessToken,
                 HTTPRequestBehaviour::ResponseCallback callback) {
    if (!accessToken.empty()) request.SetHeader("Authorization", accessToken);
    request.Send();
    PQCoroutine::Instance().StartRoutine(Await(std::move(uri), std::move(request), std::move(callback)));
}

} // namespace

// The explicit length keeps zero bytes in the content.
HTTPRequestBehaviour::Body::Body(std::span<const std::byte> bytes)
    : Type("application/octet-stream"), Content(reinterpret_cast<const char*>(bytes.data()), bytes.size()) {}

HTTPRequestBehaviour::Body::Body(const std::map<std::string, std::string>& form)
    : Type("application/x-www-form-urlencoded") {
    for (const auto& [key, value] : form) {
        // The map iterates in key order, so b=2 and a=1 give "a=1&b=2".
        if (!Content.empty()) Content.push_back('&');
        Content.append(PercentEncode(key)).append("=").append(PercentEncode(value));
    }
}

void HTTPRequestBehaviour::get(std::string uri, ResponseCallback callback, std::string accessToken) {
    HttpRequest request = HttpRequest::Get(uri);
    if (acceptedTypes[callback.index()] == json) request.SetHeader("Accept", std::string(json));
    SendRequest(std::move(uri), std::move(request), accessToken, std::move(callback));
}

void HTTPRequestBehaviour::post(std::string uri, Body body, ResponseCallback callback, int timeout,
                                std::string accessToken) {
    HttpRequest request = HttpRequest::Post(uri, std::move(body.Content));
    request.SetHeader("Accept", std::string(acceptedTypes[callback.index()]));
    request.SetHeader("Content-Type", std::move(body.Type));
    request.SetTimeout(timeout);
    SendRequest(std::move(uri), std::move(request), accessToken, std::move(callback));
}

const std::string& HTTPRequestBehaviour::LastUri() { return s_lastUri; }

} // namespace Zephrun
