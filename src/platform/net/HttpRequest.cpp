/*
 * Prepares a transfer and hands it to the worker thread, which shares its ownership. Options come
 * first, then Send, and results are read once IsFinished is true, since only the two flags are
 * atomic. Destroying the request just raises a flag; the worker's pointer keeps the transfer alive
 * until it is dropped.
 */
#include "platform/net/HttpRequest.h"

#include "platform/Errors.h"
#include "platform/net/Authorities.h"
#include "platform/net/HttpTransfer.h"
#include "platform/net/HttpWorker.h"

namespace platform {

HttpRequest::HttpRequest(std::string address) : m_transfer(std::make_shared<HttpTransfer>()) {
    m_transfer->Url = std::move(address);
    m_transfer->Timeout = DefaultTimeout;
    m_transfer->MaxResponse = DefaultMaxResponse;
}

HttpRequest HttpRequest::Get(std::string address) { return HttpRequest(std::move(address)); }

HttpRequest HttpRequest::Post(std::string address, std::string body) {
    HttpRequest request(std::move(address));
    request.m_transfer->RequestBody = std::move(body);
    request.SetHeader("Content-Type", "application/octet-stream");
    return request;
}

HttpRequest::~HttpRequest() {
    // A moved-from request has no transfer left to cancel.
    if (m_transfer) m_transfer->IsCancelled = true;
}

void HttpRequest::SetHeader(std::string name, std::string value) {
    // A line break would allow header injection.
    if ((name + value).find_first_of("\r\n") != std::string::npos) {
        throw InvalidArgumentError("The header " + name + " has more than one line");
    }
    // A repeated name replaces the earlier value, so the content type set by Post can be changed.
    m_transfer->Headers.insert_or_assign(std::move(name), std::move(value));
}

void HttpRequest::SetTimeout(int seconds) { m_transfer->Timeout = seconds > 0 ? seconds : DefaultTimeout; }

void HttpRequest::SetMaxResponse(std::size_t bytes) { m_transfer->MaxResponse = bytes; }

void HttpRequest::Send() {
    if (m_transfer->Url.empty() || m_transfer->Url == NoAddress) {
        m_transfer->Error = "there is no address";
        // The worker never sees this transfer, so polling must end here.
        m_transfer->IsFinished = true;
        return;
    }
    m_transfer->AuthorityFiles = Authorities::Files();
    HttpWorker::Get().Add(m_transfer);
}

// The worker sets this flag last, so a caller that sees it also sees the results.
bool HttpRequest::IsFinished() const { return m_transfer->IsFinished; }
int HttpRequest::StatusCode() const { return m_transfer->StatusCode; }
const std::string& HttpRequest::Body() const { return m_transfer->ResponseBody; }
const std::string& HttpRequest::Error() const { return m_transfer->Error; }

} // namespace platform
