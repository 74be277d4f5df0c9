/*
 * Provides the fixture for tests of interface elements: an engine with the interface module, a
 * pointer system and a scene made from markup. Show writes the elements into a scene file in a
 * temporary folder, loads it and runs one frame, so that the layout is done when it returns.
 * Gestures of TouchDriver come in through the two private overrides.
 */
#pragma once

#include "platform/data/Resources.h"
#include "platform/input/Input.h"
#include "platform/interface/Graphic.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/interface/PointerSystem.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "tests/TestFolder.h"
#include "tests/TouchDriver.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

// An engine with only the interface module, for tests of single elements. TouchDriver lists the gestures.
class InterfaceTest : public EngineTest, protected TouchDriver {
protected:
    explicit InterfaceTest(platform::Renderer* renderer = nullptr) {
        m_engine.AddModule<platform::InterfaceModule>(renderer);
        platform::Object::Make("pointers").Add<platform::PointerSystem>();
    }
    // Resources are shared by all tests of the process, so the folders added by Show must not
    // outlast the fixture.
    ~InterfaceTest() override { platform::Resources::Reset(); }

    // Shows the elements, written as in a layout file, on a new canvas.
    void Show(const std::string& elements) {
        std::filesystem::create_directories(m_folder / "scenes");
        // The stream is a temporary that closes at the end of this statement, so the file is
        // complete before it is loaded.
        std::ofstream(m_folder / "scenes/test.xml")
            << "<scene><object name='camera'><Camera isOrthographic='true' layers='0'/></object>"
            << "<canvas camera='camera'>" << elements << "</canvas></scene>";
        // Forgets the folders of an earlier Show in the same test; both are therefore added again.
        platform::Resources::Reset();
        platform::Resources::AddFolder(SOURCE_FOLDER "/data");
        platform::Resources::AddFolder(m_folder.Path());
        // A failed assertion returns from Show but not from the test that called it.
        ASSERT_TRUE(platform::Scenes::Load("test"));
        RunFrames(1);
    }

private:
    // Gestures advance by one frame at a time and feed the same device that the engine reads its
    // touches from.
    void RunFrame() override { RunFrames(1); }
    platform::Touches& TouchTarget() override { return platform::Input::Device(); }

    const TestFolder m_folder;
};
