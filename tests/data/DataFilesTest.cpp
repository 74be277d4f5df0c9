#include "app/GameHost.h"
#include "platform/animation/AnimatorGraph.h"
#include "platform/data/DataFile.h"
#include "platform/data/Resources.h"
#include "platform/data/SceneReader.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/files/SettingsFile.h"
#include "platform/interface/Toggle.h"
#include "platform/json/JsonTree.h"
#include "platform/objects/Layers.h"
#include "platform/objects/Scene.h"
#include "platform/sound/SoundClip.h"
#include "presentation/sound/ButtonAudio.h"
#include "shell/LayerNames.h"
#include "standins/server/ServerContent.h"
#include "tests/platform/EngineTest.h"
#include "ui/widgets/UISoundEffect.h"

#include <filesystem>

namespace {

using namespace platform;
using Path = std::filesystem::path;

const Path data = SOURCE_FOLDER "/data";

// A runner's ability names the cues of its model, so it is read only as a part of the character's file.
bool IsPartOfACharacter(const Path& file) {
    return file.parent_path() == data / "templates/abilities" &&
           std::filesystem::exists(data / "templates/runners" / file.filename());
}

// This program does not contain the classes of the debug menu. Its own tests open its pages.
bool IsForDevelopers(const Path& file) { return *file.lexically_relative(data).begin() == "development"; }

class DataFiles : public EngineTest {
protected:
    DataFiles() {
        Zephrun::GameHost::AddDataFolders();
        Layers::SetNames(Zephrun::LayerNames::All);
    }
    ~DataFiles() override { Resources::Reset(); }

    // Reads a file the way the game does, but activates nothing.
    void Read(const Path& file) {
        const std::string folder = file.lexically_relative(data).begin()->string();
        const std::string resource = file.lexically_relative(data).replace_extension();
        if (file.extension() == ".svg" || file.extension() == ".png") {
            if (!Resources::Load<Picture>(resource)) throw DataError("no picture");
        } else if (file.extension() == ".txt") {
            if (!Resources::LoadText(resource)) throw DataError("no text");
        } else if (file.extension() == ".json") {
            if (!JsonTree::Parse(Resources::LoadText(resource).value_or(""))) throw DataError("invalid JSON");
        } else if (folder == "sounds") {
            const bool isLibrary = file.filename() == "instruments.xml";
            if (!isLibrary && !Resources::Load<SoundClip>(resource)) throw DataError("no sound clip");
        } else if (folder == "animators") {
            if (!Resources::Load<AnimatorGraph>(resource)) throw DataError("no animator graph");
        } else if (folder == "scenes") {
            Scene scene(file.stem());
            SceneReader::Read(scene.Name(), scene);
        } else if (folder == "templates" || folder == "Track" || folder == "zones" ||
                   folder == "Characters") {
            Scene scene("test");
            SceneReader::ReadObject(file, scene);
        } else if (folder == "standins") {
            Zephrun::ServerContent::Read(file);
        } else if (folder == "settings.xml") {
            SettingsFile::Load(file);
        } else {
            const ClassInfo* asset = ClassInfo::Find(DataFile(file).Root().name());
            if (!asset || !Resources::Load(*asset, resource)) throw DataError("no data asset");
        }
    }
};

TEST_F(DataFiles, AllLoadWithoutErrors) {
    int count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(data)) {
        if (!entry.is_regular_file() || IsPartOfACharacter(entry.path()) || IsForDevelopers(entry.path()))
            continue;
        ++count;
        try {
            Read(entry.path());
        } catch (const std::exception& error) {
            ADD_FAILURE() << entry.path() << ": " << error.what();
        }
    }
    EXPECT_GT(count, 50);
}

TEST_F(DataFiles, NoButtonOrToggleOfAPageIsSilent) {
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator(data / "scenes/pages")) {
        Scene scene(entry.path().stem());
        SceneReader::Read(scene.Name(), scene);
        for (const Pressable* pressable :
             scene.Roots()[0]->GetAllInSubtree<Pressable>(Object::Include::Inactive)) {
            ++count;
            const Toggle* toggle = pressable->Get<Toggle>();
            EXPECT_TRUE(toggle ? toggle->Get<Zephrun::UISoundEffect>() && !toggle->onClick.IsEmpty()
                               : pressable->Get<Zephrun::ButtonAudio>() != nullptr)
                << scene.Name() << ": \"" << pressable->Name()
                << "\" makes no sound; see ButtonAudio and the template menu/tab";
        }
    }
    EXPECT_GT(count, 20);
}

} // namespace
