#include "core/unused/device/PQVessaCoreConfigurationAsset.h"

namespace Zephrun {

DESCRIBE_ASSET(PQVessaCoreConfigurationAsset, SystemConfigurationAsset, m_gradleConfigurationAsset)

const AndroidConfigurationAsset& PQVessaCoreConfigurationAsset::AndroidConfig() {
    if (!m_gradleConfigurationAsset)
        m_gradleConfigurationAsset = std::make_shared<AndroidConfigurationAsset>();
    return *m_gradleConfigurationAsset;
}

} // namespace Zephrun
