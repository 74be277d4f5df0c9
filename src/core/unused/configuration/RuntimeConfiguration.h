#pragma once

#include "core/unused/configuration/SystemConfigurationAsset.h"

#include <vector>

namespace Zephrun {

// A set of configuration assets that the program can run with.
class RuntimeConfiguration : public Asset {
    REFLECTED
public:
    // Loads the assets. One that is missing or broken is null.
    std::vector<std::shared_ptr<SystemConfigurationAsset>> Assets() const;

private:
    // Paths, because a data file that refers to a missing asset does not load at all.
    std::vector<std::string> m_configurationAssets;
};

// Selects the RuntimeConfiguration in use. Loaded from the data file "ActiveRuntimeConfiguration".
class ActiveRuntimeConfiguration : public Asset {
    REFLECTED
public:
    static constexpr std::string_view FileName = "ActiveRuntimeConfiguration";

    std::shared_ptr<RuntimeConfiguration> ActiveConfig;
};

} // namespace Zephrun
