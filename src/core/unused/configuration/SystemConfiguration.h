#pragma once

#include "core/systems/ISystem.h"
#include "core/unused/configuration/ConfigurableSettings.h"
#include "core/unused/configuration/IConfigurable.h"
#include "core/unused/configuration/SystemConfigurationAsset.h"

namespace Zephrun {

// Provides systems with their configuration assets. Assets added by code override those of the active runtime
// configuration. If there is no asset of a class, a default one is created.
class SystemConfiguration : public ISystem, public IConfigurable {
public:
    // Overrides the current asset of the same class until the returned layer is removed. To override another
    // class instead, pass the hash of that class's name as `crc`.
    static SettingsHandle AddConfig(std::shared_ptr<SystemConfigurationAsset> configuration,
                                    std::optional<int32_t> crc = {});
    template <class T>
    static std::shared_ptr<T> GetConfig() {
        static_assert(!std::is_abstract_v<T>, "T must be concrete, so that a default asset can be created");
        return std::dynamic_pointer_cast<T>(GetConfig(T::s_class));
    }

    // Adds the assets of the active runtime configuration. The first access to any configuration does this.
    void InitialiseRuntimeConfiguration();

    ConfigurableSettings& Configuration() override { return m_configuration; }
    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}

private:
    // Creates and registers the instance on first use.
    static SystemConfiguration& Get();
    static std::shared_ptr<SystemConfigurationAsset> GetConfig(const ClassInfo& type);

    ConfigurableSettings m_configuration; // keyed by the hash of the asset's class name
};

} // namespace Zephrun
