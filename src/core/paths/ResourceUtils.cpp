#include "core/paths/ResourceUtils.h"

#include "platform/objects/Scene.h"
#include "platform/text/Unicode.h"

namespace Zephrun {

std::string ResourceUtils::CurrentSceneName() {
    return std::string(GetResourceLeafName(platform::Scenes::Active().Name()));
}

std::string_view ResourceUtils::GetResourceLeafName(std::string_view resourcePath) {
    const std::size_t slash = resourcePath.rfind('/');
    return slash == resourcePath.npos ? resourcePath : resourcePath.substr(slash + 1);
}

void ResourceUtils::SplitPathAndName(std::string_view fullPath, std::string& path, std::string& name) {
    const std::string whole(fullPath); // copied because it may alias `path` or `name`
    const std::size_t slash = whole.rfind('/');
    const bool hasPath = slash != whole.npos && slash > 0;
    path = hasPath ? whole.substr(0, slash) : "";
    name = hasPath ? whole.substr(slash + 1) : whole;
}

std::string ResourceUtils::CombinePaths(std::string_view path1, std::string_view path2) {
    const bool needsSlash = !path1.empty() && !path2.empty() && !path1.ends_with('/');
    return std::string(path1).append(needsSlash ? "/" : "").append(path2);
}

std::string ResourceUtils::GetPathDifference(std::string_view path1, std::string_view path2) {
    using namespace platform;
    std::size_t at1 = 0, at2 = 0;
    std::size_t parting = 0; // index in path2 just after the last common slash
    while (at1 < path1.size() && at2 < path2.size()) {
        std::size_t next1 = at1, next2 = at2;
        const char32_t character = NextCodePoint(path1, next1);
        if (ToLower(character) != ToLower(NextCodePoint(path2, next2))) break;
        at1 = next1;
        at2 = next2;
        if (character == '/') parting = at2;
    }
    if (at1 == 0) return std::string(path2);
    if (at1 == path1.size() && at2 == path2.size()) return {};

    std::string way;
    for (const char character : path1.substr(at1)) {
        if (character == '/') way.append("../");
    }
    way.append(path2.substr(parting));
    return way.empty() ? "./" : way;
}

} // namespace Zephrun
