#pragma once

#include <atomic>
#include <functional>
#include <optional>
#include <string>
#include <thread>

#include <openssl/ssl.h>

// A server on this machine that answers one connection after the other.
class TestServer {
public:
    // Gets the request's text and gives the whole answer; none says nothing until the client has gone.
    using Answer = std::function<std::optional<std::string>(const std::string& request)>;

    // With a certificate and its key in files, over TLS.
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
