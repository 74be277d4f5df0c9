#include "core/unused/configuration/ConfigurableSettings.h"

#include "core/systems/ProcessManager.h"
#include "core/unused/configuration/RuntimeConfiguration.h"
#include "core/unused/configuration/SystemConfiguration.h"
#include "core/unused/device/PQVessaCoreConfigurationAsset.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;
using Operation = ConfigurableSettings::RetrievalOperation;

class SettingsListener : public Component {
    REFLECTED
public:
    std::vector<int32_t> m_ids;
    void OnUpdated(int32_t id) { m_ids.push_back(id); }
};
DESCRIBE(SettingsListener, Component)

class SettingsLayers : public EngineTest {
protected:
    // Combines the values, which are listed from the lowest layer up.
    template <class T>
    static std::optional<T> Join(Operation operation, std::initializer_list<T> values) {
        ConfigurableSettings settings;
        for (const T value : values) settings.AddOverride(1, value);
        settings.AddOverride(1, std::string("of another type"));
        settings.SetRetrievalOperation<T>(1, operation);
        return settings.TryGet<T>(1, true);
    }
};

TEST_F(SettingsLayers, AreCombinedByTheRetrievalOperation) {
    EXPECT_EQ(Join(Operation::Base, {2, 0, 3}), 2);
    EXPECT_EQ(Join(Operation::Latest, {2, 0, 3}), 3);
    EXPECT_EQ(Join(Operation::Multiply, {2, 0, 3}), 0);
    EXPECT_EQ(Join(Operation::Multiply, {2, 4, 3}), 24);
    EXPECT_EQ(Join(Operation::Addition, {2, 0, 3}), 5);
    EXPECT_EQ(Join(Operation::Addition, {INT32_MAX, 1}), INT32_MIN);
    EXPECT_EQ(Join(Operation::Multiply, {0.5f, 4.0f}), 2.0f);
    EXPECT_EQ(Join(Operation::LogicalAnd, {true, false, true}), false);
    EXPECT_EQ(Join(Operation::LogicalAnd, {true}), true);
    EXPECT_EQ(Join(Operation::LogicalOr, {false, true, false}), true);
    EXPECT_EQ(Join(Operation::LogicalOr, {false}), false);
    EXPECT_EQ(Join<bool>(Operation::Multiply, {}), std::nullopt);
    try {
        Join(Operation::Multiply, {true});
        FAIL();
    } catch (const NotImplementedError& error) {
        EXPECT_STREQ(error.what(), "No multiplication operation available for type: bool");
    }
}

TEST_F(SettingsLayers, UpdateTheCacheOnlyOnRequest) {
    ConfigurableSettings settings;
    settings.SetBaseValue(7, 5);
    EXPECT_EQ(settings.Get(7, false, 0), 0);
    EXPECT_EQ(settings.Get(7, true, 0), 5);
    const SettingsHandle handle = settings.AddOverride(7, 9);
    EXPECT_EQ(settings.Get(7, false, 0), 5);
    EXPECT_EQ(settings.Get(7, true, 0), 9);
    EXPECT_EQ(settings.GetStack<int32_t>(7, {1, 2, 3}), (std::vector<int32_t>{5, 9}));
    const auto highest = [](const std::vector<int32_t>& values) { return std::ranges::max(values); };
    EXPECT_EQ(settings.GetStack<int32_t>(7, highest), 9);
    settings.SetBaseValue(7, 6);
    EXPECT_EQ(settings.Get(7, true, 0), 9) << "a newer layer covers the base";
    settings.RemoveOverrides(handle);
    EXPECT_EQ(settings.Get(7, true, 0), 6);
    EXPECT_EQ(settings.TryGet<float>(7, false), std::nullopt);
}

TEST_F(SettingsLayers, NotifyListenersOfEveryChange) {
    SettingsListener& listener = Object::Make("listener").Add<SettingsListener>();
    ConfigurableSettings settings;
    settings.OnSettingUpdated += {&listener, &SettingsListener::OnUpdated};
    const SettingsHandle handle = settings.AddOverride(1, 1);
    settings.AddOverride(handle, 2, 1);
    settings.SetRetrievalOperation<int32_t>(3, Operation::Addition);
    settings.SetRetrievalOperation<int32_t>(3, Operation::Addition);
    settings.ClearOverrides(handle);
    settings.ClearOverrides(handle);
    settings.RemoveOverrides(handle);
    EXPECT_FALSE(settings.HasSetting(1));
    EXPECT_EQ(listener.m_ids, (std::vector<int32_t>{1, 2, 3, 1, 2}));
    settings.AddOverride(handle, 1, 1);
    settings.ClearOverrides(handle);
    ConfigurableSettings first, second;
    first.CreateOverride();
    first.AddOverride(second.CreateOverride(), 1, 1);
    EXPECT_EQ(TakeErrors().size(), 3u);
}

class CrashConfiguration : public SystemConfigurationAsset {
    REFLECTED
public:
    int32_t m_breadcrumbs = 20;
    void Validate() const override {}
};
DESCRIBE_ASSET(CrashConfiguration, SystemConfigurationAsset, m_breadcrumbs)

using Configuration = EngineTest;

TEST_F(Configuration, ComesFromTheActiveSetOrFromDefaults) {
    EXPECT_EQ(SystemConfiguration::GetConfig<CrashConfiguration>()->m_breadcrumbs, 20);
    EXPECT_EQ(SystemConfiguration::GetConfig<CrashConfiguration>(),
              SystemConfiguration::GetConfig<CrashConfiguration>());
    ProcessManager::UnregisterSystem<SystemConfiguration>();

    const TestFolder folder;
    Files::WriteWhole(folder / "crash.xml", R"(<CrashConfiguration m_breadcrumbs="50"/>)");
    Files::WriteWhole(folder / "release.xml",
                      R"(<RuntimeConfiguration m_configurationAssets="missing, crash"/>)");
    Files::WriteWhole(folder / "ActiveRuntimeConfiguration.xml",
                      R"(<ActiveRuntimeConfiguration ActiveConfig="release"/>)");
    Resources::AddFolder(folder.Path());
    EXPECT_EQ(SystemConfiguration::GetConfig<CrashConfiguration>()->m_breadcrumbs, 50);
    EXPECT_EQ(TakeErrors(),
              std::vector<std::string>{
                  "Null config asset in ActiveRuntimeConfiguration, please update or remove this entry."});
    const auto added = std::make_shared<CrashConfiguration>();
    const SettingsHandle handle = SystemConfiguration::AddConfig(added);
    EXPECT_EQ(SystemConfiguration::GetConfig<CrashConfiguration>(), added);
    ProcessManager::GetSystem<SystemConfiguration>()->Configuration().RemoveOverrides(handle);
    EXPECT_EQ(SystemConfiguration::GetConfig<CrashConfiguration>()->m_breadcrumbs, 50);
    Resources::Reset();
}

TEST_F(Configuration, ResolvesAndValidatesPaths) {
    using Paths = SystemConfigurationAsset;
    EXPECT_EQ(Paths::GetFullPath("//a/../b", "/root"), "/root/b");
    EXPECT_EQ(Paths::GetFullPath("/a", " "), "/a");
    EXPECT_TRUE(Paths::ValidateFile("/settings.xml", "data") && Paths::ValidateDirectory("scenes", "data"));
    EXPECT_FALSE(Paths::ValidateFile("scenes", "data") || Paths::ValidateDirectory("settings.xml", "data"));

    SystemConfiguration::GetConfig<PQVessaCoreConfigurationAsset>()->AndroidConfig().Validate();
    EXPECT_EQ(TakeErrors().size(), 2u) << "a desktop project has no plug-in to build";
}

} // namespace
