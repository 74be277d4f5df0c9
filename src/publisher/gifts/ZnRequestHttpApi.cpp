/*
 * Sends a JSON body by POST and reports the outcome through a callback, as a routine that checks
 * once a frame whether the request has finished. Only a request that ends without an HTTP status
 * is repeated; an answer with any status ends the work. The caller hears of each failed attempt,
 * so one request can call back several times.
 */
#include "publisher/gifts/ZnRequestHttpApi.h"

#include "core/log/PQOutput.h"
#include "platform/json/JsonTree.h"
#include "platform/net/HttpRequest.h"

namespace Zephrun {

DESCRIBE(ZnRequestHttpApi, Component)

namespace {

// Attempts count from 0, so 0, 1 and 2 make three requests.
constexpr int lastAttempt = 2;
constexpr int requestTimeout = 10; // seconds
constexpr float secondsToNextAttempt = 3;

// An exception from the callback must not leave the routine, or the attempts that remain would be
// lost.
void CallGuarded(const ZnRequestHttpApi::Callback& callback, bool isSuccess, const std::string& answer) {
    try {
        callback(isSuccess, answer);
    } catch (const std::exception& error) {
        PQOutput::LogError(error.what());
    }
}

bool IsAccepted(const std::string& answer) {
    const std::optional<JsonTree> json = JsonTree::Parse(answer);
    if (!json || json->GetKind() != JsonTree::Kind::Object) return false;
    // An answer without a code counts as accepted. A code that is not a number does not, because
    // an empty optional never equals 0.
    return !json->Find("code") || ParseNumber<int32_t>(json->Text("code")) == 0;
}

} // namespace

void ZnRequestHttpApi::RequestHttpPost(Callback callback, const std::string& url, const std::string& body) {
    StartRoutine(IERequestHttpPost(std::move(callback), url, body, 0));
}

// The body holds the player's account and the code, so it is not logged.
Routine ZnRequestHttpApi::IERequestHttpPost(Callback callback, std::string url, std::string body,
                                            int attempt) {
    PQOutput::Log(Format("请求链接{0} ({1})", url, attempt + 1));
    HttpRequest request = HttpRequest::Post(url, body);
    request.SetHeader("Content-Type", "application/json");
    request.SetTimeout(requestTimeout);
    request.Send();
    while (!request.IsFinished()) co_await NextFrame();

    if (request.StatusCode() == 0) {
        PQOutput::LogWarning(Format("==请检查网络{0}", request.Error()));
        CallGuarded(callback, false, "");
        if (attempt == lastAttempt) co_return;
        co_await Seconds(secondsToNextAttempt);
        // The callback and texts are moved only here, after their last use in this attempt.
        StartRoutine(IERequestHttpPost(std::move(callback), std::move(url), std::move(body), attempt + 1));
    } else if (request.StatusCode() != 200) {
        PQOutput::LogWarning(Format("返回失败{0}", request.Body()));
        CallGuarded(callback, false, "");
    } else {
        PQOutput::Log(Format("返回成功{0}", request.Body()));
        CallGuarded(callback, IsAccepted(request.Body()), request.Body());
    }
}

} // namespace Zephrun
