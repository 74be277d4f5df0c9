#pragma once

namespace Zephrun {

// The build type and the platform that this build targets.
class PQBuildConfiguration {
public:
    enum class Build { Development = 1, QA = 2, Distribution = 4, Review = 8 };
    enum class Android { Google = 1, AmazonKindle = 2, AmazonPhone = 4 };
    enum class PlatformType { Mobile = 1, TV = 2 };

    // Set by the CMake option ZEPHRUN_BUILD. Every other build also has the developers' pages and buttons.
    static constexpr Build Current() { return Build::ZEPHRUN_BUILD; }
    static constexpr Android AndroidPlatform() { return Android::Google; }
    static constexpr PlatformType GetPlatformType() { return PlatformType::Mobile; }
};

} // namespace Zephrun
