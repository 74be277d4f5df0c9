#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace platform {

// Information about the device that the game runs on. Values that a desktop lacks have defaults.
class Device {
public:
    enum class Network { None, Mobile, Local };

    static const std::string& Model();
    static const std::string& Name();
    static const std::string& OperatingSystem();
    // Generated at the first start and stored in a file that only its owner can read.
    // The game never deletes it.
    static const std::string& Id();
    static std::string_view PackageId() { return "com.zephrun.game"; }
    static std::string_view Platform() { return "Android"; }
    // A two-letter region code, or an empty string.
    static std::string Region();

    static std::int64_t MemoryInMegabytes();
    static int Processors();
    static int GraphicsLevel() { return 50; }
    // A fixed string, because callers search it for version numbers and a real driver string
    // could match by chance.
    static std::string_view GraphicsApi() { return "OpenGL ES 3.2"; }

    // Local, until one of the following operations is called.
    static Network Reachability();
    static void SetReachability(Network network);
    // From now on, the answer follows the system: whether there is a route to the internet or to this server.
    // The server can have a port.
    static void FollowNetwork(const std::string& server);

    // Opens an http, https or mailto link in the browser or mail program. An empty address is ignored.
    static void OpenLink(const std::string& address);
    // Opens a web page that the game has written to a file.
    static void OpenPage(const std::string& path);
};

} // namespace platform
