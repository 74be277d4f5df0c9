/*
 * Takes slash-separated paths apart, joins them and relates them, purely as text and without
 * checking that anything exists.
 */
#include "core/paths/ResourceUtils.h"

#include "platform/objects/Scene.h"
#include "platform/text/Unicode.h"

namespace Zephrun {

std::string ResourceUtils::CurrentSceneName() {
    return std::string(GetResourceLeafName(platform::Scenes::Active().Name()));
}

// The result is a view into the argument, so it must not outlive that text. A path that ends in a
// slash gives an empty name.
std::string_view ResourceUtils::GetResourceLeafName(std::string_view resourcePath) {
    const std::size_t slash = resourcePath.rfind('/');
    return slash == resourcePath.npos ? resourcePath : resourcePath.substr(slash + 1);
}

void ResourceUtils::SplitPathAndName(std::string_view fullPath, std::string& path, std::string& name) {
    const std::string pathCopy(fullPath); // copied because it may alias `path` or `name`
    const std::size_t slash = pathCopy.rfind('/');
    const bool hasPath = slash != pathCopy.npos && slash > 0;
    path = hasPath ? pathCopy.substr(0, slash) : "";
    name = hasPath ? pathCopy.substr(slash + 1) : pathCopy;
}

std::string ResourceUtils::CombinePaths(std::string_view path1, std::string_view path2) {
    const bool needsSlash = !path1.empty() && !path2.empty() && !path1.ends_with('/');
    return std::string(path1).append(needsSlash ? "/" : "").append(path2);
}

std::string ResourceUtils::GetPathDifference(std::string_view path1, std::string_view path2) {
    using namespace platform;
    std::size_t at1 = 0, at2 = 0;
    std::size_t commonLength = 0; // index in path2 just after the last common slash
    while (at1 < path1.size() && at2 < path2.size()) {
        std::size_t next1 = at1, next2 = at2;
        const char32_t character = NextCodePoint(path1, next1);
        if (ToLower(character) != ToLower(NextCodePoint(path2, next2))) break;
        // Each index advances by its own character's length, because letters that match when case
        // is ignored can differ in their number of bytes.
        at1 = next1;
        at2 = next2;
        if (character == '/') commonLength = at2;
    }
    if (at1 == 0) return std::string(path2);
    if (at1 == path1.size() && at2 == path2.size()) return {};

    std::string relativePath;
    // From "a/b/c" to "a/d" the match ends after "a/". The rest, "b/c", has one slash, so one
    // "../" precedes "d".
    for (const char character : path1.substr(at1)) {
        if (character == '/') relativePath.append("../");
    }
    relativePath.append(path2.substr(commonLength));
    // From "a/b" to "a/" nothing is left to append, so "./" stands for the directory itself.
    return relativePath.empty() ? "./" : relativePath;
}

} // namespace Zephrun
