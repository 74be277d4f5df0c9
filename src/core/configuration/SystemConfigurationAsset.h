#pragma once

#include "core/Platform.h"
#include "platform/data/Asset.h"

namespace Zephrun {

// What a system can be configured with: one asset for each class.
class SystemConfigurationAsset : public Asset {
    REFLECTED
};

} // namespace Zephrun
