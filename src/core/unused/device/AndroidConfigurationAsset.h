#pragma once

#include "core/unused/configuration/SystemConfigurationAsset.h"

namespace Zephrun {

// Settings for the tools that build the phone's plug-in. Paths are relative to the data folder, so the tools
// must run in the project root.
class AndroidConfigurationAsset : public SystemConfigurationAsset {
    REFLECTED
public:
    const std::string& PathToGradleTemplateFile() const { return m_pathToGradleTemplateFile; }
    const std::string& PathToGradleFile() const { return m_pathToGradleFile; }
    const std::string& PathToVessaPlayerActivitySourceFile() const {
        return m_pathToVessaPlayerActivitySourceFile;
    }
    const std::string& PathToVessaPlayerActivityDestination() const {
        return m_pathToVessaPlayerActivityDestination;
    }
    const std::string& GradlePluginDependencyImplementation() const {
        return m_gradlePluginDependencyImplementation;
    }

    void Validate() const override;

private:
    std::string m_pathToGradleTemplateFile = "../android/Plugin/build.2018gradle";
    std::string m_pathToGradleFile = "../android/Plugin/build.gradle";
    std::string m_pathToVessaPlayerActivitySourceFile = "../android/Export/VessaPlayerActivity.java";
    std::string m_pathToVessaPlayerActivityDestination = "../android/Plugin/VessaPlayerActivity.java";
    std::string m_gradlePluginDependencyImplementation = "implementation project(path: ':Plugin')";
};

} // namespace Zephrun
