#pragma once

#include "platform/data/Asset.h"

#include <filesystem>
#include <optional>
#include <string_view>

namespace platform {

class Object;

// The authored data under the program's data folder, found by path without ending: "zones/Zone1_data". What
// is missing or of another type gives none; what is wrong inside a file is logged with its place. Names may
// come from outside, so ".." and absolute paths are refused.
class Resources {
public:
    static constexpr std::array<std::string_view, 1> xmlExtension{".xml"};

    // Folders added later are searched first.
    static void AddFolder(std::filesystem::path folder);
    static void Reset();

    template <class T>
    static std::shared_ptr<T> Load(std::string_view path) {
        return std::static_pointer_cast<T>(Load(T::s_class, path));
    }
    static std::shared_ptr<Asset> Load(const ClassInfo& assetClass, std::string_view path);
    static std::optional<std::string> LoadText(std::string_view path);
    // A template that is never active itself; callers copy it.
    static Object* LoadObject(std::string_view path);

    // The file of a resource, with one of the endings; none when there is none.
    static std::optional<std::filesystem::path>
    FindFile(std::string_view path, std::span<const std::string_view> extensions = xmlExtension);
    // The file of this name anywhere below a folder of the data.
    static std::optional<std::filesystem::path> FindFileRecursively(std::string_view folder,
                                                                    std::string_view fileName);

    // Loaded data that nobody uses may go.
    static void ReleaseUnused();
};

} // namespace platform
