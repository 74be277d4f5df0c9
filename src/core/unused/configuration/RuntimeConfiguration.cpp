#include "core/unused/configuration/RuntimeConfiguration.h"

namespace Zephrun {

DESCRIBE_ASSET(RuntimeConfiguration, Asset, m_configurationAssets)
DESCRIBE_ASSET(ActiveRuntimeConfiguration, Asset, ActiveConfig)

} // namespace Zephrun
