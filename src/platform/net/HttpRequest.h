#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace platform {

struct HttpTransfer;

// An HTTP GET or POST. It runs on a worker thread, and the caller polls IsFinished(). Destroying the request
// cancels it. Nothing is sent to an HTTPS server whose certificate cannot be verified.
class HttpRequest {
public:
    static constexpr int DefaultTimeout = 30;
    static constexpr std::size_t DefaultMaxResponse = 64 * 1024 * 1024;
    // The address of a service that a deployment does not have. A request to it fails immediately.
    static constexpr std::string_view NoAddress = "none";

    static HttpRequest Get(std::string address);
    static HttpRequest Post(std::string address, std::string body);
    HttpRequest(HttpRequest&&) = default;
    HttpRequest& operator=(HttpRequest&&) = delete;
    ~HttpRequest();

    // Call these before Send().
    void SetHeader(std::string name, std::string value);
    void SetTimeout(int seconds); // 0 selects the default
    // A response with a longer body fails, so that a server cannot use up the memory.
    void SetMaxResponse(std::size_t bytes);
    void Send();

    bool IsFinished() const;

    // Valid once the request has finished. The status code is 0 if no complete response arrived; Error() then
    // gives the reason.
    int StatusCode() const;
    const std::string& Body() const;
    const std::string& Error() const;

private:
    explicit HttpRequest(std::string address);

    std::shared_ptr<HttpTransfer> m_transfer;
};

} // namespace platform
