#include "core/unused/device/AndroidConfigurationAsset.h"

#include "core/log/PQOutput.h"

namespace Zephrun {

DESCRIBE_ASSET(AndroidConfigurationAsset, SystemConfigurationAsset, m_pathToGradleTemplateFile,
               m_pathToGradleFile, m_pathToVessaPlayerActivitySourceFile,
               m_pathToVessaPlayerActivityDestination, m_gradlePluginDependencyImplementation)

void AndroidConfigurationAsset::Validate() const {
    constexpr std::string_view dataFolder = "data";
    PQOutput::LogError(!ValidateFile(m_pathToGradleTemplateFile, dataFolder),
                       "Path to PQVessaCore Gradle template file not valid: " + m_pathToGradleTemplateFile);
    PQOutput::LogError(!ValidateFile(m_pathToGradleFile, dataFolder),
                       "Path to PQVessaCore Gradle file not valid: " + m_pathToGradleFile);
}

} // namespace Zephrun
