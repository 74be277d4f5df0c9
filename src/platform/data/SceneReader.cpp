#include "platform/data/SceneReader.h"

#include "platform/Errors.h"
#include "platform/data/FieldReader.h"
#include "platform/data/Resources.h"
#include "platform/data/TreeReader.h"
#include "platform/objects/Scene.h"

namespace platform {
namespace {

std::optional<std::filesystem::path> FileOfScene(std::string_view scene) {
    return Resources::FindFileRecursively("scenes", std::string(scene).append(".xml"));
}

} // namespace

bool SceneReader::Exists(std::string_view scene) { return FileOfScene(scene).has_value(); }

void SceneReader::Read(std::string_view scene, Scene& into) {
    const std::optional<std::filesystem::path> path = FileOfScene(scene);
    if (!path) throw DataError("there is no scene \"" + std::string(scene) + "\"");
    const DataFile file(*path);
    TreeReader reader(file, into);
    // The root element is either <scene>, which contains the root objects, or the only root object.
    if (std::string_view(file.Root().name()) == "scene")
        reader.ReadChildren(file.Root(), nullptr);
    else
        reader.ReadObject(file.Root(), nullptr);
    reader.Resolve();
}

Object& SceneReader::ReadObject(const std::filesystem::path& path, Scene& into) {
    const DataFile file(path);
    TreeReader reader(file, into);
    Object& object = reader.ReadObject(file.Root(), nullptr);
    reader.Resolve();
    return object;
}

bool SceneReader::ExtendKind(std::string_view element, const ClassInfo& component) {
    TreeReader::KindExtensions().emplace_back(element, &component);
    return true;
}

bool SceneReader::AddKind(Kind kind) {
    TreeReader::Kinds().push_back(std::move(kind));
    return true;
}

void SceneReader::SetBinder(Binder binder) { TreeReader::CurrentBinder() = binder; }

} // namespace platform
