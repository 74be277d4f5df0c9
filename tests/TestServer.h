#pragma once

#include <atomic>
#include <functional>
#include <optional>
#include <string>
#include <thread>

#include <openssl/ssl.h>

// A local server that handles one connection at a time.
class TestServer {
public:
    // Receives the raw request and returns the raw response. No value: stay silent until the client leaves.
    using Answer = std::function<std::optional<std::string>(const std::string& request)>;

    // Uses TLS if the files of a certificate and its key are given.
    explicit TestServer(Answer answer, const std::string& certificate = {}, const std::string& key = {});
    ~TestServer();
    TestServer(const TestServer&) = delete;

    std::string Address(const std::string& host = "127.0.0.1") const;

private:
    void Run();
    void Serve(int client);

    Answer m_answer;
    SSL_CTX* m_tls = nullptr;
    int m_listener;
    int m_port = 0;
    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;
};
