#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace platform {

struct HttpTransfer;

// A GET, or a POST of bytes. The transfer runs beside the frames, which ask whether it has finished.
// Destroying the request ends it. Servers that do not prove who they are get no byte.
class HttpRequest {
public:
    static constexpr int DefaultTimeout = 30;
    // In place of an address that a deployment does not have; such a request fails at once.
    static constexpr std::string_view NoAddress = "none";

    static HttpRequest Get(std::string address);
    static HttpRequest Post(std::string address, std::string body);
    HttpRequest(HttpRequest&&) = default;
    HttpRequest& operator=(HttpRequest&&) = delete;
    ~HttpRequest();

    // Before sending.
    void SetHeader(std::string name, std::string value);
    void SetTimeout(int seconds); // 0: the usual one
    void Send();

    bool IsFinished() const;

    // Once finished. The code is 0 when no whole answer came; then the error says why.
    int StatusCode() const;
    const std::string& Body() const;
    const std::string& Error() const;

private:
    explicit HttpRequest(std::string address);

    std::shared_ptr<HttpTransfer> m_transfer;
};

} // namespace platform
