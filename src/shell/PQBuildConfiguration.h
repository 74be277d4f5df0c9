#pragma once

namespace Zephrun {

// The kind of this program, and the platform that it targets.
class PQBuildConfiguration {
public:
    enum class Build { Development = 1, QA = 2, Distribution = 4, Review = 8 };
    enum class Android { Google = 1, AmazonKindle = 2, AmazonPhone = 4 };
    enum class PlatformType { Mobile = 1, TV = 2 };

    static Build Current() { return s_current; }
    // Whether this program has the debug menu and the presets. Players get a program without them.
    static bool IsForDevelopers() { return s_current != Build::Distribution; }
    // Call this before anything else.
    static void SetCurrent(Build build) { s_current = build; }

    static constexpr Android AndroidPlatform() { return Android::Google; }
    static constexpr PlatformType GetPlatformType() { return PlatformType::Mobile; }

private:
    static inline Build s_current = Build::Distribution;
};

} // namespace Zephrun
