#pragma once

#include <string>
#include <string_view>

namespace Zephrun {

// Paths of resources, whose parts stand between slashes.
class ResourceUtils {
public:
    static std::string CurrentSceneName();
    static std::string_view GetResourceLeafName(std::string_view resourcePath);
    // A slash at the very start belongs to the name.
    static void SplitPathAndName(std::string_view fullPath, std::string& path, std::string& name);
    static std::string CombinePaths(std::string_view path1, std::string_view path2);
    // From the first path to the second: "../d" from "a/b/c" to "a/d". Letter case does not count.
    static std::string GetPathDifference(std::string_view path1, std::string_view path2);
};

} // namespace Zephrun
