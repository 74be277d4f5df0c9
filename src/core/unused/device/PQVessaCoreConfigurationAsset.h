#pragma once

#include "core/unused/device/AndroidConfigurationAsset.h"

namespace Zephrun {

// The configuration of PQVessaCore, which holds the plug-in's build settings.
class PQVessaCoreConfigurationAsset : public SystemConfigurationAsset {
    REFLECTED
public:
    // Creates a default configuration if the data does not specify one.
    const AndroidConfigurationAsset& AndroidConfig();

    void Validate() const override {}

private:
    std::shared_ptr<AndroidConfigurationAsset> m_gradleConfigurationAsset;
};

} // namespace Zephrun
