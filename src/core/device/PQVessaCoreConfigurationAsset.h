#pragma once

#include "core/device/AndroidConfigurationAsset.h"

namespace Zephrun {

class PQVessaCoreConfigurationAsset : public SystemConfigurationAsset {
    REFLECTED
public:
    // With its defaults where the data names none.
    const AndroidConfigurationAsset& AndroidConfig();

    void Validate() const override {}

private:
    std::shared_ptr<AndroidConfigurationAsset> m_gradleConfigurationAsset;
};

} // namespace Zephrun
