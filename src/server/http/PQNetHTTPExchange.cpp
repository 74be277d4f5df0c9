/*
 * Carries out one HTTP exchange on a worker thread and repeats it after a redirect or a failure.
 * Run() drives the passes and holds the latest outcome in a local variable until End() publishes
 * it. RunPass() opens a new connection through GetClient() for each pass, and FollowRedirect()
 * changes the address and headers that the next pass sends. Abort() may end the exchange from
 * another thread meanwhile, so both ways out meet in End(), where the first caller wins.
 */
#include "server/http/PQNetHTTPExchange.h"

#include "platform/crypto/Base64.h"
#include "platform/net/TlsStream.h"

#include <unordered_map>

namespace Zephrun {

using namespace platform;

namespace {

// The last ETag of each address. Shared by all workers.
class ETags {
public:
    static std::string Find(const std::string& address) {
        const std::lock_guard lock(s_mutex);
        const auto found = s_tags.find(address);
        return found == s_tags.end() ? std::string() : found->second;
    }
    static void Store(const std::string& address, std::string tag) {
        const std::lock_guard lock(s_mutex);
        s_tags.insert_or_assign(address, std::move(tag));
    }

private:
    static inline std::mutex s_mutex;
    static inline std::unordered_map<std::string, std::string> s_tags;
};

} // namespace

void PQNetHTTPExchange::Run() {
    Outcome outcome;
    // With the default maximum of 8, `pass` runs from 1 to 7, so the message goes out at most
    // seven times. IsDone() stops the repeats after a timeout or a cancellation.
    for (int32_t pass = 1; pass < maximumRedirects && !IsDone(); ++pass) {
        bool needsAnotherPass = true;
        try {
            needsAnotherPass = RunPass(outcome);
        } catch (const std::exception& error) {
            // `needsAnotherPass` is still true here, so a failure leads to another pass, whose
            // outcome replaces this error.
            outcome = {nullptr, error.what(), nullptr};
        }
        if (!needsAnotherPass) break;
    }
    // Must come before End(), which moves the outcome away and hands the response to the game;
    // even looking up a header can change the header list.
    if (useCache && outcome.Response && outcome.Response->cacheable)
        ETags::Store(uri.ToText(), outcome.Response->GetHeader("Etag"));
    End(PQNetHTTPRequestState::Done, std::move(outcome));
}

bool PQNetHTTPExchange::RunPass(Outcome& outcome) {
    if (useCache) {
        if (std::string tag = ETags::Find(uri.ToText()); !tag.empty())
            headers.Set("If-None-Match", std::move(tag));
    }
    headers.Set("Host", uri.HostAndPort());
    const std::shared_ptr<ActiveConnection> connection = GetClient();
    auto response = std::make_shared<PQNetHTTPResponse>();
    try {
        connection->Stream().Write(WriteMessage());
        PQNetHTTPRequestState waiting = PQNetHTTPRequestState::Waiting;
        // Only Waiting becomes Reading, so a Timeout or Done that Abort() has set in the meantime
        // stays.
        state.compare_exchange_strong(waiting, PQNetHTTPRequestState::Reading);
        response->ReadFromStream(connection->Stream(), progress);
    } catch (const NetworkError& error) {
        throw NetworkError(std::string("Server closed the connection:") + error.what());
    }

    const int32_t status = response->status;
    const bool isRedirect = status == 301 || status == 302 || status == 307;
    const bool goesOn = isRedirect && FollowRedirect(*response);
    outcome = {response, {}, status == 101 ? connection : nullptr};
    return goesOn;
}

bool PQNetHTTPExchange::FollowRedirect(PQNetHTTPResponse& redirect) {
    const std::optional<WebAddress> target = WebAddress::Parse(redirect.GetHeader("Location"));
    if (!target) throw PQNetHTTPException("The server redirects to no valid address");
    // The profile and the session's token must not travel in the clear.
    if (uri.IsSecure() && !target->IsSecure())
        throw PQNetHTTPException("The server redirects from https to http");
    // Compares with the old address, so it must precede the assignment below. A move from port 443
    // to 8443 of the same host also drops the header, and later passes do not get it back.
    if (target->Host != uri.Host || target->Port != uri.Port) headers.Pop("Authorization");
    uri = *target;
    if (!OnRedirect) return true;
    OnRedirect(uri.ToText());
    return false;
}

std::shared_ptr<ActiveConnection> PQNetHTTPExchange::GetClient() {
    auto connection = std::make_shared<ActiveConnection>();
    connection->host = uri.Host;
    connection->port = uri.Port;
    connection->client = std::make_shared<TcpConnection>();
    {
        // Checking for the end and publishing the connection under one lock leaves no gap: End()
        // either finds the connection and closes it, or came first and this pass stops. Connecting
        // happens after the lock is released, so Abort() need not wait for it.
        const std::lock_guard lock(m_mutex);
        if (m_isDone) throw NetworkError("The request has ended");
        m_connection = connection->client;
    }
    connection->client->Connect(uri.Host, uri.Port);
    if (uri.IsSecure())
        connection->stream = std::make_unique<TlsStream>(*connection->client, uri.Host, AuthorityFiles);
    return connection;
}

std::string PQNetHTTPExchange::WriteMessage() const {
    // A redirect must not take the address's own user to another server, so it does not enter `headers`.
    PQNetHTTPHeaders sent = headers;
    if (!uri.User.empty() && !sent.Contains("Authorization"))
        sent.Set("Authorization", "Basic " + ToBase64(uri.User));
    // The length comes from the body alone, whatever the caller has set; an empty body sends no
    // such header.
    sent.Pop("Content-Length");
    if (bytes && !bytes->empty()) sent.Set("Content-Length", std::to_string(bytes->size()));

    std::string message;
    for (const char letter : method)
        message.push_back(letter >= 'a' && letter <= 'z' ? letter - ('a' - 'A') : letter);
    message.append(" ").append(uri.PathAndQuery).append(" ").append(protocol).append(EOL);
    sent.Write(message);
    message.append(EOL);
    if (bytes) message.append(*bytes);
    return message;
}

void PQNetHTTPExchange::Abort(PQNetHTTPRequestState newState, const std::string& error) {
    End(newState, {nullptr, error, nullptr});
}

void PQNetHTTPExchange::End(PQNetHTTPRequestState newState, Outcome outcome) {
    const std::lock_guard lock(m_mutex);
    if (m_isDone) return;
    state = newState;
    response = std::move(outcome.Response);
    exception = std::move(outcome.Exception);
    upgradedConnection = std::move(outcome.Upgraded);
    const std::shared_ptr<TcpConnection> connection = m_connection.lock();
    if (connection && !upgradedConnection) connection->Close();
    // Comes last: the release pairs with the acquire in IsDone(), so a thread that sees true also
    // sees the plain fields written above.
    m_isDone.store(true, std::memory_order_release);
}

} // namespace Zephrun
