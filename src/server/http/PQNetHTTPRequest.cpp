/*
 * Builds a request around a shared exchange and hands that exchange to a worker. The constructor
 * and setters fill in the message, Send() passes it on once, and Wait() gives the game a routine
 * that ends with the exchange. The worker holds its own share, so the request can be destroyed
 * early; its destructor then aborts the exchange.
 */
#include "server/http/PQNetHTTPRequest.h"

#include "platform/Errors.h"
#include "platform/net/Authorities.h"
#include "platform/net/BlockingJobs.h"
#include "platform/text/Format.h"
#include "server/http/PQNetSimpleWWW.h"

#include <openssl/evp.h>

namespace Zephrun {

PQNetHTTPRequest::PQNetHTTPRequest(std::string_view method, std::string_view address,
                                   std::optional<std::string> body)
    : m_exchange(std::make_shared<PQNetHTTPExchange>()) {
    std::optional<WebAddress> uri = WebAddress::Parse(address);
    if (!uri) throw InvalidArgumentError("The request has no valid address");
    m_exchange->method = method;
    m_exchange->uri = *std::move(uri);
    m_exchange->bytes = std::move(body);
}

PQNetHTTPRequest PQNetHTTPRequest::CreateGetRequest(std::string_view address, const Headers& headers) {
    PQNetHTTPRequest request("GET", address);
    for (const auto& [name, value] : headers) request.SetHeader(name, value);
    return request;
}

PQNetHTTPRequest PQNetHTTPRequest::CreatePostRequest(std::string_view address, std::string body,
                                                     const Headers& headers) {
    PQNetHTTPRequest request("POST", address, std::move(body));
    for (const auto& [name, value] : headers) request.SetHeader(name, value);
    return request;
}

PQNetHTTPRequest::~PQNetHTTPRequest() {
    // Moving a request leaves `m_sent` as it was but empties `m_exchange`, so both need a check.
    // After a finished exchange, Abort() changes nothing.
    if (m_sent && m_exchange) m_exchange->Abort(PQNetHTTPRequestState::Done, "The request was cancelled");
}

void PQNetHTTPRequest::SetOnRedirect(std::function<void(const std::string& address)> callback) {
    m_exchange->OnRedirect = std::move(callback);
}

std::string PQNetHTTPRequest::CalculateHash(std::string_view text) {
    // The buffer fits the largest digest of the library; MD5 fills 16 bytes of it, and `size`
    // tells the loop so.
    std::array<unsigned char, EVP_MAX_MD_SIZE> hash;
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), hash.data(), &size, EVP_md5(), nullptr);
    std::string digits;
    for (unsigned int i = 0; i < size; ++i) digits += ToText(static_cast<int32_t>(hash[i]), "X2");
    return digits;
}

void PQNetHTTPRequest::Send() {
    // Sets the flag before anything else, so a second call throws without touching a message that
    // the worker may be reading.
    if (std::exchange(m_sent, true)) throw InvalidOperationError("PQNetHTTPRequest has already completed.");
    if (acceptGzip) SetHeader("Accept-Encoding", "gzip");
    m_exchange->AuthorityFiles = Authorities::Files();
    // The clock starts before the job is handed over, so time spent waiting for a worker counts
    // too. The message must be complete by the time the job is handed over.
    if (timeout > 0) PQNetSimpleWWW::Instance().StartTimeout(m_exchange, timeout);
    BlockingJobs::Get().Run(
        [exchange = m_exchange] { exchange->Run(); },
        [exchange = m_exchange] { exchange->Abort(PQNetHTTPRequestState::Done, "The game has ended"); });
}

RoutineHandle PQNetHTTPRequest::Wait() {
    // A request that is already sent can still be waited for, without the error that a second
    // Send() throws.
    if (!m_sent) Send();
    return PQNetSimpleWWW::Instance().WaitFor(m_exchange);
}

} // namespace Zephrun
