#include "core/unused/configuration/RuntimeConfiguration.h"

#include "platform/data/Resources.h"

namespace Zephrun {

DESCRIBE_ASSET(RuntimeConfiguration, Asset, m_configurationAssets)
DESCRIBE_ASSET(ActiveRuntimeConfiguration, Asset, ActiveConfig)

std::vector<std::shared_ptr<SystemConfigurationAsset>> RuntimeConfiguration::Assets() const {
    std::vector<std::shared_ptr<SystemConfigurationAsset>> assets;
    for (const std::string& path : m_configurationAssets)
        assets.push_back(Resources::Load<SystemConfigurationAsset>(path));
    return assets;
}

} // namespace Zephrun
