#include "platform/data/Resources.h"

#include "platform/data/FieldReader.h"
#include "platform/data/SceneReader.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "platform/objects/Engine.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_map>

namespace platform {
namespace {

using Path = std::filesystem::path;

struct Folder {
    Path Root;
    std::unordered_map<std::string, std::vector<std::string>> ByName; // all files, also in sub-folders
};

constexpr std::array<std::string_view, 4> textExtensions{"", ".txt", ".json", ".xml"};

std::vector<Folder> s_folders;
std::unordered_map<const ClassInfo*, std::map<std::string, std::shared_ptr<Asset>, std::less<>>> s_assets;
std::map<std::string, Ref<Object>, std::less<>> s_objects; // owned by the engine's template scene

bool IsSafeRelativePath(std::string_view path) {
    if (path.empty() || path.starts_with('/')) return false;
    return std::ranges::none_of(Path(path), [](const Path& part) { return part == ".."; });
}

std::shared_ptr<Asset> ReadAsset(const ClassInfo& assetClass, const Path& path) {
    const DataFile file(path);
    const ClassInfo* found = ClassInfo::Find(file.Root().name());
    if (!found || !found->Factories().MakeAsset) {
        file.Fail(file.Root(), "<" + std::string(file.Root().name()) + "> is not a data asset class");
    }
    if (!found->IsA(assetClass)) return nullptr;
    std::shared_ptr<Asset> asset = found->Factories().MakeAsset();

    // Reading a field loads the asset that it names, so a cycle would overflow the stack.
    static std::set<Path> beingRead;
    if (!beingRead.insert(path).second)
        file.Fail(file.Root(), "the asset refers to itself, directly or through other assets");
    try {
        FieldReader(file).ReadFields(file.Root(), *found, asset.get());
    } catch (...) {
        beingRead.erase(path);
        throw;
    }
    beingRead.erase(path);
    return asset;
}

} // namespace

std::shared_ptr<Asset> LoadAsset(const ClassInfo& assetClass, std::string_view path) {
    return Resources::Load(assetClass, path);
}

void Resources::AddFolder(Path root) {
    Folder folder{std::move(root), {}};
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.Root)) {
        if (entry.is_regular_file()) folder.ByName[entry.path().filename()].push_back(entry.path());
    }
    s_folders.insert(s_folders.begin(), std::move(folder));
}

void Resources::Reset() {
    s_folders.clear();
    s_assets.clear();
    s_objects.clear();
}

std::optional<Path> Resources::FindFile(std::string_view path, std::span<const std::string_view> extensions) {
    if (!IsSafeRelativePath(path)) return std::nullopt;
    for (const Folder& folder : s_folders) {
        for (const std::string_view extension : extensions) {
            Path file = folder.Root / std::string(path).append(extension);
            std::error_code error; // ignored; set when the name is too long
            if (std::filesystem::is_regular_file(file, error)) return file;
        }
    }
    return std::nullopt;
}

std::optional<Path> Resources::FindFileRecursively(std::string_view subFolder, std::string_view fileName) {
    for (const Folder& folder : s_folders) {
        const auto named = folder.ByName.find(std::string(fileName));
        if (named == folder.ByName.end()) continue;
        const std::string root = folder.Root / subFolder / "";
        for (const std::string& file : named->second) {
            if (file.starts_with(root)) return file;
        }
    }
    return std::nullopt;
}

std::shared_ptr<Asset> Resources::Read(const ClassInfo& assetClass, std::string_view path) {
    auto& loaded = s_assets[&assetClass];
    if (const auto known = loaded.find(path); known != loaded.end()) return known->second;
    const ClassFactories& factories = assetClass.Factories();
    std::optional<Path> file = FindFile(path, factories.LoadFile ? factories.FileExtensions : xmlExtension);
    if (!file && !factories.Folder.empty())
        file = FindFile(std::string(factories.Folder).append("/").append(path), factories.FileExtensions);
    if (!file) return nullptr;
    std::shared_ptr<Asset> asset =
        factories.LoadFile ? factories.LoadFile(*file) : ReadAsset(assetClass, *file);
    if (!asset) return nullptr;
    asset->m_name = path;
    return loaded.emplace(path, std::move(asset)).first->second;
}

std::shared_ptr<Asset> Resources::Load(const ClassInfo& assetClass, std::string_view path) {
    try {
        return Read(assetClass, path);
    } catch (const std::exception& error) {
        Console::LogError("\"" + std::string(path) + "\" could not be loaded: " + error.what());
        return nullptr;
    }
}

std::optional<std::string> Resources::LoadText(std::string_view path) {
    const std::optional<Path> file = FindFile(path, textExtensions);
    return file ? Files::ReadText(*file) : std::nullopt;
}

Object* Resources::LoadObject(std::string_view path) {
    const auto known = s_objects.find(path);
    if (known != s_objects.end() && known->second) return known->second.Get();
    const std::optional<Path> file = FindFile(path);
    if (!file) return nullptr;
    try {
        Object& object = SceneReader::ReadObject(*file, Engine::Get().TemplateScene());
        s_objects[std::string(path)] = &object;
        return &object;
    } catch (const std::exception& error) {
        Console::LogError("\"" + std::string(path) + "\" could not be loaded: " + error.what());
        return nullptr;
    }
}

void Resources::ReleaseUnused() {
    for (auto& [assetClass, loaded] : s_assets) {
        std::erase_if(loaded, [](const auto& asset) { return asset.second.use_count() == 1; });
    }
}

} // namespace platform
