#pragma once

#include "platform/input/Key.h"
#include "platform/input/Keystroke.h"

#include <array>
#include <chrono>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include <glm/vec2.hpp>

namespace platform {

class Touches;

// The program's window, with its input and its OpenGL context. The context is current on the thread that
// created the window.
class Window {
public:
    // The size is in desktop points and is reduced to fit the screen. Throws an Error that says what is
    // missing and what to install.
    Window(const std::string& title, glm::ivec2 size);
    ~Window();
    Window(const Window&) = delete;

    // Processes the events since the last call; call it once per frame. Blocks for up to `wait` until an
    // event arrives, which saves CPU time while the window is hidden.
    void ReadEvents(Touches& touches, std::chrono::milliseconds wait = {});
    void Swap();

    glm::ivec2 Size() const { return m_size; }          // in pixels, never 0
    float DotsPerInch() const { return m_dotsPerInch; } // 96 if unknown
    int RefreshRate() const { return m_refreshRate; }   // of the display, in Hz; 60 if unknown
    bool IsHidden() const { return m_hidden; }          // or minimised
    // True while the player uses another window. False before this one first gets the focus.
    bool HasLostFocus() const;
    // Also true after the end of the terminal or of the desktop session.
    bool IsCloseRequested() const { return m_closeRequested; }
    // True if the driver reports that `Swap` waits for the vertical blank.
    bool HasVSync() const { return m_hasVSync; }

    std::span<const Key> PressedKeys() const { return m_pressed; } // in the last call of ReadEvents
    bool IsHeld(Key key) const { return m_held[static_cast<size_t>(key)]; }

    // While this is set, every key but Escape is reported as a keystroke. An input method shows its window
    // next to this position, in pixels.
    void SetTypingPosition(std::optional<glm::vec2> position);
    // Whether the device opens a keyboard on the screen for typing.
    static bool HasScreenKeyboard();
    std::span<const Keystroke> Keystrokes() const { return m_keystrokes; } // in the last call of ReadEvents

    // How far the mouse wheel was turned in the last call of ReadEvents, in notches up and to the right.
    glm::vec2 WheelNotches() const { return m_wheelNotches; }
    glm::vec2 MousePosition() const { return m_mousePosition; } // in pixels; 0, 0 is the bottom left corner

private:
    struct System;
    using Clock = std::chrono::steady_clock;

    void MeasureScreen();
    void Hide(bool hidden, Touches& touches);
    void ReleaseAll(Touches& touches);
    bool IsMouseOutside() const;
    void PressKey(Key key);
    void Compose(const char* text);
    void TypeKey(int keycode, int modifiers);
    glm::vec2 PixelsPerPoint() const;

    std::unique_ptr<System> m_system;
    glm::ivec2 m_size{1, 1};
    float m_dotsPerInch = 96;
    int m_refreshRate = 60;
    bool m_hidden = false;
    std::optional<Clock::time_point> m_absenceStart; // unset while the player uses this window
    bool m_closeRequested = false;
    bool m_hasVSync = false;
    std::vector<Key> m_pressed;
    std::vector<Keystroke> m_keystrokes;
    std::optional<glm::vec2> m_typingPosition;
    bool m_isComposing = false; // the input method handles the keys
    glm::vec2 m_wheelNotches{0};
    glm::vec2 m_mousePosition{0};
    std::array<bool, static_cast<size_t>(Key::Count)> m_held{};
};

} // namespace platform
