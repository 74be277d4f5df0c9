#include "platform/device/Device.h"
#include "tests/platform/EngineTest.h"

#include <net/if.h>
#include <net/route.h>
#include <sched.h>
#include <sys/ioctl.h>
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

// Connects this process's own network namespace to nothing but itself, with a route to everywhere.
bool AddRoute() {
    const int descriptor = socket(AF_INET, SOCK_DGRAM, 0);
    ifreq loopback{};
    std::strcpy(loopback.ifr_name, "lo");
    loopback.ifr_flags = IFF_UP;
    rtentry route{};
    route.rt_dst.sa_family = route.rt_genmask.sa_family = AF_INET;
    route.rt_flags = RTF_UP;
    route.rt_dev = loopback.ifr_name;
    return ioctl(descriptor, SIOCSIFFLAGS, &loopback) == 0 && ioctl(descriptor, SIOCADDRT, &route) == 0;
}

TEST_F(DeviceTest, FollowsTheSystemsNetwork) {
    constexpr int impossible = 77;
    const auto follow = [] {
        Device::SetReachability({});
        // Only some systems let a program leave their network.
        if (unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0) std::_Exit(impossible);
        const auto waitFor = [](Device::Network expected) {
            for (int i = 0; i < 1000 && Device::Reachability() != expected; ++i) usleep(10'000);
            if (Device::Reachability() != expected) std::_Exit(1);
        };
        waitFor(Device::Network::None);
        if (!AddRoute()) std::_Exit(impossible);
        waitFor(Device::Network::Local);
        std::_Exit(0);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto hasPassed = [](int status) {
        return WIFEXITED(status) && (WEXITSTATUS(status) == 0 || WEXITSTATUS(status) == impossible);
    };
    EXPECT_EXIT(follow(), hasPassed, "");
}

} // namespace
