#pragma once

#include "core/unused/configuration/SystemConfigurationAsset.h"

#include <vector>

namespace Zephrun {

// A set of configuration assets that the program can run with.
class RuntimeConfiguration : public Asset {
    REFLECTED
public:
    const std::vector<std::shared_ptr<SystemConfigurationAsset>>& Assets() const {
        return m_configurationAssets;
    }

private:
    std::vector<std::shared_ptr<SystemConfigurationAsset>> m_configurationAssets;
};

// Selects the RuntimeConfiguration in use. Loaded from the data file "ActiveRuntimeConfiguration".
class ActiveRuntimeConfiguration : public Asset {
    REFLECTED
public:
    static constexpr std::string_view FileName = "ActiveRuntimeConfiguration";

    std::shared_ptr<RuntimeConfiguration> ActiveConfig;
};

} // namespace Zephrun
