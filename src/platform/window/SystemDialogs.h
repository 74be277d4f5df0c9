#pragma once

#include "platform/window/Touches.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>

namespace platform {

struct Area;

// What a phone puts over an application: a question with two buttons. It needs no scene and no page, and the
// application is suspended until it is answered.
class SystemDialogs {
public:
    struct Question {
        std::string Title;
        std::string Text;
        std::string Yes;
        std::string No;
        // Runs once the application is resumed, before its next frame.
        std::function<void(bool yes)> OnAnswered;
        // In place of a player's.
        std::optional<bool> AutomaticAnswer;
    };

    static SystemDialogs& Get();

    // The frame that asks runs to its end. Several questions come one after the other.
    void Ask(Question question) { m_questions.push_back(std::move(question)); }
    // None unless one waits for its answer.
    const Question* Current() const { return m_questions.empty() ? nullptr : &m_questions.front(); }

    // While a question waits, the window tells the player's touches here and not to the game.
    Touches& TouchInput() { return m_fingers; }
    // Between two frames: suspends the application and looks for the answer. The back key says no.
    void Update(bool isBackPressed = false);

    // In pixels of the screen.
    static Area Card();
    static Area Button(bool yes);
    bool IsPressed(bool yes) const { return m_pressed == yes; }

private:
    std::optional<bool> ReadFingers();

    std::deque<Question> m_questions;
    Touches m_fingers;
    std::optional<bool> m_pressed; // the button that the last finger came down on
};

} // namespace platform
