#pragma once

#include "server/codec/PQNetObjectMap.h"
#include "server/http/PQNetHTTPRequest.h"
#include "server/http/PQNetHTTPStatus.h"

namespace Zephrun {

// One call to the game server. ServerOperations.h lists the calls.
struct ServerCall {
    // `response` is the decoded body. It is null unless the server's status could be read.
    using Callback = std::function<void(int32_t status, const PQNetObjectMap* response)>;

    // Sends the request and calls the callback once.
    static Routine Run(ServerCall call, Callback callback);

    // Returns 0 if the request has received a response that can be read, or the status that tells why not.
    static int32_t CheckExchange(const PQNetHTTPRequest& request, std::string_view operation);
    // Decodes the body and returns its status. `response` stays empty if there is none.
    static int32_t ReadBody(const std::optional<std::string>& json, std::optional<PQNetObjectMap>& response);

    std::string_view Operation;            // the operation's class, for the developers' log
    std::string Path;                      // without the server's address
    std::optional<PQNetObjectMap> Request; // set for a POST
    bool NeedsToken = true;                // fails without sending if nobody is logged in
    std::string_view RecordedAs;           // see WQNet::RecordJSON()
};

} // namespace Zephrun
