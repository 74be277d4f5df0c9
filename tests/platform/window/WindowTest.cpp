/*
 * Tests how touches turn into phases and how a window turns SDL events into touches, keys,
 * keystrokes and requests to close. The fixture opens a window on the offscreen driver; PushEvent
 * and Press fill SDL's queue, and nothing reaches the window until NextFrame reads it. The last
 * two tests use the x11 driver instead: one with a display that does not exist, one with a server
 * that is killed while the window is open. They change environment variables that the whole
 * process shares, so the former puts them back and the latter runs in a child process.
 */
#include "platform/window/Window.h"
#include "platform/window/Touches.h"

#include "platform/text/Format.h"

#include <SDL2/SDL.h>

#include <csignal>
#include <cstdio>
#include <sys/prctl.h>
#include <unistd.h>

namespace platform {
namespace {

using Phase = Touch::Phase;

TEST(Touches, ReportOnePhasePerFrame) {
    Touches touches;
    // Current shows the same phases until NextFrame is called, so the checks between two calls
    // look at one frame.
    const auto next = [&] {
        touches.NextFrame();
        return touches.Current();
    };
    next();
    touches.Press(0, {10, 10}); // all within one frame
    touches.Move(0, {40, 10});
    touches.Lift(0);
    touches.Press(1, {5, 5});
    ASSERT_EQ(touches.Current().size(), 2u);
    // The move and the lift are held back: finger 0 shows Began at its first position, then Moved
    // by 40 - 10 = 30, then Ended, one phase in each frame.
    EXPECT_EQ(touches.Current()[0].State, Phase::Began);
    EXPECT_EQ(touches.Current()[0].Position, glm::vec2(10, 10));
    EXPECT_EQ(next()[0].State, Phase::Moved);
    EXPECT_EQ(touches.Current()[0].Movement, glm::vec2(30, 0));
    EXPECT_EQ(touches.Current()[1].State, Phase::Stationary);
    EXPECT_EQ(next()[0].State, Phase::Ended);
    EXPECT_EQ(touches.Current()[0].Movement, glm::vec2(0, 0));
    // Finger 0 has gone after its Ended frame, and what is left at index 0 is finger 1.
    ASSERT_EQ(next().size(), 1u);
    // Cancel shows at once, without a new frame, and the finger is dropped with the next one.
    touches.Cancel();
    EXPECT_EQ(touches.Current()[0].State, Phase::Cancelled);
    EXPECT_TRUE(next().empty());
}

// A real window on SDL's offscreen driver. The tests push SDL events to it.
class WindowTest : public testing::Test {
protected:
    // The driver has to be chosen before the fixture creates its first window, since SDL reads the
    // variable when its video part starts.
    static void SetUpTestSuite() { SDL_setenv("SDL_VIDEODRIVER", "offscreen", true); }

    void PushEvent(SDL_Event event) { SDL_PushEvent(&event); }
    void PushEvent(SDL_WindowEventID change) {
        SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = static_cast<Uint8>(change)}};
        PushEvent(event);
    }
    void Press(SDL_Keycode key, Uint32 type = SDL_KEYDOWN) {
        SDL_Event event{.key = {.type = type}};
        event.key.keysym.sym = key;
        PushEvent(event);
    }
    std::span<const Touch> NextFrame() {
        // The touches step on first. In the other order, phases that ReadEvents has just reported
        // would be over before a test sees them.
        m_touches.NextFrame();
        m_window.ReadEvents(m_touches);
        return m_touches.Current();
    }

    Window m_window{"test", {200, 100}};
    Touches m_touches;
};

TEST_F(WindowTest, TurnsTheMouseIntoAFinger) {
    // Takes in the events from opening the window, so that the next frame holds just what the test
    // pushes.
    NextFrame();
    PushEvent({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 20, .y = 10}});
    ASSERT_EQ(NextFrame().size(), 1u);
    EXPECT_EQ(m_touches.Current()[0].FingerId, 0);
    // SDL counts y from the top: in a window 100 high, 10 becomes 100 - 10 = 90. The motion to y =
    // 5 gives 95, hence a movement of +5 below.
    EXPECT_EQ(m_touches.Current()[0].Position, glm::vec2(20, 90)) << "y goes up";
    PushEvent({.motion = {.type = SDL_MOUSEMOTION, .x = 25, .y = 5}});
    EXPECT_EQ(NextFrame()[0].Movement, glm::vec2(5, 5));
    PushEvent(SDL_WINDOWEVENT_MINIMIZED);
    EXPECT_EQ(NextFrame()[0].State, Phase::Cancelled);
    EXPECT_TRUE(m_window.IsHidden());
    PushEvent(SDL_WINDOWEVENT_RESTORED);
    NextFrame();
    EXPECT_FALSE(m_window.IsHidden());
}

TEST_F(WindowTest, GivesEveryClickItsOwnFinger) {
    NextFrame();
    // Press, release and press again arrive in one frame. With a single id the second click would
    // be mixed up with the first, which has yet to report its end.
    for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP, SDL_MOUSEBUTTONDOWN})
        PushEvent({.button = {.type = type, .button = SDL_BUTTON_LEFT}});
    ASSERT_EQ(NextFrame().size(), 2u);
    EXPECT_NE(m_touches.Current()[0].FingerId, m_touches.Current()[1].FingerId);
}

TEST_F(WindowTest, ReportsAKeyAsHeldUntilItIsReleased) {
    Press(SDLK_LEFT);
    NextFrame();
    // No event comes in this frame; the key has to stay held without being repeated.
    NextFrame();
    EXPECT_TRUE(m_window.IsHeld(Key::Left));
    Press(SDLK_LEFT, SDL_KEYUP);
    NextFrame();
    EXPECT_FALSE(m_window.IsHeld(Key::Left));
}

// The release goes to the other window.
TEST_F(WindowTest, LetsGoOfFingersAndKeysWhenItLosesTheFocus) {
    const SDL_Event click{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}};
    PushEvent(click);
    Press(SDLK_LEFT);
    NextFrame();
    EXPECT_FALSE(m_window.HasLostFocus());
    PushEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_EQ(NextFrame()[0].State, Phase::Cancelled);
    EXPECT_FALSE(m_window.IsHeld(Key::Left));
    // A frame without events must not bring the focus back.
    NextFrame();
    EXPECT_TRUE(m_window.HasLostFocus());
    // A click counts as having the focus again, even though no event says that it was gained.
    PushEvent(click);
    NextFrame();
    EXPECT_FALSE(m_window.HasLostFocus());
}

TEST_F(WindowTest, ClosesWithItsTerminal) {
    // By default this signal would end the process. The open window has to catch it and report it
    // as a request to close.
    std::raise(SIGHUP);
    NextFrame();
    EXPECT_TRUE(m_window.IsCloseRequested());
}

TEST_F(WindowTest, ReportsAKeyPressOnceAndACloseRequest) {
    NextFrame();
    Press(SDLK_ESCAPE);
    NextFrame();
    ASSERT_EQ(m_window.PressedKeys().size(), 1u);
    EXPECT_EQ(m_window.PressedKeys()[0], Key::Escape);
    EXPECT_TRUE(m_touches.Current().empty());
    EXPECT_FALSE(m_window.IsCloseRequested());
    PushEvent({.type = SDL_QUIT});
    NextFrame();
    EXPECT_TRUE(m_window.PressedKeys().empty());
    EXPECT_TRUE(m_window.IsCloseRequested());
    EXPECT_GT(m_window.DotsPerInch(), 0);
}

TEST_F(WindowTest, ReportsKeystrokesWhileTextIsTyped) {
    Press(SDLK_LEFT);
    NextFrame();
    // A position starts typing, and it lets go of keys that were held, because their later events
    // belong to the text.
    m_window.SetTypingPosition(glm::vec2(10, 10));
    EXPECT_FALSE(m_window.IsHeld(Key::Left));
    const auto pushText = [&](Uint32 type, const char* text) {
        SDL_Event event{.type = type};
        // Both of SDL's text buffers hold 32 bytes, including the closing null.
        SDL_strlcpy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, text, 32);
        PushEvent(event);
    };
    pushText(SDL_TEXTEDITING, "feng");
    Press(SDLK_RETURN); // chooses the characters
    Press(SDLK_ESCAPE); // would only clear them
    pushText(SDL_TEXTINPUT, "风");
    Press(SDLK_w);
    Press(SDLK_BACKSPACE);
    Press(SDLK_ESCAPE);
    NextFrame();
    std::string typed;
    // Each keystroke becomes the number of its action and its text: 1 for characters being
    // composed, 0 for finished text, 2 for Backspace. Return and the first Escape are missing
    // because the composition takes them, and w because the typed text arrives as an event of its
    // own.
    for (const Keystroke& one : m_window.Keystrokes())
        typed += std::to_string(int(one.What)) + one.Text + " ";
    EXPECT_EQ(typed, "1feng 0风 2 ");
    EXPECT_EQ(m_window.PressedKeys().size(), 1u);

    pushText(SDL_TEXTEDITING, "feng");
    // Losing the focus ends the composition. Otherwise the Backspace would be taken as part of it
    // and would not delete anything.
    PushEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    Press(SDLK_BACKSPACE);
    NextFrame();
    EXPECT_EQ(m_window.Keystrokes().back().What, Keystroke::Action::DeleteBefore);

    // Without a position typing is over, and w is an ordinary key again.
    m_window.SetTypingPosition(std::nullopt);
    Press(SDLK_w);
    NextFrame();
    EXPECT_TRUE(m_window.Keystrokes().empty());
    EXPECT_EQ(m_window.PressedKeys().size(), 1u);
}

TEST(WindowWithoutDisplay, SaysWhatIsMissing) {
    SDL_setenv("SDL_VIDEODRIVER", "x11", true);
    // Copied, because the pointer from SDL_getenv need not survive the change of the variable.
    const std::string display = SDL_getenv("DISPLAY") ? SDL_getenv("DISPLAY") : "";
    SDL_setenv("DISPLAY", ":none", true);
    try {
        const Window window("test", {200, 100});
        ADD_FAILURE() << "opened";
    } catch (const std::exception& error) {
        EXPECT_NE(std::string_view(error.what()).find("xvfb"), std::string_view::npos) << error.what();
    }
    SDL_setenv("DISPLAY", display.c_str(), true);
    // Later windows in this process expect the offscreen driver again.
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", true);
}

// SDL cannot open another display afterwards, so this needs a process of its own.
TEST(WindowDeathTest, ClosesWithItsDisplay) {
    const auto outliveDisplay = [] {
        constexpr unsigned timeout = 60; // in seconds
        // If the window does not notice the loss of its display, the alarm ends the process, and
        // the test fails instead of hanging.
        alarm(timeout);
        int ready[2];
        ASSERT_EQ(pipe(ready), 0);
        const std::string number = ToText(ready[1]);
        const pid_t server = fork();
        if (server == 0) {
            // The kernel kills the server when its parent ends, so an early exit leaves no server
            // behind.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            if (!std::freopen("/dev/null", "w", stderr)) _exit(1); // it lists the displays that are in use
            execlp("Xvfb", "Xvfb", "-displayfd", number.c_str(), "-nolisten", "tcp", nullptr);
            // Reached if Xvfb cannot be started. The child must not return into the test, which
            // the parent is already running.
            _exit(1);
        }
        // With the parent's copy of the writing end closed, read returns 0 if the server dies;
        // otherwise it would wait for ever.
        close(ready[1]);
        std::string display = ":";
        // With -displayfd the server picks a free display and writes its number and a line break
        // once it is ready. Reading up to the break therefore also waits for the server.
        for (char digit = 0; read(ready[0], &digit, 1) == 1 && digit != '\n';) display += digit;
        SDL_setenv("DISPLAY", display.c_str(), true);
        SDL_setenv("SDL_VIDEODRIVER", "x11", true);

        Window window("test", {200, 100});
        Touches touches;
        window.ReadEvents(touches);
        EXPECT_FALSE(window.IsCloseRequested());
        kill(server, SIGKILL);
        while (!window.IsCloseRequested()) {
            // Swapping makes the window talk to the server, which is how a lost connection shows.
            window.Swap();
            window.ReadEvents(touches);
        }
    };
    // In this style the child starts the test program anew instead of going on with a copy of this
    // process and the SDL state in it.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The exit code carries the result of the checks made in the child, and the pattern asks for
    // an empty error output. An exit forced by Xlib, which uses code 1, fails as well.
    EXPECT_EXIT((outliveDisplay(), _exit(HasFailure())), testing::ExitedWithCode(0), "^$");
}

} // namespace
} // namespace platform
