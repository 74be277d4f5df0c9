#pragma once

#include "platform/data/Asset.h"

#include <filesystem>
#include <optional>
#include <string_view>

namespace platform {

class Object;

// Loads and caches the authored data in the program's data folders. A resource is named by its path without
// the file extension: "zones/Zone1_data". The result is null if the resource is missing or has another type.
// Errors inside a file are logged with file and line. Paths may come from outside, so ".." and absolute paths
// are rejected.
class Resources {
public:
    static constexpr std::array<std::string_view, 1> xmlExtension{".xml"};

    // Folders added later are searched first.
    static void AddFolder(std::filesystem::path folder);
    // Removes all folders and empties the caches.
    static void Reset();

    template <class T>
    static std::shared_ptr<T> Load(std::string_view path) {
        return std::static_pointer_cast<T>(Load(T::s_class, path));
    }
    static std::shared_ptr<Asset> Load(const ClassInfo& assetClass, std::string_view path);
    // The same, but throws an Error if the file is broken.
    static std::shared_ptr<Asset> Read(const ClassInfo& assetClass, std::string_view path);
    static std::optional<std::string> LoadText(std::string_view path);
    // Returns a template object. It is never active itself; the caller copies it.
    static Object* LoadObject(std::string_view path);

    // Finds the file of a resource, trying each extension in turn.
    static std::optional<std::filesystem::path>
    FindFile(std::string_view path, std::span<const std::string_view> extensions = xmlExtension);
    // Finds a file by name in a data sub-folder, at any depth.
    static std::optional<std::filesystem::path> FindFileRecursively(std::string_view folder,
                                                                    std::string_view fileName);

    // Removes assets from the cache that are no longer referenced elsewhere.
    static void ReleaseUnused();
};

} // namespace platform
