#include "platform/window/SystemDialogs.h"

#include "platform/input/Input.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Engine.h"
#include "platform/window/Screen.h"

namespace platform {
namespace {

// The arguments are in interface units, relative to the centre of the screen.
Area ToPixels(const glm::vec2& center, const glm::vec2& size) {
    const glm::vec2 screenCenter = glm::vec2(Screen::Size()) / 2.0f;
    return {screenCenter + (center - size / 2.0f) * Canvas::PixelsPerUnit(),
            screenCenter + (center + size / 2.0f) * Canvas::PixelsPerUnit()};
}

std::optional<bool> ButtonAt(const glm::vec2& position) {
    for (const bool yes : {false, true}) {
        if (SystemDialogs::Button(yes).Contains(position)) return yes;
    }
    return std::nullopt;
}

} // namespace

SystemDialogs& SystemDialogs::Get() { return Engine::State<SystemDialogs>(); }

Area SystemDialogs::Card() { return ToPixels({0, 0}, {620, 440}); }
Area SystemDialogs::Button(bool yes) { return ToPixels({yes ? 140 : -140, -130}, {256, 92}); }

void SystemDialogs::Update(bool isBackPressed) {
    if (m_questions.empty()) return;
    Input::Device().Cancel(); // the game would never see these touches end
    Engine::Get().SetSuspended(true);

    std::optional<bool> answer = m_questions.front().AutomaticAnswer;
    if (!answer) answer = isBackPressed ? false : ReadTouches();
    if (!answer) return;

    const Question question = std::move(m_questions.front());
    m_questions.pop_front();
    m_touches = {};
    m_pressed.reset();
    Engine::Get().SetSuspended(false);
    question.OnAnswered(*answer);
}

// A button is clicked when a touch begins and ends on it.
std::optional<bool> SystemDialogs::ReadTouches() {
    for (const Touch& touch : m_touches.Current()) {
        const std::optional<bool> button = ButtonAt(touch.Position);
        if (touch.State == Touch::Phase::Began) m_pressed = button;
        if (touch.State == Touch::Phase::Ended && button && button == m_pressed) return button;
        if (touch.State == Touch::Phase::Ended || touch.State == Touch::Phase::Cancelled) m_pressed.reset();
    }
    m_touches.NextFrame();
    return std::nullopt;
}

} // namespace platform
