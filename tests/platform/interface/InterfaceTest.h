#pragma once

#include "platform/data/Resources.h"
#include "platform/input/Input.h"
#include "platform/interface/Graphic.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/interface/PointerSystem.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

// A fixture for the interface without a window. A test touches visible elements by name and reads the texts
// back.
class InterfaceTest : public EngineTest {
protected:
    explicit InterfaceTest(platform::Renderer* renderer = nullptr) {
        m_engine.AddModule<platform::InterfaceModule>(renderer);
        platform::Object::Make("pointers").Add<platform::PointerSystem>();
    }
    ~InterfaceTest() override { platform::Resources::Reset(); }

    // Shows the elements, written as in a layout file, on a new canvas.
    void Show(const std::string& elements) {
        std::filesystem::create_directories(m_folder / "scenes");
        std::ofstream(m_folder / "scenes/test.xml")
            << "<scene><object name='camera'><Camera isOrthographic='true' layers='0'/></object>"
            << "<canvas camera='camera'>" << elements << "</canvas></scene>";
        platform::Resources::Reset();
        platform::Resources::AddFolder(SOURCE_FOLDER "/data");
        platform::Resources::AddFolder(m_folder.Path());
        ASSERT_TRUE(platform::Scenes::Load("test"));
        RunFrames(1);
    }

    // Taps the centre of the topmost element with this name.
    void Tap(std::string_view name) { Drag(name, {0, 0}); }
    // Like `Tap`, but the finger moves by `offset` pixels before it is lifted.
    void Drag(std::string_view name, const glm::vec2& offset) {
        Press(name);
        Move(offset);
        Lift();
    }
    void Press(std::string_view name) {
        const std::optional<glm::vec2> middle = FindMiddle(name);
        ASSERT_TRUE(middle) << "no \"" << name << "\" is visible";
        m_finger = *middle;
        platform::Input::Device().Press(0, m_finger);
        RunFrames(1);
    }
    // `offset` is relative to the point that was pressed.
    void Move(const glm::vec2& offset) {
        platform::Input::Device().Move(0, m_finger + offset);
        RunFrames(1);
    }
    void Lift() {
        platform::Input::Device().Lift(0);
        RunFrames(2);
    }

    // Returns the texts back to front.
    static std::vector<std::string> VisibleTexts() {
        std::vector<std::string> texts;
        platform::Canvas::VisitAll(
            [&](platform::Graphic& graphic, const platform::InheritedState& inherited) {
                const auto* text = dynamic_cast<const platform::Text*>(&graphic);
                if (text && !text->text.empty() && (text->color * inherited.Tint).A > 0)
                    texts.push_back(text->text);
            });
        return texts;
    }

private:
    static std::optional<glm::vec2> FindMiddle(std::string_view name) {
        std::optional<glm::vec2> middle;
        platform::Canvas::VisitAll(
            [&](platform::Graphic& graphic, const platform::InheritedState& inherited) {
                if (graphic.Name() != name) return;
                const platform::Area area = graphic.Get<platform::Rectangle>()->LocalArea();
                middle = inherited.Canvas->ToPixels(graphic.Owner()) * glm::vec3(area.Center(), 1);
            });
        return middle;
    }

    const TestFolder m_folder;
    glm::vec2 m_finger{0};
};
