#pragma once

#include "platform/window/Touches.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>

namespace platform {

struct Area;

// Modal dialogs like those that a phone shows over an application. They need no scene and no page. The
// application is suspended until the player answers.
class SystemDialogs {
public:
    struct Question {
        std::string Title;
        std::string Text;
        // The labels of the buttons. A dialog without one of them has only the other.
        std::string Yes;
        std::string No;
        // Called after the application is resumed, before its next frame.
        std::function<void(bool yes)> OnAnswered;
        // If set, the dialog takes this answer without waiting for the player.
        std::optional<bool> AutomaticAnswer;
        // If set, the dialog answers yes by itself after this time, and shows the seconds that are left. Its
        // button appears a second late, because it may lie where the player goes on tapping.
        std::optional<double> Seconds;
        // Gives the text most of the screen, for documents.
        bool IsPage = false;
    };

    static SystemDialogs& Get();

    // The current frame still runs to its end. Several questions are shown one after another.
    void Ask(Question question) { m_questions.push_back(std::move(question)); }
    // Returns the question that is waiting for an answer, or null.
    const Question* Current() const { return m_questions.empty() ? nullptr : &m_questions.front(); }

    // While a question is waiting, the window sends touches here instead of to the game.
    Touches& TouchInput() { return m_touches; }
    // Call this between frames. It suspends the application and checks for an answer. The back key means no.
    void Update(bool isBackPressed = false);

    // Rounded up. Empty if the dialog waits for the player.
    std::optional<int> SecondsLeft() const;
    bool ShowsButtons() const;
    // False until the player can have seen the buttons; see ScreenMemory. The back key always works.
    bool TakesTaps() const;

    // The areas of the current dialog, in screen pixels.
    static Area Card();
    static Area Button(bool yes);
    bool IsPressed(bool yes) const { return m_pressed == yes; }

private:
    std::optional<bool> ReadTouches();

    std::deque<Question> m_questions;
    Touches m_touches;
    std::optional<bool> m_pressed;   // the button on which the last touch began
    std::optional<double> m_shownAt; // the real time at which the current dialog appeared
    int m_updates = 0;               // of the current dialog
};

} // namespace platform
