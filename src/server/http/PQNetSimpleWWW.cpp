/*
 * Runs the game's side of HTTP requests as routines on one persistent component, created at first
 * use. Send() starts a routine that owns the request, polls it frame by frame and then calls the
 * handler, while StartTimeout() and WaitFor() serve requests that the caller keeps. When the
 * application quits, the component runs the callbacks collected in `onQuit`.
 */
#include "server/http/PQNetSimpleWWW.h"

#include "core/log/PQOutput.h"
#include "platform/objects/Scene.h"
#include "publisher/plugin/PQPluginController.h"

namespace Zephrun {

DESCRIBE(PQNetSimpleWWW, Component)

namespace {

// Waits at least until the next frame, so that no answer arrives before its sender is ready for it.
Routine Poll(std::shared_ptr<PQNetHTTPExchange> exchange) {
    do {
        co_await NextFrame();
    } while (!exchange->IsDone());
}

// Holds the exchange weakly, so a pending timeout does not keep a finished one in memory. If the
// exchange is over but still alive, Abort() has no effect.
Routine LimitTime(std::weak_ptr<PQNetHTTPExchange> exchange, float seconds) {
    co_await Seconds(seconds);
    if (const std::shared_ptr<PQNetHTTPExchange> late = exchange.lock())
        late->Abort(PQNetHTTPRequestState::Timeout, "Web request timed out");
}

// Owns the request until the handler returns, because its destructor would cancel the exchange.
// The handler must not keep the reference that it gets.
Routine SendAndHandle(PQNetHTTPRequest request, PQNetHTTPRequest::RequestHandler handler) {
    request.Send();
    do {
        co_await EndOfFrame();
    } while (!request.IsDone());
    handler(request);
}

} // namespace

PQNetSimpleWWW& PQNetSimpleWWW::Instance() {
    Ref<PQNetSimpleWWW>& instance = Engine::State<Ref<PQNetSimpleWWW>>();
    if (!instance) {
        Object& host = Object::Make("PQNetSimpleWWW");
        Scenes::MakePersistent(host);
        instance = &host.Add<PQNetSimpleWWW>();
        PQPluginController::OnGameApplicationQuit() += {instance.Get(), &PQNetSimpleWWW::RunQuitCallbacks};
    }
    return *instance;
}

void PQNetSimpleWWW::Send(PQNetHTTPRequest request, PQNetHTTPRequest::ResponseHandler handler) {
    Send(std::move(request), [handler = std::move(handler)](PQNetHTTPRequest& sent) {
        // Errors are logged and never reach the handler. A response with an HTTP status such as
        // 404 is no error here, so the handler has to check the status.
        if (sent.Exception())
            PQOutput::LogError(*sent.Exception());
        else if (sent.Response())
            handler(*sent.Response());
    });
}

void PQNetSimpleWWW::Send(PQNetHTTPRequest request, PQNetHTTPRequest::RequestHandler handler) {
    StartRoutine(SendAndHandle(std::move(request), std::move(handler)));
}

void PQNetSimpleWWW::StartTimeout(std::shared_ptr<PQNetHTTPExchange> exchange, float seconds) {
    StartRoutine(LimitTime(std::move(exchange), seconds));
}

RoutineHandle PQNetSimpleWWW::WaitFor(std::shared_ptr<PQNetHTTPExchange> exchange) {
    return StartRoutine(Poll(std::move(exchange)));
}

void PQNetSimpleWWW::RunQuitCallbacks() {
    PQPluginController::OnGameApplicationQuit() -= {this, &PQNetSimpleWWW::RunQuitCallbacks};
    // Empties the list before the first call, so a callback that adds another one does not disturb
    // the loop.
    for (const std::function<void()>& callback : std::exchange(onQuit, {})) {
        try {
            callback();
        } catch (const std::exception& error) {
            PQOutput::LogError(error.what());
        }
    }
}

} // namespace Zephrun
