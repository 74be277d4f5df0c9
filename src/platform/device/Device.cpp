/*
 * Describes the Linux machine that the program runs on and opens addresses in the desktop's own
 * programs. Model, name and system are read once per process, while the id and the network setting
 * live in Engine::State. Reachability reports a fixed value until FollowNetwork hands the question
 * to NetworkMonitor, and SetReachability fixes it again.
 */
#include "platform/device/Device.h"

#include "platform/Errors.h"
#include "platform/device/NetworkMonitor.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "platform/net/WebAddress.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Random.h"
#include "platform/text/Unicode.h"

#include <cstdlib>
#include <fstream>
#include <thread>

#include <SDL.h>
#include <sys/utsname.h>
#include <unistd.h>

namespace platform {
namespace {

std::string FirstLineOf(const char* path) {
    std::string line;
    std::ifstream file(path);
    // A missing or unreadable file leaves the line empty, which Model relies on.
    std::getline(file, line);
    return line;
}

std::string LoadOrCreateId() {
    const std::string path = Files::DataFolder() + "/device-id";
    // Made before the file is touched, so there is an id to return even if reading or writing
    // fails.
    std::string id = Random::Guid();
    try {
        // An empty file counts as missing and is written anew.
        if (const std::optional<std::string> stored = Files::ReadText(path); stored && !stored->empty())
            return *stored;
        Files::WriteWhole(path, id, Files::Access::OwnerOnly);
    } catch (const FileError& error) {
        Console::LogError(error.what()); // the id then lasts only until the program exits
    }
    return id;
}

struct FixedNetwork {
    // No value means that NetworkMonitor decides.
    std::optional<Device::Network> Value = Device::Network::Local;
};

void Open(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0)
        Console::LogError("\"" + address + "\" could not be opened: " + SDL_GetError());
}

} // namespace

const std::string& Device::Model() {
    static const std::string model = [] {
        const std::string product = FirstLineOf("/sys/class/dmi/id/product_name");
        return product.empty() ? std::string("Desktop") : product;
    }();
    return model;
}

const std::string& Device::Name() {
    static const std::string name = [] {
        char text[256] = {};
        // The last byte is held back and stays zero, so the text ends even if a long name is cut
        // off.
        gethostname(text, sizeof(text) - 1);
        return std::string(*text ? text : "desktop");
    }();
    return name;
}

const std::string& Device::OperatingSystem() {
    static const std::string system = [] {
        utsname name{};
        uname(&name);
        return std::string(name.sysname) + " " + name.release;
    }();
    return system;
}

const std::string& Device::Id() {
    struct CachedId {
        std::string Value = LoadOrCreateId();
    };
    return Engine::State<CachedId>().Value;
}

// The region of "zh_CN.UTF-8" is "CN".
std::string Device::Region() {
    const char* locale = std::getenv("LANG");
    // A string_view must not be made from null, which getenv returns for an unset variable.
    const std::string_view text = locale ? locale : "";
    const std::size_t underscore = text.find('_');
    const std::string_view region =
        underscore == std::string_view::npos ? "" : text.substr(underscore + 1, 2);
    const auto isLetter = [](char letter) { return letter >= 'A' && letter <= 'Z'; };
    // "C" has no underscore and "en_us" has no capitals, so both give an empty region.
    return std::ranges::count_if(region, isLetter) == 2 ? std::string(region) : std::string();
}

std::int64_t Device::MemoryInMegabytes() {
    // Widened before multiplying, so that the product in bytes is computed in 64 bits.
    return std::int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1024 * 1024);
}

// The library may return 0 if it cannot tell.
int Device::Processors() { return std::max(1u, std::thread::hardware_concurrency()); }

Device::Network Device::Reachability() {
    const std::optional<Network>& fixed = Engine::State<FixedNetwork>().Value;
    return fixed ? *fixed : NetworkMonitor::Current();
}

void Device::SetReachability(Network network) { Engine::State<FixedNetwork>().Value = network; }

void Device::FollowNetwork(const std::string& server) {
    const std::optional<WebAddress> address = WebAddress::Parse("https://" + server);
    NetworkMonitor::Start(address ? address->Host : "");
    // Comes last, so Reachability does not ask the monitor before it has started.
    Engine::State<FixedNetwork>().Value.reset();
}

void Device::OpenLink(const std::string& address) {
    if (address.empty()) return;
    // Other schemes could start programs or open local files.
    const std::string scheme = ToLower(address.substr(0, address.find(':') + 1));
    // Without a colon, npos + 1 wraps to 0, the scheme is empty and the address is refused.
    if (scheme != "http:" && scheme != "https:" && scheme != "mailto:")
        return Console::LogError("\"" + address + "\" was not opened: it is not a web or mail address");
    Open(address);
}

void Device::OpenPage(const std::string& path) { Open("file://" + path); }

} // namespace platform
