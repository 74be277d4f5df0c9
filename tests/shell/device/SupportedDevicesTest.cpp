#include "shell/device/SupportedDevices.h"
#include "shell/device/PlatformSpecificEnabler.h"
#include "shell/device/SupportedFeatures.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

using DeviceTiers = EngineTest;

TEST_F(DeviceTiers, DependOnModelAndHardware) {
    using Type = SupportedDevices::Type;
    EXPECT_EQ(SupportedDevices::DetectAndroidType({"phone", 299}), Type::AndroidUltraLo)
        << "before its scene";
    Object::Make("devices").Add<SupportedDevices>();
    const std::pair<SupportedDevices::Hardware, Type> cases[] = {
        {{"Samsung GT-I9505 LTE", 100, 50, 8, "3.2"}, Type::AndroidMid},
        {{"samsung gt-i9505", 4096, 50, 8, "3.2"}, Type::AndroidHi},
        {{"Nexus 7", 1536, 50, 8, "3.2"}, Type::AndroidLo},
        {{"Nexus 7", 1537, 50, 8, "3.2"}, Type::AndroidMid},
        {{"phone", 299, 50, 8, "3.2"}, Type::AndroidUltraLo},
        {{"phone", 300, 50, 8, "3.2"}, Type::AndroidLo},
        {{"phone", 4096, 20, 8, "3.2"}, Type::AndroidLo},
        {{"phone", 2048, 30, 4, "2.0"}, Type::AndroidHi},
        {{"phone", 2048, 30, 2, "OpenGL ES 3.2"}, Type::AndroidHi},
        {{"phone", 2048, 30, 2, "OpenGL ES 2.0"}, Type::AndroidMid},
    };
    for (const auto& [hardware, tier] : cases) {
        EXPECT_EQ(SupportedDevices::DetectAndroidType(hardware), tier)
            << hardware.Model << " " << hardware.Memory;
    }
}

TEST_F(DeviceTiers, EnableFeaturesOnceTheTableIsFilled) {
    using Feature = SupportedFeatures::FeatureType;
    EXPECT_FALSE(SupportedFeatures::IsFeatureSupported(Feature::Ads));
    Object& object = Object::Make("features");
    object.SetActive(false);
    SupportedFeatures& features = object.Add<SupportedFeatures>();
    auto& list = *static_cast<std::vector<SupportedFeatures::Feature>*>(
        SupportedFeatures::s_class.FindField("m_features")->FieldOf(&features));
    list = {{Feature::Ads, -1}, {Feature::DetailedUI, 0}};
    object.SetActive(true);
    EXPECT_FALSE(SupportedFeatures::IsFeatureSupported(Feature::Ads));
    Object::Make("devices").Add<SupportedDevices>();
    RunFrames(1);
    EXPECT_TRUE(SupportedFeatures::IsFeatureSupported(Feature::Ads));
    EXPECT_FALSE(SupportedFeatures::IsFeatureSupported(Feature::DetailedUI));
    EXPECT_FALSE(SupportedFeatures::IsFeatureSupported(Feature::TrackBendShader));
}

TEST_F(DeviceTiers, PlatformSpecificEnablerSetsTheActiveStateByPlatform) {
    const std::tuple<PlatformSpecificEnabler::Platform, bool, bool> cases[] = {
        {PlatformSpecificEnabler::Platform::Android, true, true},
        {PlatformSpecificEnabler::Platform::Android, false, false},
        {PlatformSpecificEnabler::Platform::iOS, true, false},
        {PlatformSpecificEnabler::Platform::iOS, false, true},
    };
    for (const auto& [platform, enabled, active] : cases) {
        Object& object = Object::Make("object");
        object.SetActive(false);
        PlatformSpecificEnabler& enabler = object.Add<PlatformSpecificEnabler>();
        enabler.m_platform = platform;
        enabler.m_enabled = enabled;
        object.SetActive(true);
        EXPECT_EQ(object.IsActive(), active);
    }
}

} // namespace
