#pragma once

#include <array>
#include <chrono>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include <glm/vec2.hpp>

namespace platform {

class Touches;

enum class Key { Left, Right, Up, Down, Space, Escape, W, Count };

// The window of the program, its drawing context (current on the thread that made it) and its input.
class Window {
public:
    // The size is in points of the desktop; it is made smaller where the screen is. Raises an Error whose
    // text says what is missing and what to install.
    Window(const std::string& title, glm::ivec2 size);
    ~Window();
    Window(const Window&) = delete;

    // Once a frame: takes what happened since the last call. Waits up to `wait` for something to happen,
    // which spares the processor while the window is hidden.
    void ReadEvents(Touches& touches, std::chrono::milliseconds wait = {});
    void Swap();

    glm::ivec2 Size() const { return m_size; }          // in pixels, never 0
    float DotsPerInch() const { return m_dotsPerInch; } // 96 when the system does not know
    bool IsHidden() const { return m_hidden; }          // or minimised
    bool IsCloseRequested() const { return m_closeRequested; }
    // Whether the driver says that `Swap` waits for the screen.
    bool HasVSync() const { return m_waitsForScreen; }

    std::span<const Key> PressedKeys() const { return m_pressed; } // since the last call of ReadEvents
    bool IsHeld(Key key) const { return m_held[static_cast<size_t>(key)]; }

private:
    struct System;

    void MeasureScreen();
    void Hide(bool hidden, Touches& touches);
    void PressKey(Key key, Touches& touches);

    std::unique_ptr<System> m_system;
    glm::ivec2 m_size{1, 1};
    float m_dotsPerInch = 96;
    bool m_hidden = false;
    bool m_closeRequested = false;
    bool m_waitsForScreen = false;
    std::vector<Key> m_pressed;
    std::array<bool, static_cast<size_t>(Key::Count)> m_held{};
};

} // namespace platform
