#include "app/DataCheck.h"

#include "platform/Errors.h"
#include "platform/animation/AnimatorGraph.h"
#include "platform/data/DataFile.h"
#include "platform/data/Resources.h"
#include "platform/data/SceneReader.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/json/JsonTree.h"
#include "platform/objects/Scene.h"
#include "platform/sound/SoundClip.h"
#include "platform/text/Format.h"
#include "shell/PQBuildConfiguration.h"
#include "standins/server/ServerContent.h"

#include <algorithm>

namespace Zephrun {

using namespace platform;

DataCheck::DataCheck(const std::filesystem::path& data, std::string_view firstScene) {
    AddFolder(data);
    if (PQBuildConfiguration::IsForDevelopers()) AddFolder(data / "development");
    std::ranges::stable_partition(m_files, [&](const File& file) {
        return *file.Name.begin() != "scenes" || file.Name.stem() != firstScene;
    });
}

void DataCheck::AddFolder(const std::filesystem::path& folder) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        File file{folder, entry.path().lexically_relative(folder)};
        if (entry.is_regular_file() && IsReadAlone(file)) m_files.push_back(std::move(file));
    }
}

void DataCheck::ReadFor(std::chrono::microseconds time) {
    const auto end = std::chrono::steady_clock::now() + time;
    do {
        ReadNext();
    } while (!IsComplete() && std::chrono::steady_clock::now() < end);
}

void DataCheck::ReadNext() {
    const File file = std::move(m_files.back());
    m_files.pop_back();
    Read(file);
}

bool DataCheck::IsReadAlone(const File& file) {
    const std::filesystem::path& name = file.Name;
    // GameHost has read the settings, and the build reads the instruments.
    if (name == "settings.xml" || name.filename() == "instruments.xml" || *name.begin() == "development")
        return false;
    // A runner's ability names the cues of its model, so it is read as a part of the character's file.
    return name.parent_path() != "templates/abilities" ||
           !std::filesystem::exists(file.Folder / "templates/runners" / name.filename());
}

void DataCheck::Read(const File& file) {
    const std::filesystem::path path = file.Folder / file.Name;
    const std::string extension = path.extension();
    const std::string folder = *file.Name.begin();
    const std::string resource = std::filesystem::path(file.Name).replace_extension();
    bool isRead = true;
    std::string_view problem = "the file is not what its folder holds";
    if (folder == "pictures") {
        isRead = Resources::Read(Picture::s_class, resource) != nullptr;
    } else if (folder == "sounds") {
        problem = "the build has not made the sound";
        isRead = Resources::Read(SoundClip::s_class, resource) != nullptr;
    } else if (folder == "animators") {
        isRead = Resources::Read(AnimatorGraph::s_class, resource) != nullptr;
    } else if (folder == "scenes") {
        Scene scene(path.stem());
        SceneReader::Read(scene.Name(), scene);
    } else if (folder == "templates" || folder == "Track" || folder == "zones" || folder == "Characters") {
        Scene scene("check");
        SceneReader::ReadObject(path, scene);
    } else if (folder == "standins") {
        if (extension == ".xml") ServerContent::Read(path);
    } else if (extension == ".json") {
        problem = "the file is not valid JSON";
        isRead = JsonTree::Parse(Resources::LoadText(resource).value_or("")).has_value();
    } else if (extension == ".xml") {
        const DataFile content(path);
        const ClassInfo* const asset = ClassInfo::Find(content.Root().name());
        if (!asset || !Resources::Read(*asset, resource))
            content.Fail(content.Root(), Format("<{0}> is not a data asset class", content.Root().name()));
    }
    if (!isRead) throw DataError(Format("{0}: {1}", path.string(), problem));
}

} // namespace Zephrun
