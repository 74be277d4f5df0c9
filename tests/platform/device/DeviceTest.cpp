#include "platform/device/Device.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <arpa/inet.h>
#include <fstream>
#include <net/if.h>
#include <net/route.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using namespace platform;

using DeviceTest = EngineTest;

TEST_F(DeviceTest, TheRegionIsTwoLettersOrEmpty) {
    const std::pair<const char*, const char*> cases[] = {
        {"zh_CN.UTF-8", "CN"}, {"es_419", ""}, {"en_U", ""}, {"C.UTF-8", ""}};
    for (const auto& [locale, region] : cases) {
        setenv("LANG", locale, true);
        EXPECT_EQ(Device::Region(), region) << locale;
    }
}

TEST_F(DeviceTest, OpensNeitherFilesNorPrograms) {
    for (const char* address : {"file:///nowhere", "/nowhere", "--help", "nowhere:https://x"}) {
        Device::OpenLink(address);
        const std::vector<std::string> errors = TakeErrors();
        ASSERT_EQ(errors.size(), 1u) << address;
        EXPECT_TRUE(errors[0].ends_with("not a web or mail address")) << errors[0];
    }
}

// Connects this process's own network namespace to nothing but itself, with a route to the given network.
bool AddRoute(const char* network, const char* mask) {
    const int descriptor = socket(AF_INET, SOCK_DGRAM, 0);
    ifreq loopback{};
    std::strcpy(loopback.ifr_name, "lo");
    loopback.ifr_flags = IFF_UP;
    rtentry route{};
    const auto set = [](sockaddr& address, const char* text) {
        address.sa_family = AF_INET;
        inet_pton(AF_INET, text, &reinterpret_cast<sockaddr_in&>(address).sin_addr);
    };
    set(route.rt_dst, network);
    set(route.rt_genmask, mask);
    route.rt_flags = RTF_UP;
    route.rt_dev = loopback.ifr_name;
    return ioctl(descriptor, SIOCSIFFLAGS, &loopback) == 0 && ioctl(descriptor, SIOCADDRT, &route) == 0;
}

TEST_F(DeviceTest, FollowsTheSystemsNetwork) {
    constexpr int impossible = 77;
    const auto follow = [](const char* server, const char* network, const char* mask,
                           const char* lateName = "") {
        // Only some systems let a program leave their network, and none after it has started a thread.
        if (unshare(CLONE_NEWUSER | CLONE_NEWNET | CLONE_NEWNS) != 0) std::_Exit(impossible);
        // Hides the machine's host names from this process. The file can be deleted, because it stays in use.
        std::optional<TestFolder> folder(std::in_place);
        std::ofstream hosts(*folder / "hosts");
        const bool isHidden =
            mount((*folder / "hosts").c_str(), "/etc/hosts", nullptr, MS_BIND, nullptr) == 0;
        folder.reset();
        if (!isHidden) std::_Exit(impossible);
        Device::FollowNetwork(server);
        const auto waitFor = [](Device::Network expected) {
            for (int i = 0; i < 1000 && Device::Reachability() != expected; ++i) usleep(10'000);
            if (Device::Reachability() != expected) std::_Exit(1);
        };
        waitFor(Device::Network::None);
        if (!AddRoute(network, mask)) std::_Exit(impossible);
        if (*lateName) {
            usleep(1'500'000); // the system reports the route within a second
            hosts << lateName << std::flush;
        }
        waitFor(Device::Network::Local);
        std::_Exit(0);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto hasPassed = [](int status) {
        return WIFEXITED(status) && (WEXITSTATUS(status) == 0 || WEXITSTATUS(status) == impossible);
    };
    EXPECT_EXIT(follow("game.example", "0.0.0.0", "0.0.0.0"), hasPassed, "");
    // A server in a local network needs no internet.
    EXPECT_EXIT(follow("10.1.2.3:8443", "10.0.0.0", "255.0.0.0"), hasPassed, "");
    // Its name can become known later than the route to it.
    EXPECT_EXIT(follow("game.example", "192.168.0.0", "255.255.0.0", "192.168.1.2 game.example\n"), hasPassed,
                "");
}

} // namespace
