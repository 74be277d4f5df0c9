#include "core/net/HTTPRequestBehaviour.h"

#include "core/routines/PQCoroutine.h"
#include "platform/Errors.h"
#include "platform/net/HttpRequest.h"

namespace Zephrun {

namespace {

using Status = HTTPRequestBehaviour::Status;

// A request that got no answer has the code 0.
Status DecodeStatus(int code) {
    switch (const auto status = static_cast<Status>(code)) {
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

// None when the text is no JSON object.
JSONPtr<IJsonObject> ReadObject(const std::string& text) {
    try {
        JSONPtr<IJsonObject> node = JSONSerializer::Decode(text);
        return dynamic_cast<JSONHashtable*>(node.get()) ? std::move(node) : nullptr;
    } catch (const DuplicateKeyError&) {
        return nullptr;
    }
}

Routine Await(HttpRequest request, HTTPRequestBehaviour::JSONResponseCallback callback) {
    while (!request.IsFinished()) co_await NextFrame();
    if (request.Code() != static_cast<int>(Status::Success)) {
        callback(DecodeStatus(request.Code()), nullptr);
        co_return;
    }
    const JSONPtr<IJsonObject> answer = ReadObject(request.Body());
    callback(answer ? Status::Success : Status::MalformedResponse,
             static_cast<const JSONHashtable*>(answer.get()));
}

} // namespace

void HTTPRequestBehaviour::post(std::string uri, std::string json, JSONResponseCallback callback,
                                int timeout) {
    HttpRequest request = HttpRequest::Post(std::move(uri), std::move(json));
    request.SetHeader("Accept", "application/json");
    request.SetHeader("Content-Type", "application/json");
    request.SetTimeout(timeout);
    request.Send();
    PQCoroutine::Instance().StartRoutine(Await(std::move(request), std::move(callback)));
}

} // namespace Zephrun
