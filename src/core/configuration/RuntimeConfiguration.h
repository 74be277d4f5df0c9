#pragma once

#include "core/configuration/SystemConfigurationAsset.h"

#include <vector>

namespace Zephrun {

// One of the sets of configuration assets that the program can run with.
class RuntimeConfiguration : public Asset {
    REFLECTED
public:
    const std::vector<std::shared_ptr<SystemConfigurationAsset>>& Assets() const {
        return m_configurationAssets;
    }

private:
    std::vector<std::shared_ptr<SystemConfigurationAsset>> m_configurationAssets;
};

// Names the set that it does run with: the data's file "ActiveRuntimeConfiguration".
class ActiveRuntimeConfiguration : public Asset {
    REFLECTED
public:
    static constexpr std::string_view FileName = "ActiveRuntimeConfiguration";

    std::shared_ptr<RuntimeConfiguration> ActiveConfig;
};

} // namespace Zephrun
