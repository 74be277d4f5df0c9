#pragma once

#include "platform/crypto/Certificate.h"

#include <atomic>
#include <functional>
#include <optional>
#include <string>
#include <thread>

#include <openssl/ssl.h>

// A local server that handles one connection at a time.
class TestServer {
public:
    // Receives the raw request and returns the raw response; an empty one just closes the connection. No
    // value: stay silent until the client leaves.
    using Answer = std::function<std::optional<std::string>(const std::string& request)>;

    explicit TestServer(Answer answer);
    // Uses TLS.
    TestServer(Answer answer, const platform::Certificate& certificate);
    ~TestServer();
    TestServer(const TestServer&) = delete;

    std::string Address(const std::string& host = "127.0.0.1") const;
    int Port() const { return m_port; }
    // The host that the last TLS client asked for. Read it after the request.
    const std::string& RequestedHost() const { return m_requestedHost; }

private:
    TestServer(Answer answer, SSL_CTX* tls);
    void Run();
    void Serve(int client);

    Answer m_answer;
    SSL_CTX* m_tls;
    int m_listener;
    int m_port = 0;
    std::string m_requestedHost;
    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;
};
