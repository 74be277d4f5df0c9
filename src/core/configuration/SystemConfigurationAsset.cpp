/*
 * Registers the abstract base of the configuration assets, without listing fields.
 */
#include "core/configuration/SystemConfigurationAsset.h"

namespace Zephrun {

DESCRIBE_ASSET(SystemConfigurationAsset, Asset)

} // namespace Zephrun
