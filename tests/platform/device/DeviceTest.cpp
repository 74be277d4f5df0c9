#include "platform/device/Device.h"
#include "tests/platform/EngineTest.h"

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

} // namespace
