#pragma once

#include "core/Platform.h"
#include "platform/data/Resources.h"
#include "platform/objects/Scene.h"
#include "shell/time/TimeDelta.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

// A fixture for tests that write their own layout files.
class LayoutTest : public EngineTest {
protected:
    LayoutTest() {
        std::filesystem::create_directories(m_folder / "scenes");
        platform::Object::Make("time").Add<Zephrun::TimeDelta>();
    }
    ~LayoutTest() override { platform::Resources::Reset(); }

    // Writes the file of a scene, such as "s_menu_landing", and makes it loadable.
    void WriteScene(const std::string& scene, const std::string& text) {
        std::ofstream(m_folder / ("scenes/" + scene + ".xml")) << text;
        platform::Resources::Reset();
        platform::Resources::AddFolder(m_folder.Path());
    }

    TestFolder m_folder;
};
