/*
 * Holds the caret and the waiting keystrokes in the engine's state, between the window that adds
 * to the queue and the text field that empties it.
 */
#include "platform/input/Typing.h"

#include "platform/objects/Engine.h"

namespace platform {
namespace {

struct TypingState {
    std::optional<glm::vec2> CaretPosition;
    std::vector<Keystroke> Keystrokes;
};

} // namespace

std::optional<glm::vec2> Typing::CaretPosition() { return Engine::State<TypingState>().CaretPosition; }

void Typing::SetCaretPosition(std::optional<glm::vec2> position) {
    Engine::State<TypingState>().CaretPosition = position;
}

void Typing::Press(Keystroke keystroke) {
    Engine::State<TypingState>().Keystrokes.push_back(std::move(keystroke));
}

std::vector<Keystroke> Typing::TakeKeystrokes() {
    // Leaves an empty queue behind, so a keystroke is handed out once.
    return std::exchange(Engine::State<TypingState>().Keystrokes, {});
}

} // namespace platform
