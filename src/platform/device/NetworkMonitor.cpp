#include "platform/device/NetworkMonitor.h"

#include <atomic>
#include <mutex>
#include <netdb.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include <gio/gio.h>

namespace platform {
namespace {

constexpr guint secondsBetweenAttempts = 3;

std::atomic<Device::Network> s_systemNetwork = Device::Network::Local;
std::string s_server;

// Connecting a datagram socket sends nothing. It only looks for a route.
bool HasRoute(const addrinfo& address) {
    const int descriptor = socket(address.ai_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const bool hasRoute = connect(descriptor, address.ai_addr, address.ai_addrlen) == 0;
    if (descriptor >= 0) close(descriptor);
    return hasRoute;
}

bool HasRouteTo(const char* host) {
    addrinfo* addresses = nullptr;
    if (getaddrinfo(host, "443", nullptr, &addresses) != 0) return false;
    bool hasRoute = false;
    for (const addrinfo* address = addresses; address && !hasRoute; address = address->ai_next)
        hasRoute = HasRoute(*address);
    freeaddrinfo(addresses);
    return hasRoute;
}

// The first two addresses are reserved for documentation, so only a route to the whole internet leads there.
// The server can also be in a local network without internet.
bool IsConnected() {
    return HasRouteTo("203.0.113.1") || HasRouteTo("2001:db8::1") || HasRouteTo(s_server.c_str());
}

// The monitor's own "available" is not used: it is false on desktops where the system's network service runs,
// but does not manage the connection.
void Update(GNetworkMonitor* monitor) {
    const bool isMetered = g_network_monitor_get_network_metered(monitor);
    s_systemNetwork = !IsConnected() ? Device::Network::None
                      : isMetered    ? Device::Network::Mobile
                                     : Device::Network::Local;
}

gboolean TryAgain(GNetworkMonitor* monitor) {
    if (s_systemNetwork == Device::Network::None) Update(monitor);
    return G_SOURCE_CONTINUE;
}

// The library delivers its signals to the context in which the monitor was created.
void Watch() {
    GMainContext* const context = g_main_context_new();
    g_main_context_push_thread_default(context);
    GNetworkMonitor* const monitor = g_network_monitor_get_default();
    for (const char* signal : {"network-changed", "notify::network-metered"})
        g_signal_connect_swapped(monitor, signal, G_CALLBACK(Update), monitor);
    // The server's name can become known after its route, which gives no signal.
    GSource* const timer = g_timeout_source_new_seconds(secondsBetweenAttempts);
    g_source_set_callback(timer, G_SOURCE_FUNC(TryAgain), monitor, nullptr);
    g_source_attach(timer, context);
    Update(monitor);
    g_main_loop_run(g_main_loop_new(context, /*is_running*/ false));
}

} // namespace

void NetworkMonitor::Start(const std::string& server) {
    static std::once_flag started;
    std::call_once(started, [&] {
        s_server = server;
        std::thread(Watch).detach();
    });
}

Device::Network NetworkMonitor::Current() { return s_systemNetwork; }

} // namespace platform
