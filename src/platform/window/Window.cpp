#include "platform/window/Window.h"

#include <SDL2/SDL.h>

#include "platform/Errors.h"
#include "platform/window/Touches.h"
#include "platform/window/X11.h"

#include <csignal>
#include <map>

namespace platform {
namespace {

// If the focus follows the mouse, a swipe that ends outside of the window takes the focus away. The player
// has this long to come back for the next swipe.
constexpr std::chrono::seconds returnTime(1);

std::optional<Key> FindKey(SDL_Keycode code) {
    switch (code) {
    case SDLK_LEFT:
        return Key::Left;
    case SDLK_RIGHT:
        return Key::Right;
    case SDLK_UP:
        return Key::Up;
    case SDLK_DOWN:
        return Key::Down;
    case SDLK_SPACE:
        return Key::Space;
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        return Key::Escape;
    case SDLK_w:
        return Key::W;
    default:
        return std::nullopt;
    }
}

std::optional<Keystroke::Action> FindAction(SDL_Keycode code) {
    using enum Keystroke::Action;
    switch (code) {
    case SDLK_BACKSPACE:
        return DeleteBefore;
    case SDLK_DELETE:
        return DeleteAfter;
    case SDLK_LEFT:
        return MoveLeft;
    case SDLK_RIGHT:
        return MoveRight;
    case SDLK_HOME:
        return MoveToStart;
    case SDLK_END:
        return MoveToEnd;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Submit;
    default:
        return std::nullopt;
    }
}

// Without a desktop, SDL falls back to an invisible window. Accept that only if it was asked for.
bool HasDisplay() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return (driver != "offscreen" && driver != "dummy") || SDL_getenv("SDL_VIDEODRIVER");
}

} // namespace

struct Window::System {
    SDL_Window* Handle = nullptr;
    SDL_GLContext Context = nullptr;
    // Every touch gets a new id. A lifted finger is listed for a few more frames, and the next touch must not
    // look like its continuation.
    int NextFinger = 0;
    int MouseFinger = -1;
    std::map<SDL_FingerID, int> Fingers; // the touches that are down
    bool IsDisplayLost = false;

    ~System() {
        if (IsDisplayLost) return; // see X11.h
        X11::WatchDisplay(Handle, nullptr);
        if (Context) SDL_GL_DeleteContext(Context);
        if (Handle) SDL_DestroyWindow(Handle);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    int IdOf(SDL_FingerID finger) {
        const auto [entry, isNew] = Fingers.try_emplace(finger, NextFinger);
        if (isNew) ++NextFinger;
        return entry->second;
    }
};

Window::Window(const std::string& title, glm::ivec2 size) : m_system(std::make_unique<System>()) {
    X11::IgnoreErrors();
    // Wayland needs this folder.
    if (!SDL_getenv("XDG_RUNTIME_DIR")) SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0 || !HasDisplay()) {
        throw Error(
            "There is no display to open a window on: start the game inside a desktop session, or through "
            "xvfb-run from the package xvfb.");
    }
    // SDL turns only an interrupt and the request to end into a closed window, not the end of the terminal.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // the renderer has its own depth buffer

    SDL_Rect screen{};
    constexpr int titleBar = 40;
    if (SDL_GetDisplayUsableBounds(0, &screen) == 0 && screen.h > titleBar) {
        const float fit = std::min({1.0f, float(screen.w) / size.x, float(screen.h - titleBar) / size.y});
        size = glm::ivec2(glm::vec2(size) * fit);
    }
    m_system->Handle =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                         SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (m_system->Handle) m_system->Context = SDL_GL_CreateContext(m_system->Handle);
    if (!m_system->Context) {
        throw Error("The graphics driver offers no OpenGL 3.3 (" + std::string(SDL_GetError()) +
                    "): install the package libgl1-mesa-dri.");
    }
    X11::WatchDisplay(m_system->Handle, &m_system->IsDisplayLost);
    SDL_StopTextInput(); // otherwise an input method would take the keys of the game
    m_hasVSync = SDL_GL_SetSwapInterval(1) == 0;
    m_pressed.reserve(8);
    MeasureScreen();
}

Window::~Window() = default;

void Window::ReadEvents(Touches& touches, std::chrono::milliseconds wait) {
    m_pressed.clear();
    m_keystrokes.clear();
    m_wheelNotches = {0, 0};
    if (wait.count() > 0) SDL_WaitEventTimeout(nullptr, static_cast<int>(wait.count()));

    const glm::vec2 pixelsPerPoint = PixelsPerPoint();
    const auto mouse = [&](int x, int y) {
        return glm::vec2(x * pixelsPerPoint.x, m_size.y - y * pixelsPerPoint.y);
    };
    const auto finger = [&](const SDL_TouchFingerEvent& touch) {
        return glm::vec2(touch.x * m_size.x, (1 - touch.y) * m_size.y);
    };

    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        // Not every desktop gives the focus to a window that is used.
        if (event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN || event.type == SDL_KEYDOWN)
            m_absenceStart.reset();
        switch (event.type) {
        case SDL_QUIT:
            m_closeRequested = true;
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) MeasureScreen();
            if (event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED) MeasureScreen();
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) m_absenceStart.reset();
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                m_absenceStart = Clock::now() + (IsMouseOutside() ? returnTime : Clock::duration::zero());
                ReleaseAll(touches);
                Compose(""); // not every input method does
            }
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) Hide(true, touches);
            if (event.window.event == SDL_WINDOWEVENT_HIDDEN) Hide(true, touches);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) Hide(false, touches);
            if (event.window.event == SDL_WINDOWEVENT_SHOWN) Hide(false, touches);
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT) {
                touches.Lift(m_system->MouseFinger); // in case the release was never reported
                m_system->MouseFinger = m_system->NextFinger++;
                touches.Press(m_system->MouseFinger, mouse(event.button.x, event.button.y));
            }
            break;
        case SDL_MOUSEMOTION:
            m_mousePosition = mouse(event.motion.x, event.motion.y);
            touches.Move(m_system->MouseFinger, m_mousePosition);
            break;
        case SDL_MOUSEWHEEL:
            m_wheelNotches += glm::vec2(event.wheel.preciseX, event.wheel.preciseY);
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) touches.Lift(m_system->MouseFinger);
            break;
        case SDL_FINGERDOWN:
            touches.Press(m_system->IdOf(event.tfinger.fingerId), finger(event.tfinger));
            break;
        case SDL_FINGERMOTION:
            touches.Move(m_system->IdOf(event.tfinger.fingerId), finger(event.tfinger));
            break;
        case SDL_FINGERUP:
            touches.Lift(m_system->IdOf(event.tfinger.fingerId));
            m_system->Fingers.erase(event.tfinger.fingerId);
            break;
        case SDL_TEXTINPUT:
            m_isComposing = false;
            if (m_typingPosition) m_keystrokes.push_back({Keystroke::Action::Insert, event.text.text});
            break;
        case SDL_TEXTEDITING:
            Compose(event.edit.text);
            break;
        case SDL_TEXTEDITING_EXT:
            Compose(event.editExt.text);
            SDL_free(event.editExt.text);
            break;
        case SDL_KEYDOWN:
            if (m_isComposing) break; // Escape, too, belongs to the input method
            if (const auto key = FindKey(event.key.keysym.sym); m_typingPosition && key != Key::Escape)
                TypeKey(event.key.keysym.sym, event.key.keysym.mod);
            else if (key && !event.key.repeat)
                PressKey(*key);
            break;
        case SDL_KEYUP:
            if (const auto key = FindKey(event.key.keysym.sym)) m_held[static_cast<size_t>(*key)] = false;
            break;
        default:
            break;
        }
    }
    if (m_system->IsDisplayLost) m_closeRequested = true;
}

void Window::Swap() { SDL_GL_SwapWindow(m_system->Handle); }

void Window::MeasureScreen() {
    SDL_GL_GetDrawableSize(m_system->Handle, &m_size.x, &m_size.y);
    m_size = glm::max(m_size, glm::ivec2(1));
    float dots = 0;
    const int display = std::max(SDL_GetWindowDisplayIndex(m_system->Handle), 0);
    m_dotsPerInch = SDL_GetDisplayDPI(display, &dots, nullptr, nullptr) == 0 && dots > 0 ? dots : 96;
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(display, &mode);
    m_refreshRate = mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

void Window::Hide(bool hidden, Touches& touches) {
    m_hidden = hidden;
    if (hidden) ReleaseAll(touches);
}

// The fingers and keys that are down may be lifted elsewhere, which this window would never hear of.
void Window::ReleaseAll(Touches& touches) {
    touches.Cancel();
    m_held.fill(false);
}

bool Window::HasLostFocus() const { return m_absenceStart && Clock::now() >= *m_absenceStart; }

// The mouse is only reported there while a button is down.
bool Window::IsMouseOutside() const {
    return m_mousePosition != glm::clamp(m_mousePosition, glm::vec2(0), glm::vec2(m_size));
}

void Window::SetTypingPosition(std::optional<glm::vec2> position) {
    if (position == m_typingPosition) return;
    if (position) {
        const glm::vec2 points = glm::vec2(position->x, m_size.y - position->y) / PixelsPerPoint();
        const SDL_Rect caret{static_cast<int>(points.x), static_cast<int>(points.y), 1, 1};
        SDL_SetTextInputRect(&caret);
    }
    if (position.has_value() != m_typingPosition.has_value()) {
        position ? SDL_StartTextInput() : SDL_StopTextInput();
        m_isComposing = false;
        m_held.fill(false);
    }
    m_typingPosition = position;
}

bool Window::HasScreenKeyboard() { return SDL_HasScreenKeyboardSupport(); }

void Window::Compose(const char* text) {
    if (!m_typingPosition) return;
    m_isComposing = *text != '\0';
    m_keystrokes.push_back({Keystroke::Action::Compose, text});
}

void Window::TypeKey(int keycode, int modifiers) {
    if (const auto action = FindAction(keycode)) {
        m_keystrokes.push_back({*action});
    } else if (keycode == SDLK_v && (modifiers & (KMOD_CTRL | KMOD_GUI))) {
        char* const clipboard = SDL_GetClipboardText();
        m_keystrokes.push_back({Keystroke::Action::Insert, clipboard});
        SDL_free(clipboard);
    }
}

glm::vec2 Window::PixelsPerPoint() const {
    int width = 1, height = 1;
    SDL_GetWindowSize(m_system->Handle, &width, &height);
    return glm::vec2(m_size) / glm::vec2(std::max(width, 1), std::max(height, 1));
}

void Window::PressKey(Key key) {
    m_pressed.push_back(key);
    m_held[static_cast<size_t>(key)] = true;
}

} // namespace platform
