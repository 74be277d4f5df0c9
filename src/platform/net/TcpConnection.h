#pragma once

#include "platform/net/ByteStream.h"

#include <chrono>
#include <cstdint>
#include <string>

struct addrinfo;

namespace platform {

// A flag that poll() can wait for. Thread-safe.
class WakeSignal {
public:
    WakeSignal();
    ~WakeSignal();
    WakeSignal(const WakeSignal&) = delete;

    void Set();
    bool IsSet() const;
    int Descriptor() const { return m_descriptor; }

private:
    int m_descriptor;
};

// A TCP connection to a server, for use on a worker thread. Only Close() may be called from other threads; it
// ends a blocked call at once, with a NetworkError.
class TcpConnection final : public ByteStream {
public:
    struct Timeouts {
        std::chrono::milliseconds Connect{5000}; // for each of the host's addresses
        std::chrono::milliseconds Idle{30'000};  // without any data sent or received
    };

    TcpConnection() : TcpConnection(Timeouts()) {}
    explicit TcpConnection(Timeouts timeouts) : m_timeouts(timeouts) {}
    ~TcpConnection() override;

    // The host is a name or a literal IP address. Tries all its addresses.
    void Connect(const std::string& host, std::uint16_t port);
    std::size_t Read(std::span<char> buffer) override;
    void Write(std::string_view bytes) override;

    void Close() { m_closed.Set(); }
    // Whether the peer still holds the connection open. Does not wait.
    bool IsConnected() const;

private:
    // Waits until the descriptor is ready. Returns false after the timeout.
    bool WaitFor(int descriptor, short events, std::chrono::milliseconds timeout) const;
    bool TryAddress(const addrinfo& address, std::string& problem);

    Timeouts m_timeouts;
    WakeSignal m_closed;
    int m_socket = -1;
};

} // namespace platform
