/*
 * Answers HTTP or HTTPS requests on a loopback port from a thread of its own, so that tests decide
 * the exact bytes a client receives. The constructor opens the port and starts Run(), which
 * accepts one client at a time; Serve() reads one request, passes it to m_answer on that thread
 * and writes the reply. Both waiting loops poll briefly and check m_isEnding, which lets the
 * destructor join the thread before it releases the socket and the TLS context.
 */
#include "tests/TestServer.h"

#include <csignal>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <openssl/pem.h>

namespace {

constexpr int MillisecondsBetweenLooks = 10;

// Without a length in the headers, the request ends at the blank line. If that starts at byte 50
// and the length is 10, 50 + 4 + 10 = 64 bytes are needed.
bool IsWhole(const std::string& request) {
    const std::size_t end = request.find("\r\n\r\n");
    if (end == std::string::npos) return false;
    const std::size_t length = request.find("Content-Length: ");
    return length > end || request.size() >= end + 4 + std::stoul(request.substr(length + 16));
}

SSL_CTX* MakeContext(const platform::Certificate& certificate) {
    SSL_CTX* const context = SSL_CTX_new(TLS_server_method());
    BIO* const text = BIO_new_mem_buf(certificate.Text.data(), static_cast<int>(certificate.Text.size()));
    BIO* const keyText = BIO_new_mem_buf(certificate.Key.data(), static_cast<int>(certificate.Key.size()));
    X509* const parsed = PEM_read_bio_X509(text, nullptr, nullptr, nullptr);
    EVP_PKEY* const key = PEM_read_bio_PrivateKey(keyText, nullptr, nullptr, nullptr);
    // The context takes its own references to the certificate and the key, so the local ones are
    // freed below. The caller owns the context.
    SSL_CTX_use_certificate(context, parsed);
    SSL_CTX_use_PrivateKey(context, key);
    X509_free(parsed);
    EVP_PKEY_free(key);
    BIO_free(text);
    BIO_free(keyText);
    return context;
}

} // namespace

TestServer::TestServer(Answer answer, const platform::Certificate& certificate)
    : TestServer(std::move(answer), MakeContext(certificate)) {}

TestServer::TestServer(Answer answer) : TestServer(std::move(answer), nullptr) {}

TestServer::TestServer(Answer answer, SSL_CTX* tls)
    : m_answer(std::move(answer)), m_tls(tls), m_listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    setenv("no_proxy", "127.0.0.1,localhost", 1);
    // The port is left at 0, so the system picks a free one, and getsockname() reads it back.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t length = sizeof(address);
    bind(m_listener, reinterpret_cast<sockaddr*>(&address), length);
    listen(m_listener, 5);
    getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &length);
    m_port = ntohs(address.sin_port);
    // Comes last, because the thread uses the listener at once.
    m_thread = std::thread(&TestServer::Run, this);
}

TestServer::~TestServer() {
    m_isEnding = true;
    m_thread.join();
    close(m_listener);
    SSL_CTX_free(m_tls);
}

std::string TestServer::Address(const std::string& host) const {
    return (m_tls ? "https://" : "http://") + host + ":" + std::to_string(m_port) + "/";
}

void TestServer::Run() {
    // The clients' threads must cope with a closed connection themselves, so only this one is protected.
    sigset_t signals;
    // While this signal is blocked, writing to a client that has left fails with an error instead
    // of ending the process.
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    while (!m_isEnding) {
        pollfd waiting{m_listener, POLLIN, 0};
        if (poll(&waiting, 1, MillisecondsBetweenLooks) <= 0) continue;
        const int client = accept(m_listener, nullptr, nullptr);
        Serve(client);
        close(client);
    }
}

void TestServer::Serve(int client) {
    const std::unique_ptr<SSL, decltype(&SSL_free)> tls(m_tls ? SSL_new(m_tls) : nullptr, &SSL_free);
    if (tls) SSL_set_fd(tls.get(), client);
    // After a failed handshake m_answer is not called, and Run() closes the connection.
    if (tls && SSL_accept(tls.get()) != 1) return;
    const char* const host = tls ? SSL_get_servername(tls.get(), TLSEXT_NAMETYPE_host_name) : nullptr;
    m_requestedHost = host ? host : "";

    std::string request;
    char part[4096];
    while (!IsWhole(request)) {
        const auto count = tls ? SSL_read(tls.get(), part, sizeof(part)) : read(client, part, sizeof(part));
        if (count <= 0) return;
        request.append(part, count);
    }
    const std::optional<std::string> answer = m_answer(request);
    if (answer) {
        const int length = static_cast<int>(answer->size());
        [[maybe_unused]] const auto written =
            tls ? SSL_write(tls.get(), answer->data(), length) : write(client, answer->data(), length);
        return;
    }
    // Zero means only that the time ran out; data or a hang-up from the client ends the wait.
    pollfd leaving{client, POLLIN, 0};
    while (!m_isEnding && poll(&leaving, 1, MillisecondsBetweenLooks) == 0) {
    }
}
