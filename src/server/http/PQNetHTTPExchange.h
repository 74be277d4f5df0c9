#pragma once

#include "platform/net/TcpConnection.h"
#include "platform/net/WebAddress.h"
#include "server/http/PQNetHTTPResponse.h"

#include <functional>
#include <memory>
#include <mutex>

namespace Zephrun {

enum class PQNetHTTPRequestState : int32_t { Waiting = 0, Reading = 1, Done = 2, Timeout = 3 };

// An open connection to a server, and the stream to use: the connection itself, or TLS over it.
struct ActiveConnection {
    bool Connected() const { return client->IsConnected(); }

    std::string host;
    int32_t port = 0;
    std::shared_ptr<platform::TcpConnection> client;
    std::unique_ptr<platform::ByteStream> stream; // null without TLS

    platform::ByteStream& Stream() { return stream ? *stream : *client; }
};

// What a request shares with the worker thread that sends it. From Run() on, the message belongs to the
// worker, even after a timeout. The worker, a timeout and the end of the request race to end the exchange;
// the first decides its outcome.
class PQNetHTTPExchange {
public:
    bool IsDone() const { return m_isDone.load(std::memory_order_acquire); }

    // For the worker: sends the message, follows redirects and repeats failed passes.
    void Run();
    // For the main thread: ends the exchange with an error, unless it is done, and frees the worker.
    void Abort(PQNetHTTPRequestState newState, const std::string& error);

    // --- The message, set before Run() ---

    std::string method = "GET";
    std::string protocol = "HTTP/1.0";
    platform::WebAddress uri; // follows redirects
    PQNetHTTPHeaders headers;
    std::optional<std::string> bytes;
    bool useCache = false;
    int32_t maximumRedirects = 8;                               // one more than the number of passes
    std::function<void(const std::string& address)> OnRedirect; // runs on the worker thread
    std::vector<std::string> AuthorityFiles;

    // --- The outcome, valid once IsDone() is true ---

    std::atomic<PQNetHTTPRequestState> state = PQNetHTTPRequestState::Waiting;
    std::atomic<float> progress = 0;
    std::shared_ptr<PQNetHTTPResponse> response;
    std::optional<std::string> exception;
    std::shared_ptr<ActiveConnection> upgradedConnection;

private:
    struct Outcome {
        std::shared_ptr<PQNetHTTPResponse> Response;
        std::optional<std::string> Exception;
        std::shared_ptr<ActiveConnection> Upgraded;
    };

    // The whole message as it is sent to the current address.
    std::string WriteMessage() const;
    // Returns whether the exchange needs another pass.
    bool RunPass(Outcome& outcome);
    // Returns whether the exchange goes on at the new address.
    bool FollowRedirect(PQNetHTTPResponse& redirect);
    std::shared_ptr<ActiveConnection> GetClient();
    void End(PQNetHTTPRequestState newState, Outcome outcome);

    std::mutex m_mutex;                                  // guards the end and the open connection
    std::weak_ptr<platform::TcpConnection> m_connection; // of the current pass
    std::atomic<bool> m_isDone = false;
};

} // namespace Zephrun
