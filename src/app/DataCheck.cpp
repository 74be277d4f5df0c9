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
#include "platform/world/Model.h"
#include "standins/server/ServerContent.h"

#include <algorithm>
#include <chrono>

namespace Zephrun {

using namespace platform;

DataCheck::DataCheck(const std::filesystem::path& data, std::string_view firstScene) : m_data(data) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(data)) {
        const std::filesystem::path file = entry.path().lexically_relative(data);
        if (entry.is_regular_file() && IsReadAlone(file)) m_files.push_back(file);
    }
    std::ranges::stable_partition(m_files, [&](const std::filesystem::path& file) {
        return *file.begin() != "scenes" || file.stem() != firstScene;
    });
}

void DataCheck::ReadFor(double seconds) {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    do {
        ReadNext();
    } while (!IsComplete() && std::chrono::duration<double>(Clock::now() - start).count() < seconds);
}

void DataCheck::ReadNext() {
    const std::filesystem::path file = std::move(m_files.back());
    m_files.pop_back();
    Read(file);
}

bool DataCheck::IsReadAlone(const std::filesystem::path& file) const {
    // An editor may leave files of its own.
    constexpr std::string_view extensions[] = {".xml", ".svg", ".png", ".json"};
    if (std::ranges::count(extensions, file.extension().string()) == 0) return false;
    // GameHost has read the settings, the build reads the instruments, and players have no debug menu.
    if (file == "settings.xml" || file.filename() == "instruments.xml" || *file.begin() == "development")
        return false;
    // A runner's ability names the cues of its model, so it is read as a part of the character's file.
    return file.parent_path() != "templates/abilities" ||
           !std::filesystem::exists(m_data / "templates/runners" / file.filename());
}

void DataCheck::Read(const std::filesystem::path& file) const {
    const std::filesystem::path path = m_data / file;
    const std::string folder = *file.begin();
    const std::string resource = std::filesystem::path(file).replace_extension();
    bool isRead = true;
    std::string_view problem = "the file is not what its folder holds";
    if (folder == "pictures") {
        isRead = Resources::Read(Picture::s_class, resource) != nullptr;
    } else if (folder == "sounds") {
        problem = "the build has not made the sound";
        isRead = Resources::Read(SoundClip::s_class, resource) != nullptr;
    } else if (folder == "models") {
        Model::Build(path);
    } else if (folder == "animators") {
        isRead = Resources::Read(AnimatorGraph::s_class, resource) != nullptr;
    } else if (folder == "scenes") {
        Scene scene(path.stem());
        SceneReader::Read(scene.Name(), scene);
    } else if (folder == "templates" || folder == "Track" || folder == "zones" || folder == "Characters") {
        Scene scene("check");
        SceneReader::ReadObject(path, scene);
    } else if (folder == "standins") {
        ServerContent::Read(path);
    } else if (file.extension() == ".json") {
        problem = "the file is not valid JSON";
        isRead = JsonTree::Parse(Resources::LoadText(resource).value_or("")).has_value();
    } else {
        const DataFile content(path);
        const ClassInfo* const asset = ClassInfo::Find(content.Root().name());
        if (!asset || !Resources::Read(*asset, resource))
            content.Fail(content.Root(), Format("<{0}> is not a data asset class", content.Root().name()));
    }
    if (!isRead) throw DataError(Format("{0}: {1}", path.string(), problem));
}

} // namespace Zephrun
