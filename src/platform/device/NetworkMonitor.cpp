#include "platform/device/NetworkMonitor.h"

#include <arpa/inet.h>
#include <atomic>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include <gio/gio.h>

namespace platform {
namespace {

std::atomic<Device::Network> s_systemNetwork = Device::Network::Local;

// Connecting a datagram socket sends nothing. It only looks for a route.
template <class Address>
bool HasRoute(const Address& address) {
    const sockaddr& generic = reinterpret_cast<const sockaddr&>(address);
    const int descriptor = socket(generic.sa_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const bool hasRoute = connect(descriptor, &generic, sizeof(address)) == 0;
    if (descriptor >= 0) close(descriptor);
    return hasRoute;
}

// The addresses are reserved for documentation, so only a route to the whole internet leads there.
bool HasRouteToInternet() {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(443)};
    sockaddr_in6 address6{.sin6_family = AF_INET6, .sin6_port = htons(443)};
    inet_pton(AF_INET, "203.0.113.1", &address.sin_addr);
    inet_pton(AF_INET6, "2001:db8::1", &address6.sin6_addr);
    return HasRoute(address) || HasRoute(address6);
}

// The monitor's own "available" is not used: it is false on desktops where the system's network service runs,
// but does not manage the connection.
void Update(GNetworkMonitor* monitor) {
    const bool isMetered = g_network_monitor_get_network_metered(monitor);
    s_systemNetwork = !HasRouteToInternet() ? Device::Network::None
                      : isMetered           ? Device::Network::Mobile
                                            : Device::Network::Local;
}

// The library delivers its signals to the context in which the monitor was created.
void Watch() {
    GMainContext* const context = g_main_context_new();
    g_main_context_push_thread_default(context);
    GNetworkMonitor* const monitor = g_network_monitor_get_default();
    for (const char* signal : {"network-changed", "notify::network-metered"})
        g_signal_connect_swapped(monitor, signal, G_CALLBACK(Update), monitor);
    Update(monitor);
    g_main_loop_run(g_main_loop_new(context, /*is_running*/ false));
}

} // namespace

Device::Network NetworkMonitor::Current() {
    // The monitor lasts as long as the process, and so does its thread.
    [[maybe_unused]] static const bool isStarted = (std::thread(Watch).detach(), true);
    return s_systemNetwork;
}

} // namespace platform
