#pragma once

#include <cstdint>
#include <string>

namespace platform {

// What the game is told of the phone that it runs on. Every text has a value.
class Device {
public:
    enum class Network { None, Mobile, Local };

    static const std::string& Model();
    static const std::string& Name();
    static const std::string& OperatingSystem();
    // Made at the first start and kept in a file that only its owner reads; outlives every deletion by the
    // game.
    static const std::string& Id();
    static std::string_view PackageId() { return "com.zephrun.game"; }
    static std::string_view Platform() { return "Android"; }
    // Two letters, or empty.
    static std::string Region();

    static std::int64_t MemoryInMegabytes();
    static int Processors();
    static int GraphicsLevel() { return 50; }
    // Short and fixed: callers search it for version numbers, and a driver's own text could match by chance.
    static std::string_view GraphicsApi() { return "OpenGL ES 3.2"; }

    // From the setting "device.network" (none, mobile, local), since build machines have none: local by
    // default.
    static Network Reachability();

    // In the browser or the mail program: only http, https and mailto. An empty address opens nothing.
    static void OpenLink(const std::string& address);
};

} // namespace platform
