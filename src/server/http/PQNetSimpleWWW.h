#pragma once

#include "server/http/PQNetHTTPRequest.h"

namespace Zephrun {

// Runs the routines that wait for HTTP requests, and callbacks when the game quits. It creates its own
// persistent object on first use.
class PQNetSimpleWWW : public Component {
    REFLECTED
public:
    static PQNetSimpleWWW& Instance();

    // These send the request. The first logs an error instead of calling its handler if there is no response.
    void Send(PQNetHTTPRequest request, PQNetHTTPRequest::ResponseHandler handler);
    void Send(PQNetHTTPRequest request, PQNetHTTPRequest::RequestHandler handler);

    void OnQuit(std::function<void()> callback) { onQuit.push_back(std::move(callback)); }

private:
    friend class PQNetHTTPRequest;

    void StartTimeout(std::shared_ptr<PQNetHTTPExchange> exchange, float seconds);
    RoutineHandle WaitFor(std::shared_ptr<PQNetHTTPExchange> exchange);
    void RunQuitCallbacks();

    std::vector<std::function<void()>> onQuit;
};

} // namespace Zephrun
