/*
 * Reads the game's real data folder instead of samples made for the test. One test loads
 * everything through DataCheck, the other builds each page scene and looks for controls without a
 * sound. Both count what they visited, because a wrong path or an empty folder would otherwise
 * pass unnoticed.
 */
#include "app/DataCheck.h"
#include "app/GameHost.h"
#include "platform/data/Resources.h"
#include "platform/data/SceneReader.h"
#include "platform/interface/Toggle.h"
#include "platform/objects/Layers.h"
#include "platform/objects/Scene.h"
#include "presentation/sound/ButtonAudio.h"
#include "shell/LayerNames.h"
#include "tests/platform/EngineTest.h"
#include "ui/widgets/UISoundEffect.h"

#include <filesystem>

namespace {

using namespace platform;
using Path = std::filesystem::path;

const Path data = SOURCE_FOLDER "/data";

class DataFiles : public EngineTest {
protected:
    DataFiles() {
        Zephrun::GameHost::AddDataFolders();
        Layers::SetNames(Zephrun::LayerNames::All);
    }
    ~DataFiles() override { Resources::Reset(); }
};

TEST_F(DataFiles, AllLoadWithoutErrors) {
    Zephrun::DataCheck check(data, "start");
    int count = 0;
    for (; !check.IsComplete(); ++count) {
        // Catching here lets one run report every broken file. ReadNext has to move on even when
        // it throws, or the loop would not end.
        try {
            check.ReadNext();
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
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
            // A toggle needs both a sound effect and a listener on onClick; any other pressable
            // needs a ButtonAudio.
            EXPECT_TRUE(toggle ? toggle->Get<Zephrun::UISoundEffect>() && !toggle->onClick.IsEmpty()
                               : pressable->Get<Zephrun::ButtonAudio>() != nullptr)
                << scene.Name() << ": \"" << pressable->Name()
                << "\" makes no sound; see ButtonAudio and the template menu/tab";
        }
    }
    EXPECT_GT(count, 20);
}

} // namespace
