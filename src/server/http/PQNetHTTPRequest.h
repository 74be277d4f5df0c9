#pragma once

#include "core/Platform.h"
#include "server/http/PQNetHTTPExchange.h"

#include <span>

namespace Zephrun {

class PQNetSimpleWWW;

// An HTTP request to the game server. It is sent once, by a worker thread, and the game polls it:
//
//     PQNetHTTPRequest request = PQNetHTTPRequest::CreateGetRequest(address);
//     const RoutineHandle wait = request.Wait();
//     co_await wait;
//     if (request.Exception()) ...
//
// A failed connection is tried again, up to six times, so a request may reach the server more than once.
// Destroying the request cancels it.
class PQNetHTTPRequest {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;
    using ResponseHandler = std::function<void(PQNetHTTPResponse& response)>;
    using RequestHandler = std::function<void(PQNetHTTPRequest& request)>;

    // Throws an InvalidArgumentError for an address that is not http or https.
    PQNetHTTPRequest(std::string_view method, std::string_view address, std::optional<std::string> body = {});
    static PQNetHTTPRequest CreateGetRequest(std::string_view address, const Headers& headers = {});
    static PQNetHTTPRequest CreatePostRequest(std::string_view address, std::string body,
                                              const Headers& headers = {});
    PQNetHTTPRequest(PQNetHTTPRequest&&) = default;
    PQNetHTTPRequest& operator=(PQNetHTTPRequest&&) = delete;
    ~PQNetHTTPRequest();

    // --- The message, before it is sent ---

    void SetText(std::string body) { m_exchange->bytes = std::move(body); }
    void SetUseCache(bool useCache) { m_exchange->useCache = useCache; } // sends and stores ETags
    // One more than the number of times that the request may be sent, for redirects and failures together.
    void SetMaximumRedirects(int32_t maximum) { m_exchange->maximumRedirects = maximum; }
    // Ends the exchange at the first redirect. The callback runs on a worker thread.
    void SetOnRedirect(std::function<void(const std::string& address)> callback);
    void AddHeader(std::string_view name, std::string value) {
        m_exchange->headers.Add(name, std::move(value));
    }
    void SetHeader(std::string_view name, std::string value) {
        m_exchange->headers.Set(name, std::move(value));
    }
    std::string GetHeader(std::string_view name) { return m_exchange->headers.Get(name); }
    const std::vector<std::string>& GetHeaders(std::string_view name) {
        return m_exchange->headers.GetAll(name);
    }
    bool HasHeader(std::string_view name) { return m_exchange->headers.Contains(name); }
    void PopHeader(std::string_view name) { m_exchange->headers.Pop(name); }
    // The MD5 hash as upper-case hexadecimal digits.
    static std::string CalculateHash(std::string_view text);

    bool acceptGzip = true;
    float timeout = 15; // in seconds of game time; 0 for none

    // --- The exchange ---

    // Throws an InvalidOperationError the second time.
    void Send();
    // Sends the request if necessary. The routine ends when the exchange is over.
    RoutineHandle Wait();

    bool IsDone() const { return m_sent && m_exchange->IsDone(); }
    PQNetHTTPRequestState State() const { return m_exchange->state; }
    float Progress() const { return IsDone() && !Response() ? 0 : m_exchange->progress.load(); }
    // Valid once the exchange is over. At most one of the two is set.
    const std::optional<std::string>& Exception() const { return m_exchange->exception; }
    PQNetHTTPResponse* Response() const { return m_exchange->response.get(); }
    // The connection that the server keeps open after the status 101.
    const std::shared_ptr<ActiveConnection>& UpgradedConnection() const {
        return m_exchange->upgradedConnection;
    }

private:
    std::shared_ptr<PQNetHTTPExchange> m_exchange;
    bool m_sent = false;
};

} // namespace Zephrun
