/*
 * Provides blocking reads and writes on top of a non-blocking socket, so that a wait can time out
 * or be interrupted. The waits go through WaitFor, which watches the m_closed signal beside the
 * descriptor and throws once it is set. Connect resolves the host and tries its addresses in turn;
 * the socket of the first that accepts then serves Read and Write.
 */
#include "platform/net/TcpConnection.h"

#include <cerrno>
#include <cstring>
#include <memory>
#include <thread>

#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

namespace platform {
namespace {

// Looking a name up cannot be interrupted, so it has a thread of its own, which may outlive the connection
// and touches only this object.
struct NameLookup {
    // Runs when the last owner, the connecting thread or the lookup thread, lets go. A failed
    // lookup leaves no list to free.
    ~NameLookup() {
        if (Addresses) freeaddrinfo(Addresses);
    }

    std::string Host;
    std::string Port;
    int Error = 0;
    addrinfo* Addresses = nullptr;
    WakeSignal Done;
};

int LookUp(NameLookup& lookup, int flags) {
    const addrinfo hints{.ai_flags = flags | AI_NUMERICSERV, .ai_socktype = SOCK_STREAM};
    // A minimal system has no file that lists this name.
    const char* host = lookup.Host == "localhost" ? "127.0.0.1" : lookup.Host.c_str();
    return getaddrinfo(host, lookup.Port.c_str(), &hints, &lookup.Addresses);
}

} // namespace

WakeSignal::WakeSignal() : m_descriptor(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    if (m_descriptor < 0) throw NetworkError("Too many files and connections are open");
}

WakeSignal::~WakeSignal() { close(m_descriptor); }

// Nothing here reads the counter back, so the descriptor stays readable and the signal stays set.
void WakeSignal::Set() { eventfd_write(m_descriptor, 1); }

bool WakeSignal::IsSet() const {
    pollfd waiting{m_descriptor, POLLIN, 0};
    // A timeout of 0 only asks for the state and does not block.
    return poll(&waiting, 1, 0) > 0;
}

TcpConnection::~TcpConnection() {
    if (m_socket >= 0) close(m_socket);
}

bool TcpConnection::WaitFor(int descriptor, short events, std::chrono::milliseconds timeout) const {
    pollfd waiting[] = {{descriptor, events, 0}, {m_closed.Descriptor(), POLLIN, 0}};
    int ready;
    do {
        ready = poll(waiting, 2, static_cast<int>(timeout.count()));
    } while (ready < 0 && errno == EINTR);
    // Checked first, so closing takes precedence over data that is ready.
    if (waiting[1].revents) throw NetworkError("The connection was closed by the game");
    return ready > 0;
}

void TcpConnection::Connect(const std::string& host, std::uint16_t port) {
    // Shared with the lookup thread, which may still write to it after a timeout has made this
    // function throw.
    const auto lookup = std::make_shared<NameLookup>();
    lookup->Host = host;
    lookup->Port = std::to_string(port);
    // A numeric address, or "localhost", needs no name service, so it is resolved right here
    // without a thread.
    if (LookUp(*lookup, AI_NUMERICHOST) != 0) {
        std::thread([lookup] {
            lookup->Error = LookUp(*lookup, AI_ADDRCONFIG);
            lookup->Done.Set();
        }).detach();
        if (!WaitFor(lookup->Done.Descriptor(), POLLIN, m_timeouts.Idle))
            throw NetworkError("Looking up the host \"" + host + "\" took too long");
        if (lookup->Error != 0)
            throw NetworkError("The host \"" + host + "\" is unknown: " + gai_strerror(lookup->Error));
    }
    std::string problem;
    for (const addrinfo* address = lookup->Addresses; address; address = address->ai_next) {
        if (TryAddress(*address, problem)) return;
    }
    throw NetworkError("Cannot connect to " + host + ":" + std::to_string(port) + ": " + problem);
}

bool TcpConnection::TryAddress(const addrinfo& address, std::string& problem) {
    // Closes the socket that an earlier address left behind when it failed.
    if (m_socket >= 0) close(m_socket);
    m_socket = socket(address.ai_family, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    int error = m_socket < 0 ? errno : 0;
    if (!error && connect(m_socket, address.ai_addr, address.ai_addrlen) != 0) error = errno;
    if (error == EINPROGRESS) {
        // This value stands if the wait runs out. Otherwise getsockopt overwrites it with the
        // outcome of the attempt, which is 0 on success.
        error = ETIMEDOUT;
        socklen_t size = sizeof(error);
        if (WaitFor(m_socket, POLLOUT, m_timeouts.Connect))
            getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &error, &size);
    }
    if (error) {
        problem = std::strerror(error);
        return false;
    }
    // Requests are written whole, so waiting to fill a packet would only add a delay.
    const int on = 1;
    setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
    return true;
}

std::size_t TcpConnection::Read(std::span<char> buffer) {
    while (true) {
        if (!WaitFor(m_socket, POLLIN, m_timeouts.Idle))
            throw NetworkError("The peer sent nothing for too long");
        const ssize_t count = recv(m_socket, buffer.data(), buffer.size(), 0);
        if (count >= 0) return static_cast<std::size_t>(count);
        // A socket reported as ready can still have nothing to read, and a signal can interrupt
        // the call; both just lead to another wait.
        if (errno != EAGAIN && errno != EINTR) throw NetworkError(std::strerror(errno));
    }
}

void TcpConnection::Write(std::string_view bytes) {
    // The socket may take only part of the data: if it accepts 4 of 10 bytes, the next round sends
    // the other 6. Each round has the full idle timeout.
    while (!bytes.empty()) {
        if (!WaitFor(m_socket, POLLOUT, m_timeouts.Idle))
            throw NetworkError("The peer accepted nothing for too long");
        // Without MSG_NOSIGNAL, writing to a closed connection would kill the process.
        const ssize_t count = send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count >= 0)
            bytes.remove_prefix(static_cast<std::size_t>(count));
        else if (errno != EAGAIN && errno != EINTR)
            throw NetworkError(std::strerror(errno));
    }
}

bool TcpConnection::IsConnected() const {
    if (m_socket < 0 || m_closed.IsSet()) return false;
    char next;
    // Peeking leaves the byte for the next Read. A count of 0 means that the peer has closed its
    // side, while EAGAIN means an open connection with nothing to read.
    const ssize_t count = recv(m_socket, &next, 1, MSG_PEEK | MSG_DONTWAIT);
    return count > 0 || (count < 0 && errno == EAGAIN);
}

} // namespace platform
