#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

namespace platform {
class Touches;
}

// Simulates touches and reads the screen, without a window. Each gesture runs the frames that it takes.
// Images, texts and buttons are addressed by name. If several are visible the topmost one counts, and if none
// is the call throws.
class TouchDriver {
public:
    enum class Direction { Left, Right, Up, Down };

    // Touches the element's centre. Whatever covers that point gets the touch, as it would from a player. An
    // element that has just appeared takes no taps, so this runs frames until the player can have seen it,
    // and read it if it has a ReadingTime.
    void Tap(std::string_view name) { TapAt(AimAt(name)); }
    // Taps at once.
    void TapAt(const glm::vec2& pixel) { DragFrom(pixel, {0, 0}); }
    // Offsets are in pixels; y points up.
    void Drag(std::string_view name, const glm::vec2& offset) { DragFrom(AimAt(name), offset); }
    // Starts in the middle of the screen and covers a quarter of its width.
    void Swipe(Direction direction);

    // The steps of a gesture. The offset counts from where the finger went down.
    void Press(std::string_view name) { PressAt(AimAt(name)); }
    void Move(const glm::vec2& offset);
    void Lift();

    // Types into the field that has the focus, and runs a frame. "\n" is Enter and "\b" deletes a character.
    void TypeText(std::string_view text);

    // From back to front.
    static std::vector<std::string> VisibleTexts();
    static bool IsVisible(std::string_view name);
    struct VisibleButton {
        std::string Name;
        glm::vec2 Center;
    };
    // The buttons on the screen, from back to front. Others may cover them.
    static std::vector<VisibleButton> VisibleButtons();

protected:
    ~TouchDriver() = default;

    virtual void RunFrame() = 0;
    virtual platform::Touches& TouchTarget() = 0;

private:
    static glm::vec2 CenterOf(std::string_view name);
    glm::vec2 AimAt(std::string_view name);
    void PressAt(const glm::vec2& pixel);
    void DragFrom(const glm::vec2& pixel, const glm::vec2& offset);

    glm::vec2 m_pressedAt{0};
};
