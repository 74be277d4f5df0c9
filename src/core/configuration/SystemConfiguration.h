#pragma once

#include "core/configuration/ConfigurableSettings.h"
#include "core/configuration/SystemConfigurationAsset.h"
#include "core/systems/ISystem.h"

namespace Zephrun {

// Where systems find their configuration assets: those of the active runtime configuration, under others that
// code has added, and a new one with its defaults for every class that has none.
class SystemConfiguration : public ISystem {
public:
    // Covers an earlier asset of the class until its layer is removed again. `crc` puts it in the place of
    // another class: it is the hash of that one's name.
    static SettingsHandle AddConfig(std::shared_ptr<SystemConfigurationAsset> configuration,
                                    std::optional<int32_t> crc = {});
    template <class T>
    static std::shared_ptr<T> GetConfig() {
        static_assert(!std::is_abstract_v<T>, "there would be no defaults to make");
        return std::dynamic_pointer_cast<T>(GetConfig(T::s_class));
    }

    static ConfigurableSettings& Configuration() { return Get().m_configuration; }

    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}

private:
    // Made and registered with the first access.
    static SystemConfiguration& Get();
    static std::shared_ptr<SystemConfigurationAsset> GetConfig(const ClassInfo& type);

    ConfigurableSettings m_configuration; // by the hash of the asset's class name
};

} // namespace Zephrun
