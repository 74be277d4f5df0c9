#pragma once

#include <string>
#include <string_view>

namespace Zephrun {

// Helpers for slash-separated resource paths.
class ResourceUtils {
public:
    static std::string CurrentSceneName();
    static std::string_view GetResourceLeafName(std::string_view resourcePath);
    // If the only slash is the first character, it stays part of the name.
    static void SplitPathAndName(std::string_view fullPath, std::string& path, std::string& name);
    static std::string CombinePaths(std::string_view path1, std::string_view path2);
    // Returns the relative path from `path1` to `path2`, ignoring case: from "a/b/c" to "a/d" it is "../d".
    static std::string GetPathDifference(std::string_view path1, std::string_view path2);
};

} // namespace Zephrun
